/*
 * Two wrappers that mark where content appears and goes, drawn as plain divs without any
 * animation. The entering and exiting functions all return one shared empty object, so spreading
 * it into a div adds no attributes, whatever delay or motion setting is passed.
 */
import type { HTMLAttributes } from "react";

// These mark where content comes and goes. By design none of them moves: it is shown and removed at once.

type ReduceMotion = boolean | null | undefined;
type ViewProps = HTMLAttributes<HTMLDivElement>;

interface StillViewProps extends ViewProps {
  reduceMotion?: ReduceMotion;
  testID?: string;
}

const NO_MOTION = {};

export const fadeEntering = (_reduceMotion: ReduceMotion, _delayMs?: number) => NO_MOTION;
export const fadeExiting = (_reduceMotion: ReduceMotion) => NO_MOTION;
const pillMorphEntering = (_reduceMotion: ReduceMotion) => NO_MOTION;

/**
 * The motion properties are taken out by name so that the rest, spread onto the div, holds only
 * real HTML attributes.
 */
export function FadeView({
  reduceMotion,
  delayMs = 0,
  leave = false,
  testID,
  ...container
}: StillViewProps & { delayMs?: number; leave?: boolean }) {
  // Spreading null in JSX adds nothing, so both values of `leave` draw the same div.
  const exiting = leave ? fadeExiting(reduceMotion) : null;
  return <div data-testid={testID} {...container} {...fadeEntering(reduceMotion, delayMs)} {...exiting} />;
}

export function PillMorphView({ reduceMotion, testID, ...container }: StillViewProps) {
  return <div data-testid={testID} {...container} {...pillMorphEntering(reduceMotion)} />;
}
