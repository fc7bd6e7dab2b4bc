import type { ComponentProps, ReactNode } from "react";
import { classes, css, type StyleFragment } from "@/design/css";
import styles from "./ResourceSheet.module.css";

interface BottomSheetViewProps {
  style?: StyleFragment;
  className?: string;
  children: ReactNode;
}

/** The column that holds a sheet's content; with `flex: 1` it fills the sheet. */
export function BottomSheetView({ style, className, children }: BottomSheetViewProps) {
  return (
    <div className={classes(styles.view, className)} style={css(style)}>
      {children}
    </div>
  );
}

export type BottomSheetTextInputProps =
  ({ multiline?: false } & ComponentProps<"input">) | ({ multiline: true } & ComponentProps<"textarea">);

/** The text field of a sheet: an `input`, or with `multiline` a `textarea`, with all its own properties. */
export function BottomSheetTextInput(props: BottomSheetTextInputProps) {
  if (props.multiline) {
    const { multiline: _, ...area } = props;
    return <textarea {...area} />;
  }
  const { multiline: _, ...line } = props;
  return <input {...line} />;
}
