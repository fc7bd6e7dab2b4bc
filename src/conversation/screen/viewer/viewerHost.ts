import type { Content } from "@/drafts/content";
import { typedCaption } from "@/drafts/sideText";
import type { ComposerSession, SideText } from "@/drafts/types";
import { videoTrimAvailable } from "@/media/editing/video/videoEdit";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { inPlaceOf, type MediaViewerHost, type ViewerMessage } from "@/media/viewer/host";
import { showFailure } from "@/media/viewer/showFailure";
import { getUserMessageActions, type MessageAbilities, type MessageActionId } from "@/message/actions";
import { toMessageViewModel } from "@/message/messageViewModel";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import { canDrawOffscreen } from "@/platform/images";
import { type Asset, type DatabaseClient, type MessageWithRelation, onFullDisk } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import type { MessageActionsHost } from "../../cell/contexts";
import { markStateOf } from "../../marks/useConversationMarks";
import type { AttachmentEdits } from "../edits/attachmentEdits";
import { replaceAttachment } from "../edits/replaceAttachment";
import { messageInSight } from "./messageInSight";

/** These need nothing of the conversation in sight, so the info pages stay open. */
const STAYING_ACTIONS: readonly MessageActionId[] = ["copy", "favorite", "unfavorite", "pin", "unpin"];

const NO_ABILITIES: MessageAbilities = { canModify: false, canMove: false, canMerge: false };

/** The screen as it is when an operation runs, which may be long after the viewer has opened. */
export interface ViewerScreen {
  actions: Pick<MessageActionsHost, "abilities" | "run">;
  /** No message may be changed from the viewer. */
  isEditing: boolean;
  info: { closeThen(action: () => void): void; openGallery(): void };
  edits: AttachmentEdits;
  openMessage(messageId: string): void;
  pickBackground(asset: Asset): void;
  session: Pick<ComposerSession, "keepSideText" | "ready" | "waitingText">;
}

export async function loadViewerMessage(db: DatabaseClient, id: string): Promise<ViewerMessage | null> {
  const holder = await db.messages.getMessage(id);
  const message = await messageInSight(db, holder);
  if (!message || message.deletedAt !== null) return null;
  return {
    id,
    text: message.text ?? "",
    marks: message.marks ?? [],
    assets: holder?.assets ?? [],
    createdAt: message.createdAt,
    holds: { text: Boolean(holder?.text), isOriginal: message !== holder },
  };
}

/** Shows how a change has ended. A failure rejects too, so that the viewer keeps what was typed. */
async function report(change: Promise<unknown>, failed: StringKey, done?: StringKey): Promise<void> {
  const { strings } = currentAppLanguage();
  await change.catch((error) => {
    showFailure(strings[failed], strings.nothingChanged);
    throw error;
  });
  if (done) announce(strings[done]);
}

/**
 * What the viewer may do with the messages of one conversation. The viewer names the message that holds the
 * attachment: that message is deleted or gets the edited file, and anything else is done to the one in sight.
 */
