/*
 * Shows the title and the leading button for the state the bin is in, and a sort menu while the
 * plain list is on view. The defaults close the sheet; reading or selecting replaces them, so the
 * same button then steps back by one level instead. The chosen order belongs to the parent, which
 * receives changes through onOrder.
 */
import { use } from "react";
import { NativeGlassButton, type NativeGlassButtonProps } from "@/design/controls/NativeGlassButton";
import { NativeGlassMenu } from "@/design/menus/NativeGlassMenu";
import { Text } from "@/design/Text";
import { countText } from "@/strings/counts";
import type { StringKey } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { SheetTitleIdContext } from "@/surfaces/sheets/SnapSheet";
import type { RecycleBin, RecycleBinState } from "./recycleBin";
import styles from "./TrashSheet.module.css";
import type { TrashOrder } from "./trashRules";

/**
 * The keys double as the menu's action ids, which is why the cast back to TrashOrder in onAction
 * holds. The Record type demands an entry for a newly added order.
 */
const ORDERS: Record<TrashOrder, StringKey> = {
  newest: "trashSortNewest",
  oldest: "trashSortOldest",
  expiring: "trashSortExpiring",
};

interface TrashHeaderProps {
  bin: RecycleBin;
  state: RecycleBinState;
  order: TrashOrder;
  onOrder: (order: TrashOrder) => void;
  onClose: () => void;
}

export function TrashHeader({
  bin,
  state: { reading, selected, list },
  order,
  onOrder,
  onClose,
}: TrashHeaderProps) {
  const { strings } = useAppLanguage();
  const titleId = use(SheetTitleIdContext);

  let title = strings.trashTitle;
  let leave: NativeGlassButtonProps = {
    symbol: "close",
    label: strings.close,
    testID: "trash-close",
    onPress: onClose,
  };
  // Tested before the selection, in the same precedence as the footer's actions.
  if (reading) {
    // A title of blanks alone trims to an empty string and so falls back to the untitled text, as
    // a missing one does.
    title = reading.title?.trim() || strings.untitled;
    leave = { symbol: "back", label: strings.back, testID: "trash-back", onPress: () => bin.read(null) };
  } else if (selected) {
    title = countText(strings, "conversationsSelected", selected.size);
    leave = {
      symbol: "close",
      label: strings.cancel,
      testID: "trash-select-cancel",
      onPress: bin.endSelecting,
    };
  }

  return (
    <div className={styles.header}>
      <NativeGlassButton {...leave} />
      <Text as="h2" id={titleId} variant="headline" align="center" lines={1} cap={2} aria-live="polite">
        {title}
      </Text>
      {!reading && !selected && Boolean(list?.length) && (
        <NativeGlassMenu
          icon="filter"
          label={strings.trashFilter}
          actions={Object.entries(ORDERS).map(([id, key]) => ({
            id,
            title: strings[key],
            state: id === order ? "on" : "off",
          }))}
          onAction={(id) => onOrder(id as TrashOrder)}
        />
      )}
    </div>
  );
}
