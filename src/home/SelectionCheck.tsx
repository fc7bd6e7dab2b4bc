import { classes } from "@/design/css";
import { Icon } from "@/design/icons/Icon";
import styles from "./SelectionCheck.module.css";

interface SelectionCheckProps {
  selected: boolean;
  size: number;
  iconSize: number;
  testID?: string;
}

/** The circle of a row in selection mode. It is only a picture: the row itself is the checkbox. */
export function SelectionCheck({ selected, size, iconSize, testID }: SelectionCheckProps) {
  return (
    <span
      className={classes(styles.check, selected && styles.selected)}
      style={{ width: size, height: size }}
      data-testid={testID}
    >
      {selected && <Icon name="check" size={iconSize} />}
    </span>
  );
}
