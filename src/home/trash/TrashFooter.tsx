/*
 * Shows two actions at the foot of the Recycle Bin, chosen by what the sheet is doing. With
 * neither a reader nor a selection open they are selecting and emptying; otherwise they restore or
 * erase the conversation being read or those selected. actionsOf derives them from the bin's state
 * on each render, so the footer holds no state of its own, and presses go straight to the bin.
 */
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { classes } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import type { StringKey } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { RecycleBin, RecycleBinState } from "./recycleBin";
import styles from "./TrashSheet.module.css";

interface FooterAction {
  icon: "restore" | "select" | "delete";
  label: StringKey;
  testID: string;
  disabled: boolean;
  onPress: () => void;
}

function actionsOf(
  bin: RecycleBin,
  { reading, selected, list, busy }: RecycleBinState,
): [FooterAction, FooterAction] {
  if (!reading && !selected) {
    // True for an empty list and also for null, before a listing has arrived.
    const none = !list?.length;
    return [
      {
        icon: "select",
        label: "trashSelect",
        testID: "trash-select",
        disabled: none,
        onPress: bin.startSelecting,
      },
      {
        icon: "delete",
        label: "trashEmptyAction",
        testID: "trash-empty",
        disabled: none || busy,
        onPress: bin.eraseAll,
      },
    ];
  }
  // The reader comes before a selection, so its actions touch just the conversation on screen.
  const ids = reading ? [reading.id] : [...(selected ?? [])];
  const mode = reading ? "trash-read" : "trash-select";
  // Selection mode can begin with nothing chosen: an empty set gives no ids, and both buttons stay
  // disabled.
  const disabled = busy || ids.length === 0;
  return [
    {
      icon: "restore",
      label: "trashRestore",
      testID: `${mode}-restore`,
      disabled,
      onPress: () => void bin.restore(ids),
    },
    {
      icon: "delete",
      label: "trashDeleteNow",
      testID: `${mode}-erase`,
      disabled,
      onPress: () => bin.erase(ids),
    },
  ];
}

/**
 * The rest of the action, testID, disabled and onPress, is passed on to Pressable as it is.
 */
function FooterButton({ icon, label, ...button }: FooterAction) {
  const { strings } = useAppLanguage();
  return (
    <Pressable
      className={classes(styles.action, icon === "delete" && styles.danger)}
      label={strings[label]}
      {...button}
    >
      <NativeControlIcon name={icon} size={18} />
      <Text variant="caption" lines={1} cap={2}>
        {strings[label]}
      </Text>
    </Pressable>
  );
}

/**
 * The margin is whatever the bottom inset lacks of spacing.md; an inset as large or larger gives
 * 0, not a negative margin.
 */
export function TrashFooter({ bin, state }: { bin: RecycleBin; state: RecycleBinState }) {
  // The sheet keeps the inset free by itself.
  const marginBottom = useStore(safeAreaInsets, (insets) => Math.max(0, spacing.md - insets.bottom));
  const [first, second] = actionsOf(bin, state);
  return (
    <MorphGlassPill className={styles.footer} style={{ marginBottom }} testID="trash-footer">
      <FooterButton {...first} />
      <FooterButton {...second} />
    </MorphGlassPill>
  );
}
