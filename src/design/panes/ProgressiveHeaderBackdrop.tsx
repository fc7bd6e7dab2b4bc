import { useReduceTransparency } from "../useReduceTransparency";
import { useBackdropColor } from "./paneContexts";
import styles from "./panes.module.css";

const FADE_LENGTH = 22;
const OPAQUE_HEX = /^#[\da-f]{6}$/i;

/**
 * Keeps scrolling content from showing through a floating header: its first child, and the header must be
 * positioned and isolate its layers. With the track, content fades out just under the header's edge.
 */
export function ProgressiveHeaderBackdrop({ withTrack = false }: { withTrack?: boolean }) {
  const color = useBackdropColor();
  const reduced = useReduceTransparency();
  const style =
    withTrack && !reduced && OPAQUE_HEX.test(color)
      ? {
          bottom: -FADE_LENGTH,
          background: `linear-gradient(180deg, ${color} calc(100% - ${FADE_LENGTH}px), ${color}00)`,
        }
      : { background: color };
  return <div aria-hidden className={styles.headerBackdrop} style={style} data-testid="header-backdrop" />;
}
