import { showDrawing } from "@/platform/files/drawing";
import type { Size } from "@/platform/window";
import styles from "./stage.module.css";
import { labelOf, type TextOverlay } from "./textOverlay";

/** Painted as the saved file is, so that the lines break at the same places. */
export function TextsLayer({ texts, size }: { texts: readonly TextOverlay[]; size: Size }) {
  const written = texts.filter(({ text }) => text !== "");
  if (written.length === 0) return null;
  const drawing = { ...size, paths: [], labels: written.map((text) => labelOf(text, size)) };
  return (
    <canvas
      ref={(canvas) => void (canvas && showDrawing(canvas, drawing))}
      className={styles.texts}
      data-testid="stage-texts"
    >
      {written.map(({ text }) => text).join("\n")}
    </canvas>
  );
}
