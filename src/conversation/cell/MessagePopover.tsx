import { type ReactNode, type Ref, useContext } from "react";
import type { MenuViewHandle } from "@/design/menus/MenuView";
import type { MessageAction, MessageActionId } from "@/message/actions";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MessageMenuSessionContext } from "./contexts";
import { MessageMenuView } from "./MessageMenuView";
import { menuEntries } from "./menuEntries";

export interface MessagePopoverProps {
  /** When false the children are drawn alone. */
  enabled: boolean;
  /** The id of the message that the menu belongs to. */
  anchorKey: string;
  actions: readonly MessageAction[];
  /** By a long press on a `MessageMenuTrigger` among the children; when false, by a tap on them. */
  openOnLongPress?: boolean;
  /** Called after the menu has closed, still in the task of the press. */
  onSelect: (action: MessageActionId) => void;
  onOpen?: () => void;
  onClose?: () => void;
  /** For the element that the menu puts around the children. */
  className?: string;
  children: ReactNode;
  ref?: Ref<MenuViewHandle>;
}

/** A message's actions as an anchored menu around its bubble. */
export function MessagePopover({
  enabled,
  actions,
  openOnLongPress = true,
  onSelect,
  onOpen,
  onClose,
  ...view
}: MessagePopoverProps) {
  const { strings } = useAppLanguage();
  const session = useContext(MessageMenuSessionContext);
  if (!enabled) return view.children;
  return (
    <MessageMenuView
      {...view}
      actions={menuEntries(actions, strings)}
      shouldOpenOnLongPress={openOnLongPress}
      onOpenMenu={(measureBubble) => {
        onOpen?.();
        session.onMenuOpen(measureBubble);
      }}
      onCloseMenu={() => {
        onClose?.();
        session.onMenuClose();
      }}
      onPressAction={(chosenId) => {
        const chosen = actions.find(({ action }) => action === chosenId);
        if (!chosen) return;
        session.onMenuAction(chosen.action);
        onSelect(chosen.action);
      }}
    />
  );
}
