/*
 * Draws a modal sheet with one row for each action that the message offers in its current mark
 * state, and a cancel row last. A chosen row only reports its action through `onChoose`; closing
 * is left to the owner, which unmounts the sheet. The back action, the scrim and the cancel row
 * all end in `onClose`. The panel's place and height follow the soft keyboard and the safe area.
 */
import { useRef } from "react";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { moveBetweenRows } from "@/design/menus/menuKeys";
import { Pressable } from "@/design/Pressable";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { Text } from "@/design/Text";
import type { ColorRole } from "@/design/theme/colorRoles";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import type { MessageActionId } from "@/message/actions";
import type { MessageViewModel } from "@/message/messageViewModel";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useMessageMarkState } from "../cell/contexts";
import { useMessageActions } from "../cell/useMessageActions";
import styles from "./MessageActionSheet.module.css";

interface MessageActionSheetProps {
  message: MessageViewModel;
  /**
   * The sheet doesn't call `onClose` after this, so the handler has to take it away itself.
   */
  onChoose: (action: MessageActionId) => void;
  onClose: () => void;
}

function Row({ label, color, onPress }: { label: string; color: ColorRole; onPress: () => void }) {
  return (
    <Pressable className={styles.row} feedback="fill" label={label} onPress={onPress}>
      <Text color={color}>{label}</Text>
    </Pressable>
  );
}

/** One message's actions, docked at the bottom or on the soft keyboard, which stays up. */
export function MessageActionSheet({ message, onChoose, onClose }: MessageActionSheetProps) {
  const { strings } = useAppLanguage();
  // The marks have to be read first, for the list of actions depends on them.
  const marks = useMessageMarkState(message.id);
  const actions = useMessageActions(message, marks);

  // Marks out the rows among which the keys move the focus; null until the panel is mounted, which
  // the key handler checks for.
  const panel = useRef<HTMLDivElement>(null);
  const insets = useStore(safeAreaInsets);
  // With a keyboard of 300, a bottom inset of 34 and a `spacing.sm` of 8, the panel is raised by
  // 300 - (34 - 8) = 274. Without a keyboard the difference is negative and the outer maximum
  // keeps the panel at 0.
  const keyboardHeight = useSheetKeyboardHeight();
  // The keyboard covers the bottom inset itself, so the panel's own share of it may sink behind the keys.
  const bottom = Math.max(0, keyboardHeight - Math.max(0, insets.bottom - spacing.sm));
  return (
    <Layer
      aria-label={strings.messageActions}
      testID="message-action-sheet"
      onBack={onClose}
      onKey={(event) => panel.current && moveBetweenRows(panel.current, event)}
    >
      <Scrim dims label={strings.closeMessageActions} onPress={onClose} />
      <div
        ref={panel}
        className={styles.panel}
        style={{
          bottom,
          maxHeight: `calc(100% - ${bottom + insets.top + spacing.xl}px)`,
          paddingBottom: Math.max(insets.bottom, spacing.sm),
        }}
      >
        {actions.map(({ action, destructive }) => (
          <Row
            key={action}
            label={strings[action]}
            color={destructive ? "danger" : "textPrimary"}
            onPress={() => onChoose(action)}
          />
        ))}
        <Row label={strings.cancel} color="accent" onPress={onClose} />
      </div>
    </Layer>
  );
}
