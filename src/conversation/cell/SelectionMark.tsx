/*
 * Draws a circle, checked when selected and dimmed when the row cannot be selected; it is hidden
 * from screen readers and takes no presses of its own.
 */
import { Icon } from "@/design/icons/Icon";
import { size } from "@/design/theme/tokens";
import styles from "./SelectionMark.module.css";

/** The check circle of a row in a selection. */
export function SelectionMark({ selected, selectable }: { selected: boolean; selectable: boolean }) {
  return (
    <span
      aria-hidden="true"
      className={selected ? styles.selected : styles.open}
      style={{ opacity: selectable ? 1 : 0.4 }}
      data-testid={selected ? "selection-mark-selected" : "selection-mark"}
    >
      {selected && <Icon name="check" size={size.icon.sm} />}
    </span>
  );
}
