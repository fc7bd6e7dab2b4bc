import { useEffectEvent, useLayoutEffect, useState } from "react";
import type { MessageActionId } from "@/message/actions";
import type { Asset } from "@/repositories/client";
import { saveAsset, shareAsset } from "./assetHandOver";
import type { ViewerToolbarProps } from "./bars/ViewerToolbar";
import { captionTask, ownCaption } from "./captionTask";
import { inPlaceOf, type LoadViewerMessage, type MediaViewerHost } from "./host";
import type { MessageTask } from "./overlays/MessageTaskView";
import { type CloseViewer, HOST_DELAY_MS } from "./useClosing";
import { useViewerActions, useViewerMessage } from "./useViewerMessage";
import {
  canBeBackground,
  fileMenu,
  offers,
  photoEditable,
  type ViewerMenuId,
  viewerMenu,
} from "./viewerMenu";

interface ViewerInputs {
  asset: Asset;
  host: MediaViewerHost | null;
  /** Its field is open from the start. */
  typedCaption: string | undefined;
  loadMessage: LoadViewerMessage;
  /** Given while the page on screen has a text to export. */
  exportText: (() => void) | null;
  close: CloseViewer;
  onDeleted: (messageId: string) => void;
}

/** What the bars offer for the asset on screen, and what each of their controls does. */
export function useViewerCommands(inputs: ViewerInputs) {
  const { asset, host, typedCaption, exportText, close } = inputs;
  const { messageId } = asset;
  const message = useViewerMessage(messageId, inputs.loadMessage);
  /** As its message has it now. */
  const attachment = inPlaceOf(asset, message?.assets);
  const actions = useViewerActions(host, messageId);
  /** A field or card keeps the message that it was opened for, whatever the pages do meanwhile. */
  const [task, setTask] = useState<MessageTask | null>(null);
  const resumeCaption = useEffectEvent(() => {
    if (messageId === undefined || typedCaption === undefined) return;
    setTask(captionTask(inputs, messageId, ownCaption(asset), typedCaption));
  });
  // Not before the viewer has the focus, or the field couldn't give it back.
  useLayoutEffect(() => resumeCaption(), []);

  function runStaying(action: MessageActionId): void {
    if (messageId) host?.runAction?.(messageId, action);
  }

  function runAfterClosing(action: MessageActionId): void {
    if (messageId) close(() => host?.runAction?.(messageId, action), HOST_DELAY_MS);
  }

  function editCaption(): void {
    if (!message || !attachment) return;
    // Among several photos, the first words about one are its own.
    const own = attachment.caption !== undefined || (message.text === "" && message.assets.length > 1);
    const words = own ? ownCaption(attachment) : { text: message.text, marks: message.marks };
    // Words typed about a photo alone wait as its caption, and are the message's first.
    const mayWait = own || message.text === "";
    const typedBefore = mayWait ? host?.takeTypedCaption?.(attachment) : undefined;
    setTask(captionTask(inputs, message.id, words, typedBefore));
  }

  function reply() {
    const sendReply = host?.sendReply;
    if (!messageId || !sendReply) return runAfterClosing("reply");
    setTask({
      kind: "reply",
      asset,
      text: message?.text ?? "",
      save: ({ text }) => sendReply(messageId, text),
      keep: (typed) => host.keepTyped?.(messageId, "reply", typed),
    });
  }

  function deleteNow() {
    if (!messageId || !host?.deleteMessage) return runAfterClosing("delete");
    host.deleteMessage(messageId).then(
      () => inputs.onDeleted(messageId),
      // The host has said so, and nothing has changed.
      () => {},
    );
  }

  const choices: Record<ViewerMenuId, () => void> = {
    viewerCaption: editCaption,
    pin: () => runStaying("pin"),
    unpin: () => runStaying("unpin"),
    move: () => runAfterClosing("move"),
    setBackground: () => close(() => host?.setBackground?.(asset), HOST_DELAY_MS),
    goToMessage: () => close(() => messageId && host?.openMessage(messageId)),
    gallery: () => close(host?.openGallery),
    exportText: () => exportText?.(),
    fileOpenIn: () => void shareAsset(asset),
    saveToFiles: () => void saveAsset(asset),
  };

  function menu(): ViewerMenuId[] {
    if (asset.kind === "file") return fileMenu(exportText !== null);
    if (!messageId || !host?.runAction) return [];
    return viewerMenu(actions.pending ? [] : actions.items, {
      caption: attachment !== undefined && host.saveCaption !== undefined,
      background: host.setBackground !== undefined && canBeBackground(asset),
      gallery: host.openGallery !== undefined,
    });
  }

  const has = (action: MessageActionId) => messageId !== undefined && offers(actions.items, action);
  const favorited = has("unfavorite");
  const canFavorite = host?.runAction !== undefined && (favorited || has("favorite"));
  const toolbar: ViewerToolbarProps = {
    pending: actions.pending,
    favorited,
    onShare: choices.fileOpenIn,
    onReply: has("reply") ? reply : undefined,
    onFavorite: canFavorite ? () => runStaying(favorited ? "unfavorite" : "favorite") : undefined,
    onDelete: has("delete") ? () => setTask({ kind: "delete", message, confirm: deleteNow }) : undefined,
  };

  const editsPhoto = photoEditable(asset, host?.editImage !== undefined);
  const editor = asset.kind === "video" ? host?.editVideo : editsPhoto ? host?.editImage : undefined;
  // It stands there from the first frame, and goes only where the message can't be changed.
  const mayEdit = actions.pending || has("edit");

  return {
    message,
    caption: attachment?.caption,
    menu: menu(),
    choose: (id: string) => choices[id as ViewerMenuId](),
    edit: editor && mayEdit ? () => close(() => editor(asset), HOST_DELAY_MS) : undefined,
    toolbar,
    task,
    endTask: () => setTask(null),
  };
}
