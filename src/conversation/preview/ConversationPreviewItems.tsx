/*
 * Turns loaded messages into timeline rows with date separators, or shows a spinner or a notice in
 * their place. The separator labels are worked out for the whole list first, because both the
 * separators and the look of the neighbouring rows depend on them.
 */
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { toTimelineRow } from "../timeline/data/timelineRow";
import { TimelineRowView } from "../timeline/rows/TimelineRowView";
import { timelineLight } from "../timeline/rows/timelineLight";
import { timelineSeparatorLabel } from "../timeline/separators";
import { TimelineSeparator } from "../timeline/TimelineSeparator";
import styles from "./preview.module.css";
import type { PreviewItems } from "./usePreviewItems";

interface ConversationPreviewItemsProps extends PreviewItems {
  localUserId: string;
  width: number;
}

/** The latest messages with their dates, to be looked at only. */
export function ConversationPreviewItems({
  items,
  failed,
  localUserId,
  width,
}: ConversationPreviewItemsProps) {
  const { strings, tag } = useAppLanguage();
  // Missing items count as loading and are checked before `failed`, so the failure text needs a
  // list, even an empty one.
  if (!items) {
    return (
      <div className={styles.notice}>
        <ActivityIndicator backed label={strings.loadingMessages} color="var(--color-accent)" />
      </div>
    );
  }
  if (failed || items.length === 0) {
    return (
      <Text as="p" color="textSecondary" className={styles.notice}>
        <span className="backed">{failed ? strings.previewFailed : strings.noMessages}</span>
      </Text>
    );
  }
  const rows = items.map((item) => toTimelineRow(item, localUserId));
  // Each row is compared with the one before it, and the first with null. A row whose label is
  // empty gets no separator.
  const labels = new Map(
    rows.map(({ id, createdAt }, index) => [
      id,
      timelineSeparatorLabel(createdAt, rows[index - 1]?.createdAt ?? null, tag),
    ]),
  );
  // A separator also counts as a break between rows. Taking both from the same map keeps them in
  // step.
  const light = { hasNewer: false, breaksBefore: (id: string) => Boolean(labels.get(id)) };
  return (
    <div className={styles.rows} inert>
      {rows.map((row, index) => {
        const label = labels.get(row.id);
        return (
          <div key={row.id}>
            {label && <TimelineSeparator label={label} />}
            <TimelineRowView row={row} canvasWidth={width} {...timelineLight(rows, index, light)} />
          </div>
        );
      })}
    </div>
  );
}