export function createViewerHost(
  db: DatabaseClient,
  conversationId: string,
  canModify: boolean,
  screen: () => ViewerScreen,
): MediaViewerHost {
  const inSight = async (messageId: string) => messageInSight(db, await db.messages.getMessage(messageId));
  async function loadModel(messageId: string) {
    const message = await inSight(messageId);
    return message?.conversationId === conversationId ? toMessageViewModel(message, db.localUserId) : null;
  }

  async function run(messageId: string, action: MessageActionId): Promise<void> {
    const model = await loadModel(messageId);
    if (!model) return;
    const perform = () => screen().actions.run(model, action);
    if (STAYING_ACTIONS.includes(action)) perform();
    else screen().info.closeThen(perform);
  }

  const reading: MediaViewerHost = {
    openMessage: (messageId) => screen().openMessage(messageId),
    setBackground: (asset) => screen().info.closeThen(() => screen().pickBackground(asset)),
    openGallery: () => screen().info.openGallery(),
    async actionsFor(messageId) {
      const model = await loadModel(messageId);
      if (!model) return [];
      // Not the screen's copy, which may still lack a mark that was set a moment ago.
      const marks = await db.marks.getConversationMarks(conversationId);
      // Right after the start an edit may still come back beneath the viewer.
      await screen().session.ready();
      const { isEditing, actions } = screen();
      const abilities = isEditing ? NO_ABILITIES : actions.abilities;
      return getUserMessageActions(model, abilities, markStateOf(marks, model.id));
    },
    runAction(messageId, action) {
      const { strings } = currentAppLanguage();
      run(messageId, action).catch(() => showFailure(strings[action], strings.nothingChanged));
    },
    async media() {
      const attached = await db.assets.listConversationAssets(conversationId);
      return attached.map(({ asset }) => asset);
    },
  };
  if (!canModify) return reading;

  /** A page may still have an older caption, or an edit that is undone just now: either would go on from there. */
  function editing(open: (asset: Asset) => void) {
    return (shown: Asset) => {
      const { strings } = currentAppLanguage();
      Promise.resolve(shown.messageId ? db.messages.getMessage(shown.messageId) : null).then(
        (message) => {
          const asset = inPlaceOf(shown, message?.assets) ?? shown;
          // The editors belong to the conversation, which the info pages cover.
          screen().info.closeThen(() => open(asset));
        },
        () => showAlert(strings.viewerEdit, strings.nothingChanged),
      );
    };
  }
  function takeTypedCaption({ id, messageId: holderId, caption }: Asset) {
    const { session } = screen();
    const waiting = session.waitingText(
      "caption",
      ({ messageId, assetId, storedText }) =>
        messageId === holderId && assetId === id && storedText === (caption ?? ""),
    );
    if (waiting) session.keepSideText(waiting);
    return waiting?.text;
  }
  const editImage = editing((asset) => {
    attachmentTray.requestEdit(conversationId, asset);
    const typed = takeTypedCaption(asset);
    if (typed) attachmentTray.setCaption(conversationId, asset.id, typed);
  });
  const editVideo = editing((asset) => screen().edits.trim.set(asset));

  let replyId = crypto.randomUUID();
  let typedFor: { holderId: string; message: ReturnType<typeof inSight> } | null = null;

  function sideText(message: MessageWithRelation, kind: "caption" | "reply", typed: Content): SideText {
    const { id: messageId, text } = message;
    return kind === "reply"
      ? { kind, messageId, sentId: replyId, ...typed }
      : { kind: "edit", messageId, storedText: text ?? "", ...typed };
  }

  const idInSight = async (messageId: string) => (await inSight(messageId))?.id ?? messageId;

  return {
    ...reading,
    editImage: canDrawOffscreen() ? editImage : undefined,
    editVideo: videoTrimAvailable() ? editVideo : undefined,
    saveEditedImage(asset, file) {
      const { strings } = currentAppLanguage();
      screen()
        .edits.takeImage(asset, file)
        .catch(() => showAlert(strings.editResultFailed, strings.nothingChanged));
    },
    saveCaption: (holderId, typed, asset) =>
      asset
        ? report(replaceAttachment(db, holderId, asset, { ...asset, caption: typed.text }), "viewerCaption")
        : report(
            idInSight(holderId).then((messageId) => db.editMessage({ messageId, ...typed })),
            "viewerCaption",
            "edited",
          ),
    sendReply: (holderId, text) =>
      report(
        idInSight(holderId)
          .then((replyToMessageId) =>
            db.sendMessage({ id: replyId, conversationId, text, replyToMessageId, draft: { kind: "none" } }),
          )
          .finally(() => {
            replyId = crypto.randomUUID();
          }),
        "reply",
      ),
    keepTyped(holderId, kind, typed, asset) {
      if (asset) return screen().session.keepSideText(typedCaption(holderId, asset, typed?.text ?? ""));
      // Looked up once, so that the changes arrive in their order.
      if (typedFor?.holderId !== holderId) typedFor = { holderId, message: inSight(holderId) };
      typedFor.message.then(
        (message) => screen().session.keepSideText(message && typed ? sideText(message, kind, typed) : null),
        () => {
          // Without its message the text has no place. It is still in its field.
        },
      );
      if (!typed) typedFor = null;
    },
    takeTypedCaption,
    deleteMessage: (messageId) =>
      report(
        onFullDisk(() => db.deleteMessage({ messageId })),
        "deleteMessageFailed",
        "messageDeleted",
      ),
  };
}
