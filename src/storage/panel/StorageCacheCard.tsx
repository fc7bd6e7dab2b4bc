/*
 * Shows how many bytes the clearable caches take and lets the user drop them after a confirmation.
 * The size comes from measureCaches, keyed by refreshKey. A press on the button runs ask, whose
 * dialog gets clear as its action; clear writes the new measurement back into the query and then
 * tells the parent. The clearing state drives both the button and the result line.
 */
import { useState } from "react";
import { confirm } from "@/design/alerts/confirm";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes } from "@/design/css";
import { Text } from "@/design/Text";
import { useOnChange } from "@/lib/useOnChange";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { clearCaches, measureCaches } from "./caches";
import { CardHeader, StorageCard } from "./cardParts";
import styles from "./cards.module.css";
import { formatBytes } from "./formatBytes";

interface StorageCacheCardProps {
  refreshKey: string;
  onCleared(): void;
}

/** What the app can make again by itself, and the button that drops it. */
export function StorageCacheCard({ refreshKey, onCleared }: StorageCacheCardProps) {
  const { strings, tag } = useAppLanguage();
  const measure = useLiveQuery({ key: refreshKey, keepPrevious: true, read: () => measureCaches() });
  const [clearing, setClearing] = useState<"busy" | "done" | "failed" | null>(null);
  // Undefined until a first measurement is in, which leaves the size line blank. Undefined and 0
  // both disable the button, as there is nothing to clear.
  const total = measure.value?.total;
  const size = formatBytes(total ?? 0, tag);
  const busy = clearing === "busy";
  // The card outlives the visit, and "Cache cleared." is untrue once the cache has grown again.
  useOnChange(total, (before = 0) => !busy && (total ?? 0) > before && setClearing(null));

  // Needs no catch for a source that fails: clearCaches turns that into an id in `failed`, so the
  // busy state still ends.
  async function clear() {
    setClearing("busy");
    const { failed, after } = await clearCaches();
    // The sizes measured after clearing go straight into the query, so the new total needs no
    // further read.
    measure.change(() => after);
    // One failed source is enough for the failure text, even when the others were emptied.
    setClearing(failed.length > 0 ? "failed" : "done");
    onCleared();
  }

  function ask() {
    const message = fillTemplate(strings.cacheConfirmBody, { size });
    confirm(
      { title: strings.cacheConfirmTitle, message, action: strings.cacheClear, destructive: true },
      clear,
    );
  }

  return (
    <StorageCard testID="storage-cache">
      <CardHeader title={strings.cacheTitle} note={strings.cacheNote} baseId="storage-cache" />
      <div className={classes(styles.row, styles.wraps)}>
        <Text variant="footnote" color="textSecondary" testID="storage-cache-size">
          {total === undefined ? " " : fillTemplate(strings.cacheSize, { size })}
        </Text>
        <NativeGlassButton
          compact
          title={strings.cacheClear}
          label={strings.cacheClear}
          busy={busy}
          disabled={busy || !total}
          onPress={ask}
          testID="storage-cache-clear"
        />
      </div>
      <div aria-live="polite" className={styles.result}>
        {clearing && !busy && (
          <Text
            variant="footnote"
            color={clearing === "failed" ? "danger" : "textSecondary"}
            testID="storage-cache-result"
          >
            {clearing === "failed" ? strings.cacheFailed : strings.cacheDone}
          </Text>
        )}
      </div>
    </StorageCard>
  );
}
