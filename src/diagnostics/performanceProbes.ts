import type { DiagnosticFacts } from "@/domain";
import { monotonicNow } from "@/platform/idle";
import { diagnostics } from "./diagnostics";

const counts = new Map<string, number>();

/** How often each counter was counted, in the order of their first counts. */
export const renderCounts: ReadonlyMap<string, number> = counts;

export function countRender(name: string): void {
  counts.set(name, (counts.get(name) ?? 0) + 1);
}

let homeRecorded = false;
let openRequest: { conversationId: string; startedAt: number } | null = null;

/** Records the time from the start of the page, on the first call only. */
export function recordHomeFirstContent(rows: number): void {
  if (homeRecorded) return;
  homeRecorded = true;
  diagnostics.duration("home_first_content_ms", monotonicNow(), { rows });
}

export function markConversationOpenRequested(conversationId: string): void {
  openRequest = { conversationId, startedAt: monotonicNow() };
}

/** Records the timeline's first load, and the whole opening when it was marked for this conversation. */
export function recordTimelineFirstLoad(
  conversationId: string,
  startedAt: number,
  facts?: DiagnosticFacts,
): void {
  const now = monotonicNow();
  diagnostics.duration("timeline_first_render_ms", now - startedAt, facts);
  if (openRequest?.conversationId !== conversationId) return;
  diagnostics.duration("conversation_open_ms", now - openRequest.startedAt, facts);
  openRequest = null;
}

export function recordMessageSend(startedAt: number, facts?: DiagnosticFacts): void {
  diagnostics.duration("message_send_ms", monotonicNow() - startedAt, facts);
}

/** The value is the arriving row's height. It travels as a duration so that it reaches the transition log. */
export function recordArrivalGlide(value: number, facts?: DiagnosticFacts): void {
  diagnostics.duration("tx_send_glide_ms", value, facts);
}
