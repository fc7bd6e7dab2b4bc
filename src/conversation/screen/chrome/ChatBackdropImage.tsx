import styles from "./ChatBackdropImage.module.css";

/** A background photo under its veil. Fills its positioned parent and takes no touches. */
export function ChatBackdropImage({ uri, veil }: { uri: string; veil: number }) {
  return (
    <div className={styles.backdrop} aria-hidden data-testid="chat-backdrop">
      <img key={uri} className={styles.photo} src={uri} alt="" fetchPriority="low" />
      <div className={styles.veil} style={{ opacity: veil }} />
    </div>
  );
}
