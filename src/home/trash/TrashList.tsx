/*
 * Turns the bin's state into what the sheet's body shows: a failure with a retry, nothing yet, a
 * notice, or the rows in the chosen order. The rows are virtualised, so hundreds of deleted
 * conversations don't all stand in the DOM. LoadFailed is exported because the reader shows the
 * same notice.
 */
import { Virtualizer } from "virtua";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { recycleBinTexts } from "@/strings/web/recycleBin";
import type { RecycleBin, RecycleBinState } from "./recycleBin";
import { TrashRow } from "./TrashRow";
import styles from "./TrashSheet.module.css";
import { orderTrash, type TrashOrder } from "./trashRules";

interface TrashListProps {
  bin: RecycleBin;
  state: RecycleBinState;
  order: TrashOrder;
  now: number;
}

export function LoadFailed({ onRetry }: { onRetry: () => void }) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.notice} role="alert">
      <Text variant="headline">{strings.loadFailed}</Text>
      <NativeGlassButton title={strings.retry} label={strings.retry} onPress={onRetry} />
    </div>
  );
}

/** The deleted conversations, or why none are shown. */
export function TrashList({ bin, state: { list, failed, busy, selected }, order, now }: TrashListProps) {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(recycleBinTexts);
  // A failure hides nothing that was already listed: with rows at hand they stay on view.
  if (failed && !list?.length) return <LoadFailed onRetry={bin.retry} />;
  // Null means not read yet, which must not look like an empty bin.
  if (!list) return null;

  // The "expiring" order also filters, so there may be no rows though the list has some. That is
  // why the notice below looks at the list's own length to choose its text.
  const rows = orderTrash(list, order, now);
  if (rows.length === 0) {
    return (
      <div className={styles.notice}>
        <Text variant="headline" testID="trash-empty-state">
          {list.length === 0 ? strings.trashEmpty : texts.noneExpiring}
        </Text>
        <Text variant="callout" color="textSecondary">
          {strings.trashNote}
        </Text>
      </div>
    );
  }
  return (
    <div className={styles.list}>
      <Virtualizer data={rows} startMargin={spacing.lg}>
        {(row, index) => (
          <TrashRow
            key={row.id}
            bin={bin}
            conversation={row}
            now={now}
            busy={busy}
            selected={selected?.has(row.id)}
            first={index === 0}
            last={index === rows.length - 1}
          />
        )}
      </Virtualizer>
    </div>
  );
}
