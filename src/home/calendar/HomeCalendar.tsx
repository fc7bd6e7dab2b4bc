/*
 * Shows a month of days, marks those with activity and leads from a day to its messages. The
 * object made by createCalendar holds the shown month and the day lookup, while useMonthPager
 * turns that month and moves three pages: the previous, the shown and the next. One live query
 * reads the activity of all three, so a neighbour can have its dots before it is turned to. The
 * footer puts the result into words: a failure, an empty day or the number of active days.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Pressable } from "@/design/Pressable";
import { type LocalDay, localDay, localDayRange, monthDays, noonOf, shiftMonth } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import { observeSize } from "@/platform/measure";
import { presentNoon } from "@/platform/presentDay";
import { changesActivity } from "@/profile/activity/activityRules";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { countText } from "@/strings/counts";
import type { StringTable } from "@/strings/table";
import { joinSentences, withOneFullStop } from "@/strings/template";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { type CalendarSource, createCalendar, monthNumber } from "./calendar";
import { gridDateFormat } from "./gridDateFormat";
import styles from "./HomeCalendar.module.css";
import { MonthPage } from "./MonthPage";
import { monthAndYear, TemporalMonthSelector } from "./TemporalMonthSelector";
import { useMonthPager } from "./useMonthPager";

/** January 2023 began on a Sunday. */
const WEEK = monthDays({ year: 2023, month: 0, day: 1 }).slice(0, 7);

interface HomeCalendarProps {
  repository: CalendarSource;
  /**
   * Called only when the lookup of a day finds a conversation; an empty or failed lookup stays in
   * the calendar and shows in the footer.
   */
  onOpenDay: (conversationId: string, messageId: string) => void;
  onDone: () => void;
  onHeightChange: (height: number) => void;
}

/**
 * Asks for one range per day of the month, in order, so a flag's index is the day's number less
 * one; MonthPage pairs flags with days by that index. A day with 0 created and 2 edited counts as
 * active.
 */
async function activeDays(repository: CalendarSource, month: LocalDay): Promise<boolean[]> {
  const counts = await repository.getActivityDays(monthDays(month).map(localDayRange));
  return counts.map(({ created, edited }) => created + edited > 0);
}

/**
 * An empty day that was just looked up goes before the month's count. Until the flags are known
 * the text stays blank, for a count of zero would claim that the month has no messages. Flags of
 * true, false, true give a count of 2.
 */
function summaryText(
  empty: LocalDay | null,
  flags: boolean[] | undefined,
  strings: StringTable,
  tag: string,
) {
  if (empty) {
    const date = gridDateFormat(tag, { day: "numeric", month: "long", year: "numeric" }).format(
      noonOf(empty),
    );
    // In some languages the formatted date already ends in a full stop, as the Russian one does
    // with "г.", so the one added here could stand twice.
    return joinSentences(withOneFullStop(`${date}.`), strings.emptyTemporalDay);
  }
  if (!flags) return "";
  const count = flags.filter(Boolean).length;
  if (count === 0) return strings.noMessagesInMonth;
  return countText(strings, "daysWithMessages", count);
}

/** The days on which something was written, a month at a time. A day leads to what was written on it. */
export function HomeCalendar({ repository, onOpenDay, onDone, onHeightChange }: HomeCalendarProps) {
  const { strings, tag } = useAppLanguage();
  const root = useRef<HTMLDivElement>(null);
  const noon = useStore(presentNoon);
  const today = localDay(noon);
  // The calendar below is made once and keeps the callback it was given, so later values of
  // onOpenDay must reach it through this one.
  const openDay = useLatestCallback(onOpenDay);
  const [calendar] = useState(() => createCalendar(repository, today, openDay));
  const { month, selected, empty, dayStatus } = useStore(calendar.state);
  const { pager, position, jumpTo } = useMonthPager(calendar);
  // The order matters: index 1 is the page that can be used and the month that the summary counts.
  // January 2026 gives December 2025, January and February 2026.
  const pages = [-1, 0, 1].map((offset) => shiftMonth(month, offset));
  const activity = useLiveQuery({
    // A new time zone gives the days other limits.
    key: `${monthNumber(month)} ${noon}`,
    // The three reads succeed or fail together, so the flags are never known for only some of the
    // pages.
    read: () => Promise.all(pages.map((page) => activeDays(repository, page))),
    rereadOn: changesActivity,
  });
  // Without flags the pages show no dots and speak of no day as empty, so a failed read claims
  // nothing about a day.
  const flags = activity.failed ? undefined : activity.value;

  // Cancels a pending lookup on unmount; its late answer would otherwise still call onOpenDay.
  useEffect(() => calendar.dispose, [calendar]);
  useLayoutEffect(() => {
    if (root.current) return observeSize(root.current, ({ height }) => onHeightChange(height));
  }, [onHeightChange]);

  function openToday(): void {
    // Reads the clock at the press, not the day of the last render, as midnight may have passed
    // since.
    const now = localDay(Date.now());
    // Must come before openDay: showing a month cancels the current lookup and clears the selected
    // day, so the other order would drop the lookup just begun.
    jumpTo(now);
    void calendar.openDay(now);
  }

  return (
    <div ref={root} className={styles.calendar} data-testid="home-calendar">
      <div className={styles.controls} data-testid="activity-month-controls">
        <TemporalMonthSelector initial={month} onOpen={calendar.dropLookup} onSelect={jumpTo} />
      </div>
      <div className={styles.weekdays} aria-hidden>
        {WEEK.map((day) => (
          <span key={day.day}>{dateTimeFormat(tag, { weekday: "short" }).format(noonOf(day))}</span>
        ))}
      </div>
      <div ref={pager} className={styles.pager} tabIndex={-1} data-testid="home-calendar-pager">
        {pages.map((page, index) => (
          <MonthPage
            key={monthNumber(page)}
            month={page}
            position={position}
            current={index === 1}
            flags={flags?.[index]}
            today={today}
            selected={selected}
            busy={dayStatus === "loading"}
            onSelect={calendar.openDay}
          />
        ))}
      </div>
      <div className={styles.footer} data-testid="home-calendar-footer">
        <NativeGlassButton
          flat
          title={strings.today}
          label={strings.today}
          testID="home-calendar-today"
          onPress={openToday}
        />
        <div className={styles.summary} aria-live="polite" data-testid="home-calendar-summary">
          {/* Nothing else says to which month one has turned. */}
          <span className="visually-hidden">{monthAndYear(month, tag)}</span>
          {activity.failed || dayStatus === "error" ? (
            <Pressable className={styles.words} hitSlop={8} onPress={activity.reload}>
              {`${strings.temporalLoadFailed}${activity.failed ? ` ${strings.retry}` : ""}`}
            </Pressable>
          ) : (
            <span className={styles.words}>{summaryText(empty, flags?.[1], strings, tag)}</span>
          )}
        </div>
        <NativeGlassButton
          flat
          title={strings.done}
          label={strings.done}
          hint={strings.closeTemporalContext}
          testID="home-calendar-done"
          onPress={onDone}
        />
      </div>
    </div>
  );
}
