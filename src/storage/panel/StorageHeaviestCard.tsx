/*
 * Ranks conversations by the bytes of their attachments and opens one on a press. Two measurements
 * feed it: the rows themselves, and the usage by kind, which serves only to show what share of all
 * media these rows make up. The skeleton stands until the rows are there. After that come the
 * summary, a toggle for the details and, in a long list, a second toggle for the rest.
 */
import { useState } from "react";
import { Skeleton } from "@/design/controls/Skeleton";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { ConversationAssetUsage } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { CardHeader, CardToggle, LoadingCard, ShareBar, StorageCard } from "./cardParts";
import styles from "./cards.module.css";
import { formatBytes } from "./formatBytes";
import { storageHeaviestData, storageUsageData } from "./storageUsage";
import { useMeasurement } from "./useMeasurement";

/**
 * Rows shown before the second toggle is used. That toggle needs more rows than this: with 5 there
 * is none, with 6 it reveals the last one.
 */
const HEAVIEST_PREVIEW = 5;

interface ConversationRowProps {
  row: ConversationAssetUsage;
  /** The bytes of the heaviest one. */
  top: number;
  onOpen(conversationId: string): void;
}

/**
 * The bar compares a row with the heaviest conversation, not with the total: 50 bytes under a top
 * of 200 fill a quarter. When top is 0 the divisor becomes 1, so the share is 0 instead of NaN.
 */
function ConversationRow({ row, top, onOpen }: ConversationRowProps) {
  const { strings, tag } = useAppLanguage();
  // Uses || and not ??, because a title of nothing but spaces trims to an empty string and must
  // also read as untitled.
  const title = row.title?.trim() || strings.untitled;
  const items = countText(strings, "storedItems", row.count);
  const size = formatBytes(row.bytes, tag);
  return (
    <Pressable
      label={[title, items, size].join(", ")}
      hint={strings.storageHeaviestOpen}
      className={styles.conversation}
      testID={`storage-heaviest-${row.conversationId}`}
      onPress={() => onOpen(row.conversationId)}
    >
      <span className={styles.row}>
        <Text variant="callout" cap={1.6} lines={1} dir="auto" className={styles.grows}>
          {title}
        </Text>
        <Text variant="footnote" color="textSecondary" cap={1.6} className={styles.size}>
          {size}
        </Text>
      </span>
      <ShareBar thin share={row.bytes / (top || 1)} />
      <Text variant="caption" color="textSecondary">
        {items}
      </Text>
    </Pressable>
  );
}

interface StorageHeaviestCardProps {
  refreshKey: string;
  onOpenConversation(conversationId: string): void;
}

/** The conversations whose attachments take the most room. */
export function StorageHeaviestCard({ refreshKey, onOpenConversation }: StorageHeaviestCardProps) {
  const { strings, tag } = useAppLanguage();
  const rows = useMeasurement(storageHeaviestData, refreshKey);
  // Loaded apart from the rows, so it can still be undefined when they are shown. The card doesn't
  // wait for it.
  const app = useMeasurement(storageUsageData, refreshKey)?.app;
  const [detailsOpen, setDetailsOpen] = useState(false);
  // Kept apart from detailsOpen, so closing and reopening the details brings back the full list if
  // it was chosen.
  const [showAll, setShowAll] = useState(false);
  const title = strings.storageHeaviestTitle;

  if (!rows) {
    return (
      <LoadingCard title={title} minHeight={134} testID="storage-heaviest-loading">
        <Skeleton height={20} width="60%" />
        <Skeleton height={6} />
        <Skeleton height={20} width="45%" />
        <Skeleton height={6} />
      </LoadingCard>
    );
  }
  // Covers just the rows received, which storageHeaviestData limits to HEAVIEST_MAX, so it can be
  // less than all media.
  const sum = rows.reduce((bytes, row) => bytes + row.bytes, 0);
  // Leaves out the database and temporary files, since the rows weigh attachments. A sum of 30
  // against 120 fills a quarter of the bar. The two figures come from separate reads and may
  // disagree, hence the cap at 1; with no total the bar is full. Further down, rows[0] serves as
  // the top, so the rows must arrive heaviest first.
  const mediaTotal = app ? app.photos + app.videos + app.files : 0;
  return (
    <StorageCard testID="storage-heaviest">
      <CardHeader title={title} note={strings.storageHeaviestNote} baseId="storage-heaviest" />
      {rows.length === 0 ? (
        <Text variant="footnote" color="textSecondary">
          {strings.storageHeaviestEmpty}
        </Text>
      ) : (
        <>
          <ShareBar share={mediaTotal ? Math.min(1, sum / mediaTotal) : 1} testID="storage-heaviest-bar" />
          <Text variant="footnote" color="textSecondary" testID="storage-heaviest-total">
            {countText(strings, "heaviestSummary", rows.length, { size: formatBytes(sum, tag) })}
          </Text>
          <CardToggle
            text={strings.storageHeaviestDetails}
            open={detailsOpen}
            onChange={setDetailsOpen}
            testID="storage-heaviest-more"
          />
          {detailsOpen && (
            <div className={styles.column} data-testid="storage-heaviest-details">
              {rows.slice(0, showAll ? undefined : HEAVIEST_PREVIEW).map((row) => (
                <ConversationRow
                  key={row.conversationId}
                  row={row}
                  top={rows[0]?.bytes ?? 0}
                  onOpen={onOpenConversation}
                />
              ))}
            </div>
          )}
          {detailsOpen && rows.length > HEAVIEST_PREVIEW && (
            <CardToggle
              text={showAll ? strings.storageHeaviestLess : strings.storageHeaviestMore}
              open={showAll}
              onChange={setShowAll}
              testID="storage-heaviest-toggle"
            />
          )}
        </>
      )}
    </StorageCard>
  );
}
