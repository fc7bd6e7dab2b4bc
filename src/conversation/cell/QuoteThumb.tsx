import { useRef } from "react";
import { useAssetUri } from "@/media/files/useAssetUri";
import { usePicture } from "@/media/files/usePicture";
import styles from "./QuoteThumb.module.css";

/** The first picture of a quoted message and how many follow; nothing when its file is missing. */
export function QuoteThumb({ storageKey, count }: { storageKey: string; count: number }) {
  const box = useRef<HTMLSpanElement>(null);
  const { url, onError } = usePicture({ storageKey }, "face", box);
  if (useAssetUri({ storageKey }) === null) return null;
  return (
    <span ref={box} aria-hidden="true" className={styles.thumb}>
      {url && <img key={url} src={url} alt="" decoding="async" onError={onError} data-testid="quote-thumb" />}
      {count > 1 && <span className={styles.more}>{`+${count - 1}`}</span>}
    </span>
  );
}
