import { type LocalDay, localDayRange, shiftMonth } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import type { ActivityRepository } from "@/repositories/client";

export type CalendarSource = Pick<ActivityRepository, "getActivityDays" | "getActivityDaySummary">;

export interface CalendarState {
  /** The first day of the month that shows. */
  month: LocalDay;
  selected: LocalDay | null;
  /** The day that a lookup found empty. */
  empty: LocalDay | null;
  dayStatus: "idle" | "loading" | "error";
}

const showing = (day: LocalDay): CalendarState => ({
  month: shiftMonth(day, 0),
  selected: null,
  empty: null,
  dayStatus: "idle",
});

/** Counts months, so that neighbours differ by one. */
export const monthNumber = ({ year, month }: LocalDay): number => year * 12 + month;

/** The shown month and the lookup of a day. A late answer opens nothing once the person has moved on. */
export function createCalendar(
  repository: CalendarSource,
  today: LocalDay,
  onOpenDay: (conversationId: string, messageId: string) => void,
) {
  const state = createStore(showing(today));
  const lookups = createGeneration();
  const update = (change: Partial<CalendarState>) => state.set({ ...state.getSnapshot(), ...change });

  return {
    state,

    showMonth(day: LocalDay): void {
      lookups.cancel();
      state.set(showing(day));
    },

    dropLookup(): void {
      lookups.cancel();
      if (state.getSnapshot().dayStatus !== "idle") update({ dayStatus: "idle" });
    },

    /** Opens the day's busiest conversation at its first message of that day. */
    async openDay(day: LocalDay): Promise<void> {
      const isCurrent = lookups.next();
      update({ selected: day, empty: null, dayStatus: "loading" });
      const summary = await repository.getActivityDaySummary(localDayRange(day), 1).catch(() => null);
      if (!isCurrent()) return;
      if (!summary) return update({ dayStatus: "error" });
      const [busiest] = summary.conversations;
      update({ dayStatus: "idle", empty: busiest ? null : day });
      if (busiest) onOpenDay(busiest.conversationId, busiest.messageId);
    },

    dispose: lookups.cancel,
  };
}
