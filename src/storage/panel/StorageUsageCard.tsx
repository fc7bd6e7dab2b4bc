/*
 * Breaks the app's storage down by slice, as a proportional bar, a total and a list that opens on
 * demand. A single measurement supplies all three, so their figures agree with each other. The
 * slices are filtered once for the list and once more for the bar, and LOOKS gives both the same
 * colour for a slice. Until there is a value, a skeleton card takes the place of everything.
 */
import { useState } from "react";
import { Skeleton } from "@/design/controls/Skeleton";
import { Text } from "@/design/Text";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { storageUsageTexts } from "@/strings/web/storageUsage";
import { CardHeader, CardToggle, LoadingCard, StorageCard } from "./cardParts";
import styles from "./cards.module.css";
import { formatBytes } from "./formatBytes";
import { SLICES, type Slice, type StorageUsage, storageUsageData } from "./storageUsage";
import { useMeasurement } from "./useMeasurement";

/**
 * Looked up by slice without a fallback, so each name in SLICES needs an entry. The `as const`
 * keeps the labels as literal keys, which lets the compiler check them against the string table.
 */
const LOOKS = {
  database: { label: "storageSliceDatabase", color: "var(--color-tintInfo)" },
  photos: { label: "storageSlicePhotos", color: "var(--color-tintMedia)" },
  videos: { label: "storageSliceVideos", color: "var(--color-tintAction)" },
  files: { label: "storageSliceFiles", color: "var(--color-tintPin)" },
  temporary: { label: "storageSliceTemporary", color: "var(--color-textSecondary)" },
} as const;

/**
 * The whole row is read out as one label, such as name, count and size; the dot's colour carries
 * nothing that the label lacks.
 */
function SliceRow({ slice, usage }: { slice: Slice; usage: StorageUsage }) {
  const { strings, tag } = useAppLanguage();
  const label = strings[LOOKS[slice].label];
  // The database and temporary files have no entry in usage.counts. The 0 stands for "no count":
  // it hides the number in the row, and filter(Boolean) drops it from the spoken label.
  const count = slice === "database" || slice === "temporary" ? 0 : usage.counts[slice];
  const size = formatBytes(usage.app[slice], tag);
  return (
    <li
      className={styles.row}
      aria-label={[label, count, size].filter(Boolean).join(", ")}
      data-testid={`storage-usage-${slice}`}
    >
      <span className={styles.dot} style={{ backgroundColor: LOOKS[slice].color }} />
      <Text variant="footnote" cap={1.6} lines={1} className={styles.grows}>
        <span>{label}</span>
        {count > 0 && <Text variant="footnote" color="textSecondary">{`\u00A0\u00A0${count}`}</Text>}
      </Text>
      <Text variant="footnote" color="textSecondary" cap={1.6} className={styles.size}>
        {size}
      </Text>
    </li>
  );
}

/** What the notebook takes on the device, and of what that consists. */
export function StorageUsageCard({ refreshKey }: { refreshKey: string }) {
  const { strings, tag } = useAppLanguage();
  const texts = useWebTexts(storageUsageTexts);
  // Holds the last known value while a new one loads, so the skeleton appears only when nothing
  // has been measured yet.
  const usage = useMeasurement(storageUsageData, refreshKey);
  const [detailsOpen, setDetailsOpen] = useState(false);

  // Must stay below the hooks, which React needs to run in the same order on every render.
  if (!usage) {
    return (
      <LoadingCard title={texts.title} minHeight={134} testID="storage-usage-loading">
        <Skeleton height={12} />
        <Skeleton height={18} width="70%" />
        <Skeleton height={20} width="55%" style={{ marginTop: 4 }} />
      </LoadingCard>
    );
  }
  // The database row stays even at 0, which is also what a failed reading gives. Other empty
  // slices go. With database 0, photos 20 and the rest 0, the list has two rows but the bar one
  // segment, as the bar filters zeros again. Each segment's flexGrow is its raw byte count, so no
  // percentages are needed.
  const slices = SLICES.filter((slice) => slice === "database" || usage.app[slice] > 0);
  return (
    <StorageCard testID="storage-usage">
      <CardHeader title={texts.title} note={texts.note} baseId="storage-usage" />
      <div aria-hidden className={styles.track} data-testid="storage-usage-app-bar">
        {slices
          .filter((slice) => usage.app[slice] > 0)
          .map((slice) => (
            <span
              key={slice}
              className={styles.segment}
              style={{ flexGrow: usage.app[slice], backgroundColor: LOOKS[slice].color }}
            />
          ))}
      </div>
      <Text variant="footnote" color="textSecondary">
        {`${strings.storageUsageOrvelline}: ${formatBytes(usage.appTotal, tag)}`}
      </Text>
      <CardToggle
        text={strings.storageUsageDetails}
        open={detailsOpen}
        onChange={setDetailsOpen}
        testID="storage-usage-more"
      />
      {detailsOpen && (
        <ul data-testid="storage-usage-details">
          {slices.map((slice) => (
            <SliceRow key={slice} slice={slice} usage={usage} />
          ))}
        </ul>
      )}
    </StorageCard>
  );
}
