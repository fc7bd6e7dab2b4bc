import { type RefObject, useLayoutEffect } from "react";
import { fitHeight } from "./fitHeight";
import { useLaidOutWidth } from "./useLaidOutHeight";

/** Keeps the field as high as its text, which a turned or folded phone breaks into other lines. */
export function useFittedHeight(field: RefObject<HTMLTextAreaElement | null>, text: string): void {
  const width = useLaidOutWidth(field);
  useLayoutEffect(() => fitHeight(field.current), [field, text, width]);
}
