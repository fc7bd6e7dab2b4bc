import type { BubbleEmphasis } from "@/message/bubble/light";
import type { TimelineRow } from "../data/timelineRow";

type LitRow = Pick<TimelineRow, "id" | "kind" | "isOwn" | "replyCluster">;

interface LightContext {
  hasNewer: boolean;
  /** Whether something stands between the row with this id and the one before it. */
  breaksBefore(rowId: string): boolean;
}

/** The newest message is lit and spills onto the one before; a run of messages keeps one tail, on its last bubble. */
export function timelineLight(
  rows: readonly LitRow[],
  index: number,
  { hasNewer, breaksBefore }: LightContext,
): { emphasis: BubbleEmphasis; showTail: boolean } {
  const [row, next] = [rows[index], rows[index + 1]];
  if (!row) return { emphasis: "rest", showTail: true };
  const joined = next !== undefined && !breaksBefore(next.id);
  const runGoesOn = joined && !row.replyCluster && next.kind === "thought" && next.isOwn === row.isOwn;
  const showTail = !runGoesOn;
  if (hasNewer || row.kind === "continue-card") return { emphasis: "rest", showTail };
  if (!next) return { emphasis: "live", showTail };
  return { emphasis: joined && index + 2 === rows.length ? "spill" : "rest", showTail };
}
