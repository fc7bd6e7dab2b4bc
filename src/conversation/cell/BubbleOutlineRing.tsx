import { useId } from "react";
import { type BubbleTail, bubbleOutline, TAIL_ROOM } from "@/message/bubble/outline";
import styles from "./BubbleOutlineRing.module.css";
import { useLaidOutSize } from "./useLaidOutSize";

const GAP = 1;
const REACH = GAP + 2;

interface BubbleOutlineRingProps {
  color: string;
  radius: number;
  tail?: BubbleTail | null;
  testID?: string;
}

/** A band 2 wide that follows the bubble around it, and its tail, at a distance of 1. */
export function BubbleOutlineRing({ color, radius, tail, testID }: BubbleOutlineRingProps) {
  const [size, ref] = useLaidOutSize();
  const maskId = useId();
  const outline = size && bubbleOutline(size.width, size.height, radius, tail);
  const area = size && {
    x: -REACH - TAIL_ROOM,
    y: -REACH,
    width: size.width + 2 * (REACH + TAIL_ROOM),
    height: size.height + 2 * REACH,
  };
  return (
    <div ref={ref} className={styles.ring} data-testid={testID}>
      {outline && (
        <svg aria-hidden="true">
          {/* In a mask white shows and black hides: the wide outline less the narrow one. */}
          <mask id={maskId} maskUnits="userSpaceOnUse" {...area}>
            <path d={outline} fill="white" stroke="white" strokeWidth={2 * REACH} />
            <path d={outline} fill="black" stroke="black" strokeWidth={2 * GAP} />
          </mask>
          <rect {...area} fill={color} mask={`url(#${maskId})`} />
        </svg>
      )}
    </div>
  );
}
