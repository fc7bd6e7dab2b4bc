/*
 * Draws the crop rectangle and turns drags and arrow keys into a new one. The rectangle belongs to
 * the parent, which gets each change through `onChange` and passes it back in; the only state here
 * is whether a drag is running. Movements in pixels are divided by the size on screen, because the
 * crop is held in fractions, and `moveCrop` and `resizeCrop` keep it within its limits.
 */
import { useState } from "react";
import type { Point } from "@/platform/measure";
import type { Size } from "@/platform/window";
import { useWebTexts } from "@/strings/useAppLanguage";
import { cornerTexts } from "@/strings/web/editing";
import { CORNERS, type Corner, type CropRect, moveCrop, resizeCrop } from "../imageEdits";
import { onArrowKey, useDrag } from "../useDrag";
import styles from "./crop.module.css";

/**
 * In pixels along each axis, so the catching area is a square around the corner. On a small crop
 * these squares overlap, and the first match in `CORNERS` wins.
 */
const CATCH_DISTANCE = 36;
const KEY_STEP = 0.01;

const placeOf = ({ x, y, width, height }: CropRect, corner: Corner): Point => ({
  x: corner[1] === "l" ? x : x + width,
  y: corner[0] === "t" ? y : y + height,
});

const percent = (share: number) => Math.round(share * 100);

interface CropOverlayProps {
  crop: CropRect;
  /** Of the whole picture on screen. */
  size: Size;
  onChange: (crop: CropRect) => void;
}

/** The rectangle over the picture. A drag near a corner moves that corner, any other the whole rectangle. */
export function CropOverlay({ crop, size: { width, height }, onChange }: CropOverlayProps) {
  const texts = useWebTexts(cornerTexts);
  const [dragged, setDragged] = useState(false);
  const attach = useDrag((at) => {
    const caught = CORNERS.find((corner) => {
      const { x, y } = placeOf(crop, corner);
      return Math.max(Math.abs(at.x - x * width), Math.abs(at.y - y * height)) <= CATCH_DISTANCE;
    });
    setDragged(true);
    // These handlers keep the `crop` from the start of the drag, and the offsets count from there
    // too. Applying a move to the newest crop instead would add the earlier movement again.
    return {
      onMove({ x, y }) {
        const [dx, dy] = [x / width, y / Math.max(1, height)];
        onChange(caught ? resizeCrop(crop, caught, dx, dy) : moveCrop(crop, dx, dy));
      },
      onEnd: () => setDragged(false),
    };
  });
  const frame = {
    left: crop.x * width,
    top: crop.y * height,
    width: crop.width * width,
    height: crop.height * height,
  };
  return (
    <div ref={attach} className={styles.overlay} data-testid="media-editor-crop">
      <div className={styles.shade}>
        <div className={styles.frame} style={frame} data-dragged={dragged || undefined} />
      </div>
      <div className={styles.corners} style={frame}>
        {CORNERS.map((corner) => {
          // A slider holds one number, so it gets the horizontal place, and the value text gives
          // both.
          const { x, y } = placeOf(crop, corner);
          return (
            <div
              key={corner}
              role="slider"
              tabIndex={0}
              aria-label={texts[corner]}
              aria-valuenow={percent(x)}
              aria-valuetext={`${percent(x)}%, ${percent(y)}%`}
              className={styles.corner}
              data-corner={corner}
              onKeyDown={onArrowKey((by) =>
                onChange(resizeCrop(crop, corner, by.x * KEY_STEP, by.y * KEY_STEP)),
              )}
            />
          );
        })}
      </div>
    </div>
  );
}
