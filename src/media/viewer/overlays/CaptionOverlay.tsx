import { type MouseEvent, useLayoutEffect, useRef, useState } from "react";
import { Text } from "@/design/Text";
import { MarkedText } from "@/message/MarkedText";
import styles from "./overlays.module.css";

const FOLDED_LINES = 3;

interface CaptionOverlayProps {
  /** The picture's own. */
  caption: string | undefined;
  /** That of its message. */
  text: string | undefined;
}

/** What is written about a picture, along its bottom. A tap beside the links shows all of it, or less. */
export function CaptionOverlay({ caption = "", text = "" }: CaptionOverlayProps) {
  const [unfolded, setUnfolded] = useState(false);
  const box = useRef<HTMLDivElement>(null);
  const own = caption.trim();
  const words = [own, text.trim()].filter(Boolean).join("\n");
  // Other words are read from their beginning.
  useLayoutEffect(() => void box.current?.scrollTo(0, 0), [words]);
  if (words === "") return null;
  const toggle = (event: MouseEvent) => {
    if (!(event.target as Element).closest("a")) setUnfolded(!unfolded);
  };
  return (
    // biome-ignore lint/a11y: it is text, which a screen reader reads whole, and it may hold links
    <div
      ref={box}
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
        lines={unfolded ? undefined : FOLDED_LINES}
        testID="viewer-caption-text"
      >
        <MarkedText text={words} marks={[{ type: "bold", start: 0, end: own.length }]} linkify />
      </Text>
    </div>
  );
}
