import { type Ref, useEffect, useRef, useState } from "react";
import { systemTimers } from "@/platform/timers";
import { classes } from "../css";
import { Pressable } from "../Pressable";
import styles from "./Layer.module.css";

const RIGHT_BUTTON = 2;
/** Longer than any layer's entrance, and than the pause within a double tap on what opened it. */
const ARRIVAL_MS = 350;

interface ScrimProps {
  label: string;
  onPress: () => void;
  /** Painted in the scrim colour; otherwise it is clear. */
  dims?: boolean;
  testID?: string;
  ref?: Ref<HTMLElement>;
}

/** Takes every press beside a layer's card, once that has arrived. It is no stop of the Tab key, because Escape does the same. */
export function Scrim({ dims = false, onPress, ...button }: ScrimProps) {
  const [arriving, setArriving] = useState(true);
  useEffect(() => systemTimers.after(ARRIVAL_MS, () => setArriving(false)), []);
  const beganEarly = useRef(false);
  function press() {
    if (!arriving && !beganEarly.current) onPress();
    beganEarly.current = false;
  }
  return (
    <Pressable
      {...button}
      className={classes(styles.scrim, dims && styles.dims)}
      feedback="none"
      tabIndex={-1}
      disabled={arriving}
      onPointerDown={() => {
        beganEarly.current = arriving;
      }}
      onClickCapture={() => {
        if (arriving) beganEarly.current = false;
      }}
      onPress={press}
      onContextMenu={(event) => {
        event.preventDefault();
        if (event.button === RIGHT_BUTTON) press();
      }}
    />
  );
}
