import { useLatestCallback } from "@/lib/useLatestCallback";
import { openKeyboardHold, releaseKeyboardHold } from "@/surfaces/keyboard/keyboardHold";
import { ConversationInfoPager } from "../../panels/info/ConversationInfoPager";
import type { ScreenProps } from "../useConversationScreen";

/** The info pages as the conversation screen fills them. What acts on the conversation waits for the closing. */
export function ScreenInfoPager({
  screen,
  onHeightChange,
}: ScreenProps & { onHeightChange(height: number): void }) {
  const { info, marks, backdrop, hold } = screen;
  const holdKeyboard = useLatestCallback((renaming: boolean) => {
    if (renaming) openKeyboardHold(hold);
    // Not `closeKeyboardHold`: the title's keyboard is still up, and the screen behind would jump to its height.
    else releaseKeyboardHold(hold);
  });
  const showMessage = useLatestCallback((messageId: string) => screen.targets.navigateTo(messageId));
  return (
    <ConversationInfoPager
      conversationId={screen.conversationId}
      presented={info.presented}
      marks={marks}
      onToggleMark={marks.toggle}
      onHeightChange={onHeightChange}
      onOpenMessage={(messageId) => info.closeThen(() => showMessage(messageId))}
      showGallery={info.galleryRequest}
      onRenamingChange={holdKeyboard}
      avatar={{ value: backdrop.avatar, onCustomize: () => info.closeThen(() => screen.setRenaming(true)) }}
      background={{
        active: backdrop.backgroundUri !== null,
        uri: backdrop.backgroundUri,
        veil: backdrop.backgroundVeil,
        onChoosePhoto: () => info.closeThen(backdrop.chooseBackgroundPhoto),
        onRemove: backdrop.removeBackground,
      }}
    />
  );
}
