import { type RefObject, useState } from "react";
import { countRender } from "@/diagnostics/performanceProbes";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { Message } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import type { TimelineFollowHandle } from "../../timeline/timelineProps";
import type { NavigateTo } from "./useTargetNavigation";

/** Whether the timeline keeps to its newest row, and the ways back to it. */
export function useFollowing(
  conversationId: string,
  timeline: RefObject<TimelineFollowHandle | null>,
  navigateTo: NavigateTo,
) {
  const db = useDatabase();
  const [following, setFollowing] = useState(true);
  const [sentWhileReading, setSentWhileReading] = useState<Message | null>(null);

  const onFollowingChange = useLatestCallback((follows: boolean) => {
    countRender("why_following");
    setFollowing(follows);
    if (follows) setSentWhileReading(null);
  });

  /** Someone who reads older rows is offered the way to the new message, not taken there. */
  function followSent(message: Message) {
    if (timeline.current?.isFollowingLatest() === false) setSentWhileReading(message);
    else timeline.current?.followLatest();
  }

  /** A combination takes its author to it, wherever they were reading. */
  function followCombined(messageId: string) {
    if (!timeline.current?.followLatest()) navigateTo(messageId);
  }

  function goToSent() {
    setSentWhileReading(null);
    if (sentWhileReading && !timeline.current?.followLatest()) navigateTo(sentWhileReading.id);
  }

  async function goToLatest() {
    if (timeline.current?.glideToLatest()) return;
    // Not the newest message: as a reply that would open its focus, and leave the timeline where it is.
    const latest = await db.timeline.getLatestItems(conversationId, 1).catch(() => null);
    const newest = latest?.[0]?.message;
    if (newest) navigateTo(newest.id);
  }

  return { following, sentWhileReading, onFollowingChange, followSent, followCombined, goToSent, goToLatest };
}

export type Following = ReturnType<typeof useFollowing>;
