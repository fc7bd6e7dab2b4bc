import styles from "./PhotoThumbnail.module.css";
import type { Preview } from "./usePreview";

/** Fills its positioned parent with a preview's small picture; a plain block while there is none. */
export function PhotoThumbnail({ preview }: { preview: Preview | null }) {
  return (
    <span className={styles.ground}>
      {preview?.picture && <img className={styles.picture} src={preview.picture} alt="" />}
    </span>
  );
}
