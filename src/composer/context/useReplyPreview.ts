import type { DomainEventBus } from "@/domain";
import { useLiveQuery } from "@/shell/useLiveQuery";
import type { MessageLoader } from "../composerProps";

export type ReplyPreview =
  { status: "none" | "loading" | "unavailable" } | { status: "available"; excerpt: string };

const UNAVAILABLE: ReplyPreview = { status: "unavailable" };

/** The text without empty lines and with single spaces. */
export function toReplyExcerpt(text: string): string {
  return text
    .split("\n")
    .map((line) => line.replace(/\s+/g, " ").trim())
    .filter(Boolean)
    .join("\n");
}

const REREAD_AFTER = new Set(["message.updated", "message.moved", "message.deleted"]);

/** The excerpt of a message, kept fresh. One that has moved to another conversation is as unavailable as a deleted one. */
export function useReplyPreview(
  conversationId: string,
  targetId: string | null,
  load: MessageLoader,
  events?: DomainEventBus,
): ReplyPreview {
  const { value, failed } = useLiveQuery({
    key: targetId,
    async read(): Promise<ReplyPreview> {
      const message = await load(targetId ?? "");
      if (message?.deletedAt !== null || message.conversationId !== conversationId) return UNAVAILABLE;
      return { status: "available", excerpt: toReplyExcerpt(message.text ?? "") };
    },
    rereadOn: (event) => "messageId" in event && event.messageId === targetId && REREAD_AFTER.has(event.type),
    events,
  });
  if (targetId === null) return { status: "none" };
  return failed ? UNAVAILABLE : (value ?? { status: "loading" });
}
