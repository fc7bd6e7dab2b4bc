import styles from "./FieldHint.module.css";

/**
 * What an empty field says, on one line. What follows the "…", such as how to mention, is hidden where it has no room
 * as a whole.
 */
export function FieldHint({ text }: { text: string }) {
  const end = text.indexOf("…") + 1;
  return (
    <span className={styles.hint}>
      <span>{text.slice(0, end)}</span>
      <span>{text.slice(end)}</span>
    </span>
  );
}
