import { type RefObject, useState } from "react";
import { countRender } from "@/diagnostics/performanceProbes";
import type { DomainEvent } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { Message } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import type { TimelineFollowHandle } from "../../timeline/timelineProps";
import type { NavigateTo } from "./useTargetNavigation";

const REREAD_AFTER = new Set<DomainEvent["type"]>(["message.updated", "message.moved", "message.deleted"]);

/** Whether the timeline keeps to its newest row, and the ways back to it. */
export function useFollowing(
  conversationId: string,
  timeline: RefObject<TimelineFollowHandle | null>,
  navigateTo: NavigateTo,
) {
  const db = useDatabase();
  const [following, setFollowing] = useState(true);
  const [sent, setSent] = useState<Message | null>(null);
  const { value: sentWhileReading = null } = useLiveQuery<Message | null>({
    key: sent?.id ?? null,
    peek: () => sent ?? undefined,
    async read() {
      const found = sent && (await db.messages.getMessage(sent.id));
      return found?.deletedAt === null && found.conversationId === conversationId ? found : null;
    },
    rereadOn: ({ type }) => REREAD_AFTER.has(type),
  });

  const onFollowingChange = useLatestCallback((follows: boolean) => {
    countRender("why_following");
    setFollowing(follows);
    if (follows) setSent(null);
  });

  /** Leads to a message that was just written, wherever its author was reading. */
  function goToNew(message: Message) {
    const list = timeline.current;
    if (list?.placeOf(message) !== "end" || !list.followLatest()) navigateTo(message.id);
  }

  /** Someone who reads older rows is offered the way to the new message, not taken there. */
  function followSent(message: Message) {
    const list = timeline.current;
    const place = list?.placeOf(message);
    if (!list || place === "in-view") return;
    if (place === "at-edge" || list.isFollowingLatest()) goToNew(message);
    else setSent(message);
  }

  function goToSent() {
    setSent(null);
    if (sentWhileReading) goToNew(sentWhileReading);
  }

  async function goToLatest() {
    if (timeline.current?.glideToLatest()) return;
    // Not the newest message: as a reply that would open its focus, and leave the timeline where it is.
    const latest = await db.timeline.getLatestItems(conversationId, 1).catch(() => null);
    const newest = latest?.[0]?.message;
    if (newest) navigateTo(newest.id);
  }

  return { following, sentWhileReading, onFollowingChange, followSent, goToNew, goToSent, goToLatest };
}

export type Following = ReturnType<typeof useFollowing>;
