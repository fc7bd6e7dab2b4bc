import type { ReactNode } from "react";
import type { Size } from "@/platform/window";
import styles from "./editor.module.css";
import { fittedSize, type ImageEdits, rotatedSize } from "./imageEdits";
import { drawnPath, type Stroke } from "./strokes";

export function StrokesLayer({ strokes, size }: { strokes: readonly Stroke[]; size: Size }) {
  return (
    <svg aria-hidden="true" className={styles.strokes} width={size.width} height={size.height}>
      {strokes.map((stroke, index) => {
        const { data, color, lineWidth } = drawnPath(stroke, size);
        // biome-ignore lint/suspicious/noArrayIndexKey: strokes come and go only at the end
        return <path key={index} d={data} stroke={color} strokeWidth={lineWidth} />;
      })}
    </svg>
  );
}

interface EditedFrameProps {
  source: Size;
  edits: ImageEdits;
  strokes: readonly Stroke[];
  box: Size;
  radius?: number;
  testID?: string;
  /** Fills its parent, which has the shape of the source. */
  content: ReactNode;
  /** What lies on top, given the size on screen. */
  children?: (size: Size) => ReactNode;
}

/** Shows its content as the edits will make it: turned innermost, then mirrored, behind the crop's window. */
export function EditedFrame({
  source,
  edits,
  strokes,
  box,
  radius,
  testID,
  content,
  children,
}: EditedFrameProps) {
  const { width, height, scale, turned, crop } = fittedSize(source, edits, box, true);
  if (width === 0) return null;
  const size = { width, height };
  const whole = { width: turned.width * scale, height: turned.height * scale };
  const upright = rotatedSize(whole.width, whole.height, edits.rotation);
  const placement = {
    ...upright,
    left: (whole.width - upright.width) / 2 - crop.x * whole.width,
    top: (whole.height - upright.height) / 2 - crop.y * whole.height,
    transform: `scaleX(${edits.flipped ? -1 : 1}) rotate(${edits.rotation}deg)`,
  };
  return (
    <div className={styles.frame} style={size} data-testid={testID}>
      <div className={styles.window} style={{ borderRadius: radius }}>
        <div className={styles.layer} style={placement}>
          {content}
        </div>
        <StrokesLayer strokes={strokes} size={size} />
      </div>
      {children?.(size)}
    </div>
  );
}

/** A picture as every mode is given it. */
export interface ShownPicture {
  /** The source of an `<img>`. */
  url: string;
  source: Size;
}

export function EditedImage({ url, ...frame }: Omit<EditedFrameProps, "content"> & ShownPicture) {
  return (
    <EditedFrame {...frame} content={<img src={url} alt="" draggable={false} className={styles.picture} />} />
  );
}
