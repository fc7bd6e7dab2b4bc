import { useEffect, useState } from "react";
import type { DomainEventBus } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { type MessageViewModel, toMessageViewModel } from "@/message/messageViewModel";
import type { MessageRepository } from "@/repositories/client";
import { useDomainEvents } from "@/shell/useDomainEvents";

/** Null: there is no id, or the message is missing, deleted or unreadable. */
export type FocusPreview = MessageViewModel | "loading" | null;

const REREAD_AFTER = new Set(["message.updated", "message.moved", "relation.removed"]);

/** The message that a focus header previews, followed through its edits, moves and deletion. */
export function useFocusPreview(
  messageId: string | null,
  messages: Pick<MessageRepository, "getMessage">,
  events: DomainEventBus,
  localUserId: string,
): FocusPreview {
  const [generation] = useState(createGeneration);
  const [held, setHeld] = useState<{ id: string | null; message: FocusPreview }>({
    id: messageId,
    message: "loading",
  });
  if (held.id !== messageId) setHeld({ id: messageId, message: "loading" });

  const load = useLatestCallback(async () => {
    if (messageId === null) return;
    const isCurrent = generation.next();
    const found = await messages.getMessage(messageId).catch(() => null);
    const message = found?.deletedAt === null ? toMessageViewModel(found, localUserId) : null;
    if (isCurrent()) setHeld({ id: messageId, message });
  });
  useEffect(() => {
    void load();
    return generation.cancel;
  }, [load, generation, messageId, messages, localUserId]);

  useDomainEvents(events, (event) => {
    if (!("messageId" in event) || event.messageId !== messageId) return;
    if (REREAD_AFTER.has(event.type)) void load();
    if (event.type !== "message.deleted") return;
    generation.cancel();
    setHeld({ id: messageId, message: null });
  });

  if (messageId === null) return null;
  return held.id === messageId ? held.message : "loading";
}
