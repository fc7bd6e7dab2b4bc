/*
 * Renders a switch without state of its own, which hands its owner the opposite of `on`.
 */
import { feelSelection } from "../haptics";
import { Pressable } from "../Pressable";
import styles from "./Switch.module.css";

interface SwitchProps {
  on: boolean;
  /** Only asks: the switch moves when its owner changes `on`. */
  onChange(on: boolean): void;
  label: string;
  hint?: string;
  disabled?: boolean;
  testID?: string;
}

/**
 * `control` is spread first, so nothing in it can replace the role or the checked state.
 */
export function Switch({ on, onChange, ...control }: SwitchProps) {
  return (
    <Pressable
      {...control}
      role="switch"
      aria-checked={on}
      feedback="none"
      hitSlop={{ top: 9, bottom: 9, right: 9 }}
      className={styles.track}
      onPress={() => {
        feelSelection();
        // Uses the `on` of the last render.
        onChange(!on);
      }}
    >
      <span className={styles.thumb} />
    </Pressable>
  );
}
