/*
 * Connects the shared Composer to one conversation: its draft session, its persisted attachment
 * tray, the database and the screen's commands. A send passes through sendNoted, which notes the
 * attachments in the tray before the database gets the message; onAttachmentsSent later clears
 * them from the tray. The screen's geometry is told that the composer is filled once both the
 * draft and the tray have been read.
 */
import { useLayoutEffect } from "react";
import { Composer } from "@/composer/Composer";
import { takePasted } from "@/composer/tools/intake/trayIntake";
import { floatingBottom } from "@/design/floatingBottom";
import { useStore } from "@/lib/useStore";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { usePersistedAttachmentTray } from "@/media/tray/persistedTray";
import { showAlert } from "@/platform/alert";
import { copyStorageNow } from "@/platform/storage/keyValue";
import { safeAreaInsets } from "@/platform/window";
import type { SendMessageInput } from "@/repositories/client";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { currentAppLanguage } from "@/strings/language";
import { plainTitle } from "../../shared/titleContent";
import { ScreenToolsTrigger } from "../tools/ScreenToolsTrigger";
import type { ScreenProps } from "../useConversationScreen";

/** The composer with the conversation's commands and its tray of attachments. */
export function ScreenComposer({ screen }: ScreenProps) {
  const { conversationId, expanded, commands } = screen;
  const db = useDatabase();
  const drafts = useComposerDraftStore();
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  const tray = usePersistedAttachmentTray(conversationId, db);
  // Every state but "pending" counts as read, so the filled signal doesn't depend on how the
  // reading ended.
  const draftIsRead = useStore(drafts.session(conversationId), ({ hydration }) => hydration !== "pending");
  const isFilled = draftIsRead && tray.settled;
  const { onComposerFilled } = screen.geometry;
  // A layout effect runs before the browser paints, so the geometry hears of the filled composer
  // ahead of that frame. It reports again if the callback changes its identity while the composer
  // is filled.
  useLayoutEffect(() => {
    if (isFilled) onComposerFilled();
  }, [isFilled, onComposerFilled]);

  function sendNoted(input: SendMessageInput) {
    // The note ties assets to a message, so it needs both. An input without asset ids goes
    // straight to the database, while an empty list, being truthy, is still noted.
    if (input.id && input.assetIds) {
      // Keep this order: the note comes first, then the copy of the storage, and only then does
      // the message go to the database.
      attachmentTray.noteSend(conversationId, input.assetIds, input.id);
      copyStorageNow();
    }
    return db.sendMessage(input);
  }

  /** In the place where the person is by now. Whoever has deleted the conversation let go of the message too. */
  async function tellUnsent() {
    // A lookup that fails counts as a missing conversation, so it ends without an alert, too.
    const conversation = await db.conversations.getConversation(conversationId).catch(() => null);
    // Read after the wait and not through the hook, so the alert uses the language that is current
    // when it appears.
    const { strings } = currentAppLanguage();
    // A title of spaces trims to an empty string, which || turns into the untitled text, just as
    // it does for null.
    if (conversation)
      showAlert(strings.sendError, plainTitle(conversation.title?.trim() || strings.untitled));
  }

  return (
    <Composer
      conversationId={conversationId}
      active={screen.active}
      drafts={drafts}
      events={db.events}
      sendMessage={sendNoted}
      editMessage={db.editMessage}
      loadMessage={db.messages.getMessage}
      expanded={expanded}
      onExpandedChange={commands.setExpanded}
      editBubble={screen.editBubble}
      contextual={screen.focusLayer.visible && !expanded}
      focusRequest={screen.focusRequest}
      textTools={screen.textTools}
      onMessageSent={screen.onMessageSent}
      onSentInVain={tellUnsent}
      bottomInset={floatingBottom(bottomInset, 0)}
      editContextInFocus
      attachments={tray.items}
      onRemoveAttachment={tray.remove}
      onAttachmentsSent={(assetIds) => attachmentTray.clearSent(conversationId, assetIds)}
      onPasteImages={(pictures) => void takePasted({ assets: db.assets, conversationId }, pictures)}
      onEditAttachment={screen.edits.takeImage}
      onTrimAttachment={screen.edits.takeVideo}
      onBackground={screen.backdrop.setBackgroundPick}
      toolsTrigger={<ScreenToolsTrigger screen={screen} />}
    />
  );
}
