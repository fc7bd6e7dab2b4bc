import { assetUriStandIn } from "@/media/assetUriStandIn";
import styles from "./QuoteThumb.module.css";

/** The first picture of a quoted message and how many follow; nothing when its file is missing. */
export function QuoteThumb({ storageKey, count }: { storageKey: string; count: number }) {
  const address = assetUriStandIn(storageKey);
  if (!address) return null;
  return (
    <span aria-hidden="true" className={styles.thumb}>
      <img key={storageKey} src={address} alt="" data-testid="quote-thumb" />
      {count > 1 && <span className={styles.more}>+{count - 1}</span>}
    </span>
  );
}
