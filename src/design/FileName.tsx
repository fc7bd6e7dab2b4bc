import { hasRightToLeft } from "@/domain";
import { classes } from "./css";
import styles from "./FileName.module.css";
import { Text, type TextProps } from "./Text";

/** By the number of lines: how many characters of the end show by default, and how many fit without a cut. */
const SHAPES = { 1: { ending: 7, uncut: 10 }, 2: { ending: 12, uncut: 24 } };

interface FileNameProps extends Omit<TextProps, "lines" | "children"> {
  name: string;
  lines: 1 | 2;
  /** How many characters of the end always show. */
  ending?: number;
}

/** A name that is shortened in the middle, so that its extension stays. CSS only shortens at the end. */
export function FileName({ name, lines, ending, className, ...text }: FileNameProps) {
  const characters = [...name];
  const shape = SHAPES[lines];
  // Cut in two, a name from right to left would show its pieces and figures in the wrong order.
  if (characters.length <= shape.uncut || hasRightToLeft(name)) {
    return (
      <Text {...text} dir="auto" lines={lines} className={classes(styles.whole, className)}>
        {name}
      </Text>
    );
  }
  let cut = characters.length - (ending ?? shape.ending);
  // The end may stand in a line of its own, which no space should begin.
  while (characters[cut] === " ") cut += 1;
  return (
    <Text {...text} dir="auto" className={classes(lines === 1 && styles.line, className)}>
      <span className={styles.piece}>{characters.slice(0, cut).join("")}</span>
      <span className={styles.piece}>{characters.slice(cut).join("")}</span>
    </Text>
  );
}
