import type { HTMLAttributes, Ref } from "react";
import { classes, css, type StyleFragment } from "../css";
import styles from "./panes.module.css";

export interface ViewProps extends Omit<HTMLAttributes<HTMLDivElement>, "style"> {
  style?: StyleFragment;
  testID?: string;
  ref?: Ref<HTMLDivElement>;
}

/** Holds scrolling content and the header that floats over it; a column that fills its flex parent. */
export function ScrollEdgeScope({ className, style, testID, ...view }: ViewProps) {
  return (
    <div data-testid={testID} {...view} style={css(style)} className={classes(styles.scope, className)} />
  );
}

export function ScrollEdgeContent({ className, style, testID, ...view }: ViewProps) {
  return (
    <div data-testid={testID} {...view} style={css(style)} className={classes(styles.content, className)} />
  );
}
