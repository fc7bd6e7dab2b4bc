import { KeyboardSlot } from "@/composer/textTools/KeyboardSlot";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import type { ScreenProps } from "../useConversationScreen";

/** The room of the keyboard, or of the panel in its place. A docked composer's bottom inset sinks behind it. */
export function ScreenKeyboardSlot({ screen: { textTools, hold, canModify, editBubble } }: ScreenProps) {
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  const tuck = canModify && !editBubble ? Math.max(0, bottomInset - spacing.sm) : 0;
  return <KeyboardSlot store={textTools} hold={hold} tuck={tuck} smooth={false} />;
}
