/*
 * Stacks the storage cards and decides when they measure again. One refreshKey goes to the usage,
 * heaviest and cache cards, so they refresh together on a new visit, after the caches are cleared
 * or when the controller reports another save time. The folder and restore cards share a single
 * controller instead.
 */
import { useState } from "react";
import { css } from "@/design/css";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useStorageController } from "../folderCopy/useStorageController";
import { CardTile, CardTitle, StorageCard } from "./cardParts";
import styles from "./cards.module.css";
import { FolderCard, RestoreCard } from "./FolderCards";
import { StorageCacheCard } from "./StorageCacheCard";
import { StorageHeaviestCard } from "./StorageHeaviestCard";
import { StorageUsageCard } from "./StorageUsageCard";

/**
 * A placeholder that does nothing when pressed. Its row is hidden from screen readers because the
 * group's label already says both texts.
 */
function CloudCard() {
  const { strings } = useAppLanguage();
  const label = `${strings.storageCloudTitle}, ${strings.homeSoon}`;
  return (
    <StorageCard role="group" aria-label={label} aria-disabled className={styles.soon} testID="storage-cloud">
      <div aria-hidden className={styles.row}>
        <CardTile icon="cloud" color="textSecondary" ground="surfacePressed" />
        <CardTitle>{strings.storageCloudTitle}</CardTitle>
        <Text variant="caption" color="textSecondary" cap={1.4}>
          {strings.homeSoon}
        </Text>
      </div>
    </StorageCard>
  );
}

interface StoragePanelProps {
  topContentInset: number;
  /** Every new value has the cards measure again. */
  visit: number;
  onOpenConversation(conversationId: string): void;
}

/** What the notebook weighs, and where it is kept. */
export function StoragePanel({ topContentInset, visit, onOpenConversation }: StoragePanelProps) {
  // The temporary files are a slice of the usage too.
  const [clears, setClears] = useState(0);
  // Created here and handed to both folder cards, so they act on the same state; its save time
  // also feeds the key below.
  const controller = useStorageController(visit);
  // Joined into a string so that equal parts give an equal key: visit 2 and 1 clear with no save
  // time (null or undefined) give "2,1,".
  const refreshKey = [visit, clears, controller.view.lastSavedMs].join();
  return (
    <div
      className={styles.panel}
      style={css({ "--top": `${topContentInset}px` })}
      data-testid="storage-panel"
    >
      <StorageUsageCard refreshKey={refreshKey} />
      <StorageHeaviestCard refreshKey={refreshKey} onOpenConversation={onOpenConversation} />
      <StorageCacheCard refreshKey={refreshKey} onCleared={() => setClears((count) => count + 1)} />
      <FolderCard controller={controller} />
      <RestoreCard controller={controller} visit={visit} />
      <CloudCard />
    </div>
  );
}
