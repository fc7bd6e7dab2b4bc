import { type CSSProperties, useEffect, useState } from "react";
import { systemTimers } from "@/platform/timers";
import { OVERDUE_MS } from "../animation/animatedValue";
import { css } from "../css";
import { durations, easeMessage } from "../timing";
import { useReduceMotion } from "../useReduceMotion";
import keyframes from "./sendEntry.module.css";

/** A message arrives with motion when its cell is first drawn less than this long after its creation. */
export const FRESH_MS = 1500;

// The message is opaque at 0.2 and 0.35 of the eased progress, which the curve reaches after these times.
const COMPENSATED = { offset: 34, scale: 0.86, opaqueAfterMs: 14 };
const PLAIN = { offset: -10, scale: 0.94, opaqueAfterMs: 27 };

const AT_REST: CSSProperties = {};

function isFresh(createdAt: number): boolean {
  const age = Date.now() - createdAt;
  return age >= 0 && age < FRESH_MS;
}

/**
 * The arrival of a message just written, as a style for its cell's outer element; null when it doesn't
 * play. Of `compensation` only its presence counts: the message then rises from below.
 */
export function useSendEntry(
  createdAt: number,
  mayPlay: boolean,
  own: boolean,
  compensation: object | null,
): CSSProperties | null {
  const [fresh] = useState(() => mayPlay && isFresh(createdAt));
  const [played, setPlayed] = useState(false);
  const plays = !useReduceMotion() && fresh;
  // The browser would start the animation anew whenever the row is moved in the document.
  useEffect(() => {
    if (plays) return systemTimers.after(durations.message + OVERDUE_MS, () => setPlayed(true));
  }, [plays]);

  if (!plays) return null;
  if (played) return AT_REST;
  const { offset, scale, opaqueAfterMs } = compensation ? COMPENSATED : PLAIN;
  return css({
    "--entry-offset": `${offset}px`,
    "--entry-scale": scale,
    animation: `${keyframes.travel} ${durations.message}ms ${easeMessage.css}, ${keyframes.appear} ${opaqueAfterMs}ms linear`,
    transformOrigin: own ? "right bottom" : "left bottom",
  });
}
