import type { CSSProperties } from "react";
import { createContext, useContext } from "react";
import { opaqueColor } from "@/design/theme/color";
import { useTheme } from "@/design/theme/useTheme";
import styles from "./BubbleShape.module.css";
import { type BubbleEmphasis, hazeBackgroundImage, lightProfile } from "./light";
import { BUBBLE_TAIL_PATH, type BubbleTail, TAIL_ROOM, TAIL_SIZE } from "./outline";

const TAIL_BOX = { width: TAIL_SIZE, height: TAIL_SIZE, clipPath: `path("${BUBBLE_TAIL_PATH}")` };
const RIGHT_TAIL: CSSProperties = { ...TAIL_BOX, right: -TAIL_ROOM };
const LEFT_TAIL: CSSProperties = { ...TAIL_BOX, left: -TAIL_ROOM, scale: "-1 1" };

interface MessageBubbleTailProps {
  /** Any CSS background. */
  color: string;
  isOwn?: boolean;
  testID?: string;
}

/** The tail at a bottom corner of the positioned box around it: on the right for own messages. */
export function MessageBubbleTail({
  color,
  isOwn = true,
  testID = "message-bubble-tail",
}: MessageBubbleTailProps) {
  const style = { ...(isOwn ? RIGHT_TAIL : LEFT_TAIL), background: color };
  return <span aria-hidden="true" className={styles.tail} style={style} data-testid={testID} />;
}

/** The emphasis of the shapes below that are given none. A list moves its light by this without redrawing a cell. */
export const BubbleEmphasisContext = createContext<BubbleEmphasis>("rest");

interface BubbleShapeProps {
  radius: number;
  /** A value of the theme's colours, not a custom property: the light is mixed from it. */
  color: string;
  tone: string;
  tail?: BubbleTail | null;
  emphasis?: BubbleEmphasis;
}

/**
 * A bubble's body, tail and light, behind the content of its parent, which must isolate its layers.
 * Nothing is measured: the light is counted from the bottom edge, which body and tail share.
 */
export function BubbleShape({ radius, color, tone, tail, emphasis }: BubbleShapeProps) {
  const surrounding = useContext(BubbleEmphasisContext);
  const light = lightProfile(emphasis ?? surrounding, useTheme().mode);
  const background = light ? hazeBackgroundImage(color, tone, light.strength, 0, light.height) : color;
  return (
    <span
      aria-hidden="true"
      className={styles.shape}
      style={{ borderRadius: radius, background }}
      data-testid="bubble-shape"
    >
      {tail && <MessageBubbleTail color={background} isOwn={tail === "right"} />}
    </span>
  );
}

/** The colour toward which the light moves a bubble. */
export function useBubbleLight(isOwn: boolean): { tone: string } {
  const { colors } = useTheme();
  return { tone: opaqueColor(isOwn ? colors.bubbleLightOwn : colors.bubbleLightOther) };
}
