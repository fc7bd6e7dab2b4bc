import type { Ref } from "react";
import { classes } from "../css";
import { Pressable } from "../Pressable";
import type { PressEvent } from "../pressTracker";
import styles from "./Layer.module.css";
import { CLOSES_FROM_BESIDE } from "./pressBeside";

const RIGHT_BUTTON = 2;

interface ScrimProps {
  label: string;
  onPress: (event: PressEvent) => void;
  /** Painted in the scrim colour; otherwise it is clear. */
  dims?: boolean;
  testID?: string;
  ref?: Ref<HTMLElement>;
}

/** Takes every press beside a layer's card. It is no stop of the Tab key, because Escape does the same. */
export function Scrim({ dims = false, onPress, ...button }: ScrimProps) {
  return (
    <Pressable
      {...button}
      {...CLOSES_FROM_BESIDE}
      className={classes(styles.scrim, dims && styles.dims)}
      feedback="none"
      tabIndex={-1}
      onPress={onPress}
      onContextMenu={(event) => {
        event.preventDefault();
        if (event.button === RIGHT_BUTTON) onPress(event);
      }}
    />
  );
}
