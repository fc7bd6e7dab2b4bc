import { classes } from "../css";
import styles from "./ActivityIndicator.module.css";

interface ActivityIndicatorProps {
  /** Without a label it is decoration, hidden from screen readers. */
  label?: string;
  size?: number;
  /** Any CSS colour; that of the surrounding text when absent. */
  color?: string;
  /** It shows only after this time: most loads end sooner, and then nothing has flashed. */
  delayMs?: number;
  /** It stands bare, like words that are `backed`. */
  backed?: boolean;
  testID?: string;
}

/** A turning ring: work of unknown length is under way. */
export function ActivityIndicator({
  label,
  size = 20,
  color,
  delayMs,
  backed,
  testID,
}: ActivityIndicatorProps) {
  return (
    <span
      role="progressbar"
      aria-label={label}
      aria-hidden={label ? undefined : true}
      data-testid={testID}
      className={classes(styles.ring, backed && "backed-box", delayMs !== undefined && styles.late)}
      style={{
        width: size,
        height: size,
        color,
        animationDelay: delayMs === undefined ? undefined : `${delayMs}ms`,
      }}
    />
  );
}
