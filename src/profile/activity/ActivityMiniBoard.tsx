/*
 * Sums up the activity window in three figures above a grid of dots that shows only its newest
 * weeks. The figures come from the full list of counts, so a narrow board changes the number of
 * dots but not the figures. The grid is rendered empty at first, since its own measured width
 * decides how many weeks it gets.
 */
import { useRef } from "react";
import { classes, css } from "@/design/css";
import { Text } from "@/design/Text";
import { useLaidOutWidth } from "@/design/useLaidOutHeight";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./activity.module.css";
import {
  ACTIVITY_LEVEL_OPACITY,
  activityLevel,
  activityTotal,
  longestStreak,
  weekColumns,
} from "./activityRules";
import type { Activity } from "./useActivity";

const DOT = 8;
const GAP = 4;
/**
 * Shown even where they don't fit. It also keeps the count above 0, as `slice(-0)` would return
 * every week.
 */
const LEAST_WEEKS = 4;

/** Without a value, which has yet to be read, it keeps its place. */
function Figure({ label, value }: { label: string; value: number | undefined }) {
  const { tag } = useAppLanguage();
  return (
    <div role="img" aria-label={value === undefined ? label : `${label}: ${value}`} className={styles.figure}>
      <Text variant="title" cap={1.3} lines={1}>
        {value?.toLocaleString(tag) ?? "\u00a0"}
      </Text>
      <Text variant="caption" color="textSecondary" cap={1.3}>
        {label}
      </Text>
    </div>
  );
}

/** Three figures of the last twelve months, over as many of its newest weeks as fit. */
export function ActivityMiniBoard({ days, counts }: Pick<Activity, "days" | "counts">) {
  const { strings } = useAppLanguage();
  const grid = useRef<HTMLDivElement>(null);
  const width = useLaidOutWidth(grid);
  // Empty until the counts are read. The figures would then be 0, so `counts && value` hands
  // Figure undefined instead, and no false 0 appears.
  const totals = counts?.map(activityTotal) ?? [];
  const figures = [
    [strings.activityLongestStreak, longestStreak(totals)],
    [strings.activityActiveDays, totals.filter((total) => total > 0).length],
    [strings.activityYearTotal, totals.reduce((sum, total) => sum + total, 0)],
  ] as const;
  const max = Math.max(0, ...totals);
  // The last column needs no gap after it, so one is added to the width: (200 + 4) / 12 is 17
  // weeks. At 900 it gives 75, more than there are, and the slice returns all 53.
  const fitting = Math.max(LEAST_WEEKS, Math.floor(((width ?? 0) + GAP) / (DOT + GAP)));
  // Flattened week by week, with nulls kept so that each week still fills seven places.
  const places = width === null ? [] : weekColumns(days).slice(-fitting).flat();
  return (
    <div className={styles.board} data-testid="activity-mini-board">
      <div className={styles.figures}>
        {figures.map(([label, value]) => (
          <Figure key={label} label={label} value={counts && value} />
        ))}
      </div>
      <div
        ref={grid}
        role="img"
        aria-label={strings.activityGridLabel}
        className={styles.dots}
        data-testid="activity-mini-grid"
      >
        {places.map((index, place) => (
          <span
            key={index ?? `empty-${place}`}
            className={classes(index !== null && styles.day, index === days.length - 1 && styles.today)}
            style={css({
              "--strength": ACTIVITY_LEVEL_OPACITY[activityLevel(totals[index ?? -1] ?? 0, max)],
            })}
          />
        ))}
      </div>
    </div>
  );
}
