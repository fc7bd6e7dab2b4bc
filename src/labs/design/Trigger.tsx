import { Pressable, type PressableProps } from "@/design/Pressable";
import styles from "./Gallery.module.css";

/** A plain button that shows or plays a sample. */
export function Trigger(button: PressableProps) {
  return <Pressable className={styles.choice} {...button} />;
}
