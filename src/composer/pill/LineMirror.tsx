import { useEffect, useLayoutEffect, useRef } from "react";
import { observeSize } from "@/platform/measure";
import styles from "./FieldArea.module.css";

/** Any fixed height will do: it doesn't change where lines break. */
const LINE_HEIGHT = 22;

const linesOf = (height: number) => Math.max(1, Math.round(height / LINE_HEIGHT));

interface LineMirrorProps {
  text: string;
  className: string;
  onLines(lines: number): void;
}

/**
 * An unseen copy of the text that counts its lines. It holds real text: WebKit no longer updates generated content
 * once a late part of the app has brought a style sheet.
 */
export function LineMirror({ text, className, onLines }: LineMirrorProps) {
  const mirror = useRef<HTMLDivElement>(null);
  // A new line must show in the frame of its key; the observer, for widths and fonts, comes a frame later.
  useLayoutEffect(() => {
    if (text && mirror.current) onLines(linesOf(mirror.current.offsetHeight));
  }, [text, onLines]);
  useEffect(() => {
    if (mirror.current) return observeSize(mirror.current, ({ height }) => onLines(linesOf(height)));
  }, [onLines]);
  return (
    <div className={styles.mirrorFrame} aria-hidden="true">
      <div
        ref={mirror}
        className={`${styles.mirror} ${className}`}
        style={{ lineHeight: `calc(${LINE_HEIGHT}px / var(--text-zoom, 1))` }}
        data-testid="composer-line-mirror"
      >
        {text}
      </div>
    </div>
  );
}
