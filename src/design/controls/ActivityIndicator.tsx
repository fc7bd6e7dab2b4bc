import styles from "./ActivityIndicator.module.css";

interface ActivityIndicatorProps {
  /** Without a label it is decoration, hidden from screen readers. */
  label?: string;
  size?: number;
  /** Any CSS colour; that of the surrounding text when absent. */
  color?: string;
  testID?: string;
}

/** A turning ring: work of unknown length is under way. */
export function ActivityIndicator({ label, size = 20, color, testID }: ActivityIndicatorProps) {
  return (
    <span
      role="progressbar"
      aria-label={label}
      aria-hidden={label ? undefined : true}
      data-testid={testID}
      className={styles.ring}
      style={{ width: size, height: size, color }}
    />
  );
}
