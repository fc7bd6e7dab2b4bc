import type { ComponentProps } from "react";
import { useReduceMotion } from "../useReduceMotion";
import { fadeEntering } from "./stillViews";

interface ArrivalViewProps extends ComponentProps<"div"> {
  /** Both kinds arrive alike. */
  kind?: "rise" | "fade";
  still?: boolean;
  testID?: string;
}

/** A container for what arrives over a screen, with the shared entrance unless it is `still`. */
export function ArrivalView({ kind: _, still = false, testID, ...container }: ArrivalViewProps) {
  const reduceMotion = useReduceMotion();
  return <div data-testid={testID} {...container} {...(still ? null : fadeEntering(reduceMotion))} />;
}
