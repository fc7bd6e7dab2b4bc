import { Pressable } from "@/design/Pressable";
import styles from "./colors.module.css";

interface ColorCellProps {
  label: string;
  /** The CSS background of the dot. */
  paint: string;
  selected: boolean;
  disabled: boolean;
  onPress(): void;
  testID: string;
}

/** One of a row of equal cells: a dot, with a ring round it while it is selected. */
export function ColorCell({ paint, selected, ...button }: ColorCellProps) {
  return (
    <Pressable {...button} aria-pressed={selected} className={styles.cell}>
      <span className={styles.ring}>
        <span className={styles.dot} style={{ background: paint }} />
      </span>
    </Pressable>
  );
}
