import { type ReactNode, useLayoutEffect, useRef } from "react";
import { observeSize } from "@/platform/measure";
import { animateElement } from "../animation/animateElement";
import { durations, easeMessage } from "../timing";

const ENTERING_OFFSET = 14;
const GLIDE = { duration: durations.message, easing: easeMessage };

interface GlideRowProps {
  id: string;
  /** How far from its place the row starts; 0 when it doesn't glide. */
  shift: number;
  entering?: boolean;
  onHeight: (id: string, height: number) => void;
  children: ReactNode;
}

/** One row of a list that glides by `useListGlide`. A row that travels up passes over the others. */
export function GlideRow({ id, shift, entering = false, onHeight, children }: GlideRowProps) {
  const row = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!row.current || (shift === 0 && !entering)) return;
    const transform = [`translateY(${shift || ENTERING_OFFSET}px)`, "none"];
    return animateElement(row.current, entering ? { transform, opacity: [0, 1] } : { transform }, GLIDE);
  }, [id, shift, entering]);
  useLayoutEffect(() => {
    if (row.current) return observeSize(row.current, ({ height }) => onHeight(id, height));
  }, [id, onHeight]);
  return (
    <div ref={row} style={{ position: "relative", zIndex: shift > 0 ? 2 : 0 }}>
      {children}
    </div>
  );
}
