import { useAssetUri } from "@/media/files/useAssetUri";
import { usePicture } from "@/media/files/usePicture";
import styles from "./QuoteThumb.module.css";

/** The first picture of a quoted message and how many follow; nothing when its file is missing. */
export function QuoteThumb({ storageKey, count }: { storageKey: string; count: number }) {
  const { url, onError } = usePicture({ storageKey });
  if (useAssetUri({ storageKey }) === null) return null;
  return (
    <span aria-hidden="true" className={styles.thumb}>
      {url && <img key={url} src={url} alt="" decoding="async" onError={onError} data-testid="quote-thumb" />}
      {count > 1 && <span className={styles.more}>+{count - 1}</span>}
    </span>
  );
}
