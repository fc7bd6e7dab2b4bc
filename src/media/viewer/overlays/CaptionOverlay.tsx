import { type MouseEvent, useState } from "react";
import { Text } from "@/design/Text";
import { MarkedText } from "@/message/MarkedText";
import styles from "./overlays.module.css";

const FOLDED_LINES = 3;
const UNFOLDED_LINES = 14;

/** The message's text along the bottom of the picture. A tap beside its links shows more of it, or less. */
export function CaptionOverlay({ text }: { text: string }) {
  const [unfolded, setUnfolded] = useState(false);
  const caption = text.trim();
  if (caption === "") return null;
  const toggle = (event: MouseEvent) => {
    if (!(event.target as Element).closest("a")) setUnfolded(!unfolded);
  };
  return (
    // biome-ignore lint/a11y: it is text, which a screen reader reads whole, and it may hold links
    <div
      className={styles.caption}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: Enter unfolds it
      tabIndex={0}
      data-testid="viewer-caption"
      onClick={toggle}
      onKeyDown={(event) =>
        event.key === "Enter" && event.target === event.currentTarget && setUnfolded(!unfolded)
      }
    >
      <Text
        as="p"
        dir="auto"
        cap={1.6}
        lines={unfolded ? UNFOLDED_LINES : FOLDED_LINES}
        testID="viewer-caption-text"
      >
        <MarkedText text={caption} linkify />
      </Text>
    </div>
  );
}
