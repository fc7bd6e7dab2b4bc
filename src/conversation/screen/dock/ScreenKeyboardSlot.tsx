import { useEffect } from "react";
import { KeyboardSlot } from "@/composer/textTools/KeyboardSlot";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import type { ScreenProps } from "../useConversationScreen";

/** The room of the keyboard, or of the panel in its place. A docked composer's bottom inset sinks behind it. */
export function ScreenKeyboardSlot({ screen }: ScreenProps) {
  const { textTools, hold, canModify, editBubble, composerConcealed, info } = screen;
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  const tuck = canModify && !editBubble ? Math.max(0, bottomInset - spacing.sm) : 0;
  const canWrite = canModify && !composerConcealed && !info.presented;
  // The panel would act on a text that nobody sees.
  useEffect(() => {
    if (!canWrite) textTools.closePanel();
  }, [canWrite, textTools]);
  return <KeyboardSlot store={textTools} hold={hold} tuck={tuck} smooth={false} />;
}
