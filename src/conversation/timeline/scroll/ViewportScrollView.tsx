import { type HTMLAttributes, type Ref, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { classes } from "@/design/css";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { observeSize } from "@/platform/measure";
import styles from "./ViewportScrollView.module.css";

interface ViewportScrollViewProps extends HTMLAttributes<HTMLDivElement> {
  /** Called before the first paint and after every change of size. */
  onViewportHeight?(height: number): void;
  testID?: string;
  ref?: Ref<HTMLDivElement>;
}

/** A vertical scroller without indicators. It leaves keeping the place to its owner. */
export function ViewportScrollView({
  onViewportHeight,
  testID,
  className,
  ref,
  ...view
}: ViewportScrollViewProps) {
  const element = useRef<HTMLDivElement>(null);
  const report = useLatestCallback((height: number) => onViewportHeight?.(height));
  useImperativeHandle(ref, () => element.current as HTMLDivElement, []);
  useLayoutEffect(() => {
    if (element.current) return observeSize(element.current, ({ height }) => report(height));
  }, [report]);
  return <div data-testid={testID} {...view} ref={element} className={classes(styles.scroller, className)} />;
}
