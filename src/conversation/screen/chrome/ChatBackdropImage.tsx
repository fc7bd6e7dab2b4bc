import { useObjectUrl } from "@/media/files/useObjectUrl";
import styles from "./ChatBackdropImage.module.css";

/** A background photo under its veil. Fills its positioned parent and takes no touches. */
export function ChatBackdropImage({ uri, veil }: { uri: string | null; veil: number }) {
  const url = useObjectUrl(uri);
  return (
    <div className={styles.backdrop} aria-hidden data-testid="chat-backdrop">
      {url && (
        <img key={url} className={styles.photo} src={url} alt="" fetchPriority="low" decoding="async" />
      )}
      <div className={styles.veil} style={{ opacity: veil }} />
    </div>
  );
}
