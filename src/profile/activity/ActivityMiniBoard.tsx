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
const LEAST_WEEKS = 4;

function Figure({ label, value }: { label: string; value: number }) {
  const { tag } = useAppLanguage();
  return (
    <div role="img" aria-label={`${label}: ${value}`} className={styles.figure}>
      <Text variant="title" cap={1.3} lines={1}>
        {value.toLocaleString(tag)}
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
  const totals = counts?.map(activityTotal) ?? [];
  const max = Math.max(0, ...totals);
  const fitting = Math.max(LEAST_WEEKS, Math.floor(((width ?? 0) + GAP) / (DOT + GAP)));
  const places = width === null ? [] : weekColumns(days).slice(-fitting).flat();
  return (
    <div className={styles.board} data-testid="activity-mini-board">
      <div className={styles.figures}>
        <Figure label={strings.activityLongestStreak} value={longestStreak(totals)} />
        <Figure label={strings.activityActiveDays} value={totals.filter((total) => total > 0).length} />
        <Figure label={strings.activityYearTotal} value={totals.reduce((sum, total) => sum + total, 0)} />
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
