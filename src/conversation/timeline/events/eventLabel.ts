import { setApart } from "@/domain";
import { onOneLine } from "@/message/mediaLabels";
import type { ConversationEvent } from "@/repositories/client";
import type { StringKey, StringTable } from "@/strings/table";

const EXCERPT_LENGTH = 36;
/** An excerpt is cut at a blank only from this position on. */
const EARLIEST_CUT = 18;

const MARK_TEXTS: Partial<Record<string, StringKey>> = {
  message_pinned: "eventPinned",
  message_unpinned: "eventUnpinned",
  message_favorited: "eventFavorited",
  message_unfavorited: "eventUnfavorited",
};

/** The text on one line, in at most 36 code points and an ellipsis. */
export function eventExcerptText(text: string | null): string {
  const points = [...onOneLine(text)];
  if (points.length <= EXCERPT_LENGTH) return points.join("");
  const blank = points.lastIndexOf(" ", EXCERPT_LENGTH - 1);
  const head = points.slice(0, blank >= EARLIEST_CUT ? blank : EXCERPT_LENGTH).join("");
  return `${head.replace(/[\s,.;:!?-]+$/, "")}…`;
}

/** Undefined for a kind that this version doesn't know. */
export function systemEventLabel(
  strings: StringTable,
  event: Pick<ConversationEvent, "kind" | "title" | "excerpt">,
): string | undefined {
  if (event.kind === "conversation_renamed") {
    const { title } = event;
    return title ? `${setApart(strings.eventRenamedTo, title)} “${title}”` : strings.eventRenamedClear;
  }
  const key = MARK_TEXTS[event.kind];
  if (!key) return undefined;
  const excerpt = eventExcerptText(event.excerpt);
  return excerpt ? `${setApart(`${strings[key]}:`, excerpt)} “${excerpt}”` : strings[key];
}
