/*
 * Draws a run of days as week columns shaded by how much was written. The frame is measured first;
 * its width gives the size of a square, and no week is drawn until it is known. `weekColumns`
 * yields indices into `days`, and the same index picks the day, its counts and its total, so these
 * lists must keep one order. The busiest day sets the scale for each level. The chosen day belongs
 * to the parent, which hears of a press through `onSelect`.
 */
import { useLayoutEffect, useRef } from "react";
import { classes, css } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { useLaidOutWidth } from "@/design/useLaidOutHeight";
import { type LocalDay, noonOf, sameDay } from "@/domain";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import type { ActivityCounts } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./activity.module.css";
import { ACTIVITY_LEVEL_OPACITY, activityLevel, activityTotal, weekColumns } from "./activityRules";

const WEEKDAY_COLUMN = 22;
const WEEKS_IN_VIEW = 13;
const GAP = 4;
/** Any week that begins on a Sunday. */
const WEEKDAYS = [1, 2, 3, 4, 5, 6, 7].map((day) => noonOf({ year: 2023, month: 0, day }));

interface CellProps {
  day: LocalDay;
  /**
   * An index into ACTIVITY_LEVEL_OPACITY, from 0 to 4.
   */
  level: number;
  counts: ActivityCounts | undefined;
  selected: boolean;
  today: boolean;
  /**
   * Without it the square is a labelled picture instead of a button.
   */
  onSelect: ((day: LocalDay) => void) | undefined;
}

function Cell({ day, level, counts, selected, today, onSelect }: CellProps) {
  const { strings, tag } = useAppLanguage();
  // Parts that don't apply come out false, 0 or undefined and are filtered away, so a day with
  // edits alone has no "0 messages". Counts still unread say nothing about activity, which is
  // different from a total of 0.
  const label = [
    dateTimeFormat(tag, { dateStyle: "full" }).format(noonOf(day)),
    today && strings.today,
    counts && activityTotal(counts) === 0 && strings.activityNoActivity,
    counts?.created && countText(strings, "messages", counts.created),
    counts?.edited && countText(strings, "edits", counts.edited),
  ]
    .filter(Boolean)
    .join(", ");
  // Months count from 0 in LocalDay, so January 7 gives "2026-1-7" in the test IDs.
  const date = `${day.year}-${day.month + 1}-${day.day}`;
  const className = classes(styles.cell, today && styles.today);
  const fill = (
    <span
      className={styles.fill}
      style={{ opacity: ACTIVITY_LEVEL_OPACITY[level] }}
      data-testid={`activity-level-${date}`}
    />
  );
  if (!onSelect) {
    return (
      <span role="img" aria-label={label} className={className} data-testid={`activity-cell-${date}`}>
        {fill}
      </span>
    );
  }
  return (
    <Pressable
      label={label}
      hint={selected ? strings.activityDayHintSelected : strings.activityDayHint}
      aria-pressed={selected}
      hitSlop={2}
      className={className}
      testID={`activity-day-${date}`}
      onPress={() => onSelect(day)}
    >
      {fill}
    </Pressable>
  );
}

interface ActivityHeatmapProps {
  days: readonly LocalDay[];
  /**
   * One entry for each of `days`, in the same order. While undefined, the squares are drawn at
   * level 0.
   */
  counts: readonly ActivityCounts[] | undefined;
  today: LocalDay;
  selected: LocalDay | null;
  onSelect?(day: LocalDay): void;
}

/** Every day as a square, a week to a column, scrolled to the newest week. */
export function ActivityHeatmap({ days, counts, today, selected, onSelect }: ActivityHeatmapProps) {
  const { tag } = useAppLanguage();
  const frame = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const width = useLaidOutWidth(frame);
  // Thirteen columns have twelve gaps between them: at a width of 380, (380 - 22 - 48) / 13 is
  // 23.8, so a square is 23 pixels. An unmeasured width gives a negative number, which the lower
  // limit of 18 below absorbs.
  const fitting = Math.floor(((width ?? 0) - WEEKDAY_COLUMN - (WEEKS_IN_VIEW - 1) * GAP) / WEEKS_IN_VIEW);
  const size = Math.min(32, Math.max(18, fitting));
  const weeks = width === null ? [] : weekColumns(days);
  useLayoutEffect(() => {
    // One gap more than the columns need; the browser stops at the end of the scroll range, which
    // shows the newest week. It runs again when the size changes, as the old offset would no
    // longer be the end.
    scroller.current?.scrollTo({ left: weeks.length * (size + GAP) });
  }, [weeks.length, size]);

  const totals = counts?.map(activityTotal) ?? [];
  // The 0 keeps an empty list from giving -Infinity.
  const max = Math.max(0, ...totals);
  const monthLabel = (week: (number | null)[], isFirst: boolean) => {
    // An empty place looks up `days[-1]`, which is undefined and is dropped.
    const held = week.map((index) => days[index ?? -1]).filter((day) => day !== undefined);
    // A month is named over the week that holds its 1st. The first column is named in any case: a
    // window from January 5, 2025 starts with January, and the next name stands over the week of
    // January 26, which holds February 1.
    const named = held.find(({ day }) => day === 1) ?? (isFirst ? held[0] : undefined);
    return named && dateTimeFormat(tag, { month: "short" }).format(noonOf(named));
  };
  return (
    <div
      ref={frame}
      className={styles.heatmap}
      style={css({ "--cell": `${size}px`, "--corner": `${Math.round(size * 0.28)}px` })}
    >
      <div aria-hidden className={styles.week}>
        <span />
        {WEEKDAYS.map((date, row) => (
          <span key={date.getDay()}>
            {row % 2 === 1 && dateTimeFormat(tag, { weekday: "narrow" }).format(date)}
          </span>
        ))}
      </div>
      <div ref={scroller} className={styles.weeks} data-testid="activity-scroll">
        {weeks.map((week, column) => (
          <div key={week.join()} className={styles.week}>
            <span aria-hidden>{monthLabel(week, column === 0)}</span>
            {week.map((index, row) => {
              const day = days[index ?? -1];
              // The placeholder keeps the later days of the week in their weekday rows.
              if (index === null || !day) return <span key={`empty-${WEEKDAYS[row]?.getDay()}`} />;
              return (
                <Cell
                  key={index}
                  day={day}
                  level={activityLevel(totals[index] ?? 0, max)}
                  counts={counts?.[index]}
                  selected={sameDay(selected, day)}
                  today={sameDay(today, day)}
                  onSelect={onSelect}
                />
              );
            })}
          </div>
        ))}
      </div>
    </div>
  );
}
