import { Composer } from "@/composer/Composer";
import type { ComposerProps } from "@/composer/composerProps";
import { ComposerToolsTriggerStandIn } from "@/composer/tools/ComposerToolsTriggerStandIn";
import { floatingBottom } from "@/design/floatingBottom";
import { useStore } from "@/lib/useStore";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { usePersistedAttachmentTray } from "@/media/tray/persistedTray";
import { safeAreaInsets } from "@/platform/window";
import type { ConversationScreenProps } from "../screenProps";

type FormProps = "expanded" | "editBubble" | "contextual" | "focusRequest" | "textTools" | "onMessageSent";

interface ScreenComposerProps extends Pick<ComposerProps, FormProps> {
  screen: ConversationScreenProps;
  onExpandedChange(expanded: boolean): void;
}

/** The composer with the conversation's commands and its tray of attachments. */
export function ScreenComposer({ screen, ...form }: ScreenComposerProps) {
  const { conversationId } = screen;
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  const tray = usePersistedAttachmentTray(conversationId);
  return (
    <Composer
      {...form}
      conversationId={conversationId}
      active={screen.active}
      drafts={screen.composerDrafts}
      events={screen.events}
      sendMessage={screen.sendMessage}
      editMessage={screen.editMessage}
      loadMessage={screen.messageRepository.getMessage}
      bottomInset={floatingBottom(bottomInset, 0)}
      editContextInFocus
      attachments={tray.items}
      onRemoveAttachment={tray.remove}
      onAttachmentsSent={(assetIds) => attachmentTray.clearSent(conversationId, assetIds)}
      toolsTrigger={<ComposerToolsTriggerStandIn onExpand={() => form.onExpandedChange(true)} />}
    />
  );
}
