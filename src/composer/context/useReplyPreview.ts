import { useEffect, useState } from "react";
import type { DomainEventBus } from "@/domain";
import { createGeneration } from "@/lib/generation";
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

function readPreview(messageId: string, load: MessageLoader): Promise<ReplyPreview> {
  return load(messageId).then(
    (message) =>
      message?.deletedAt === null
        ? { status: "available", excerpt: toReplyExcerpt(message.text ?? "") }
        : UNAVAILABLE,
    () => UNAVAILABLE,
  );
}

/** The excerpt of a message, kept fresh. The old one stays while a changed message is read again. */
export function useReplyPreview(
  targetId: string | null,
  load: MessageLoader,
  events?: DomainEventBus,
): ReplyPreview {
  const [result, setResult] = useState<{ id: string; value: ReplyPreview } | null>(null);

  useEffect(() => {
    if (targetId === null) return;
    const reads = createGeneration();
    const show = (value: ReplyPreview) => setResult({ id: targetId, value });
    const read = () => {
      const isCurrent = reads.next();
      void readPreview(targetId, load).then((value) => isCurrent() && show(value));
    };
    const stopListening = events?.subscribe((event) => {
      if (!("messageId" in event) || event.messageId !== targetId) return;
      if (event.type === "message.updated" || event.type === "message.moved") read();
      if (event.type === "message.deleted") {
        reads.cancel();
        show(UNAVAILABLE);
      }
    });
    read();
    return () => {
      reads.cancel();
      stopListening?.();
    };
  }, [targetId, load, events]);

  if (targetId === null) return { status: "none" };
  return result?.id === targetId ? result.value : { status: "loading" };
}
