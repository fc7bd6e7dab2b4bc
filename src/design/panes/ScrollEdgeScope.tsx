import type { HTMLAttributes, Ref } from "react";
import { classes, css, type StyleFragment } from "../css";
import styles from "./panes.module.css";

export interface ViewProps extends Omit<HTMLAttributes<HTMLDivElement>, "style"> {
  style?: StyleFragment;
  testID?: string;
  ref?: Ref<HTMLDivElement>;
}

export interface ScrollEdgeHeaderProps extends ViewProps {
  /** Never called: no system effect binds to a header in a browser. */
  onSystemBindingChange?: (bound: boolean, binding: { hasSource: boolean; seq: number }) => void;
}

function View({ style, testID, ...view }: ViewProps) {
  return <div data-testid={testID} {...view} style={css(style)} />;
}

/** Holds scrolling content and the header that floats over it; a column that fills its flex parent. */
export function ScrollEdgeScope({ className, ...view }: ViewProps) {
  return <View {...view} className={classes(styles.scope, className)} />;
}

export function ScrollEdgeContent({ className, ...view }: ViewProps) {
  return <View {...view} className={classes(styles.content, className)} />;
}

/** A plain view, which its caller places. */
export function ScrollEdgeHeader({ onSystemBindingChange: _, ...view }: ScrollEdgeHeaderProps) {
  return <View {...view} />;
}

export { ScrollEdgeHeader as ScopedScrollEdgeHeader };
