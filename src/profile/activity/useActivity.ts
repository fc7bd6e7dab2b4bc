import { useRef, useState } from "react";
import { type LocalDay, localDay, localDayRange, monthDays, sameDay, shiftMonth } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { appState } from "@/platform/appState";
import { presentNoon } from "@/platform/presentDay";
import { systemTimers } from "@/platform/timers";
import type { ActivityRepository } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { activityWindowDays, changesActivity, chunkDays, clampMonth, monthBounds } from "./activityRules";

/** The events of one command arrive within this time. */
const MOMENT_MS = 50;
const SUMMARY_CONVERSATIONS = 5;

const keyOf = ({ year, month, day }: LocalDay) => `${year}-${month}-${day}`;

async function readWindow(
  repository: ActivityRepository,
  days: readonly LocalDay[],
  conversationId: string | undefined,
) {
  const [firstAt, ...pieces] = await Promise.all([
    repository.getFirstActivityAt({ conversationId }),
    ...chunkDays(days).map((piece) =>
      repository.getActivityDays(piece.map(localDayRange), { conversationId }),
    ),
  ]);
  return { firstAt, counts: pieces.flat() };
}

export type Activity = ReturnType<typeof useActivity>;

/**
 * What was written on each day of the last twelve months, of one month and of one chosen day. While it isn't
 * `watched` it reads only its first answer, and catches up when it is watched again. With a
 * `conversationId` the twelve months count only that conversation, and neither month nor day is read.
 */
export function useActivity(watched: boolean, conversationId?: string) {
  const { activity: repository, events } = useDatabase();
  const active = useStore(appState) === "active" && watched;
  const noon = useStore(presentNoon);
  const today = localDay(noon);
  const [month, setShownMonth] = useState(() => shiftMonth(today, 0));
  const [selected, setSelected] = useState<LocalDay | null>(null);
  const [answered, setAnswered] = useState(false);

  const days = activityWindowDays(today);
  const daysOfMonth = monthDays(month);
  const reads = active || !answered;
  const year = useLiveQuery({
    key: `${noon} ${conversationId ?? ""}`,
    active: reads,
    read: () => readWindow(repository, days, conversationId),
  });
  const ofMonth = useLiveQuery({
    key: conversationId ? null : keyOf(month),
    active: reads,
    read: () => repository.getActivityDays(daysOfMonth.map(localDayRange)),
  });
  const summaryKey = selected && !conversationId ? keyOf(selected) : null;
  const summary = useLiveQuery({
    key: summaryKey,
    active,
    read: () => repository.getActivityDaySummary(localDayRange(selected ?? today), SUMMARY_CONVERSATIONS),
  });
  if (!answered && (year.value || year.failed)) setAnswered(true);

  const refresh = useLatestCallback(() => {
    for (const query of [year, ofMonth, summary]) void query.reload();
  });
  const cancelRefresh = useRef(() => {});
  useDomainEvents(events, (event) => {
    if (!reads || !changesActivity(event)) return;
    cancelRefresh.current();
    cancelRefresh.current = systemTimers.after(MOMENT_MS, refresh);
  });

  const bounds = monthBounds(year.value?.firstAt, today);
  const yearStatus = year.value ? "ready" : "loading";
  const dayStatus = summaryKey && !summary.value ? "loading" : "idle";
  return {
    today,
    days,
    /** One for each of `days`; undefined until they are read. */
    counts: year.value?.counts,
    firstAt: year.value?.firstAt,
    status: year.failed || ofMonth.failed ? "error" : yearStatus,
    month,
    monthDays: daysOfMonth,
    monthCounts: ofMonth.value,
    bounds,
    setMonth(day: LocalDay) {
      setSelected(null);
      setShownMonth(clampMonth(day, bounds));
    },
    selected,
    summary: summary.value ?? null,
    summaryStatus: summary.failed ? "error" : dayStatus,
    /** Choosing the chosen day lets go of it. */
    select: (day: LocalDay) => setSelected(sameDay(selected, day) ? null : day),
    refresh,
  } as const;
}
