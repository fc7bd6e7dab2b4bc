import { useEffect, useState } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { typedCaption } from "@/drafts/sideText";
import { useOnChange } from "@/lib/useOnChange";
import { mediaStageEnabled } from "@/media/editing/stageSwitch";
import { attachmentTray, usePendingEdit } from "@/media/tray/attachmentTray";
import type { ComposerProps } from "./composerProps";

const mediaEditor = lazyComponent(() =>
  import("@/media/editing/picture/MediaEditor").then((code) => code.MediaEditor),
);

const composerStage =
  __DEVELOPMENT_BUILD__ && lazyComponent(() => import("./ComposerStage").then((code) => code.ComposerStage));

/** The editor of the picture that the tray or the viewer has asked to edit. */
export function AttachmentEditor({ host, submit }: { host: ComposerProps; submit: () => void }) {
  const { conversationId, drafts, attachments, onEditAttachment } = host;
  const pending = usePendingEdit(conversationId);
  // A request must not wait for the next visit to the conversation.
  useEffect(() => () => attachmentTray.clearEdit(conversationId), [conversationId]);
  // The send waits for a draw, which brings the composer the edited attachments.
  const [sends, setSends] = useState(0);
  useOnChange(sends, submit);
  if (!pending || !onEditAttachment) return null;

  // The photo of a sent message may wait in the tray too, and isn't the one that is edited.
  const { item: requested, firstCaption } = pending;
  const { messageId: owner } = requested;
  const waiting = owner ? undefined : attachments?.find(({ id }) => id === requested.id);
  const asset = waiting ?? requested;
  const close = () => attachmentTray.clearEdit(conversationId);
  function changeCaption(text: string) {
    attachmentTray.setCaption(conversationId, asset.id, text);
    // The tray keeps its own photos' captions.
    if (owner)
      drafts
        .session(conversationId)
        .keepSideText(typedCaption(owner, { ...asset, caption: firstCaption }, text));
  }
  if (composerStage && mediaStageEnabled()) {
    const send = () => setSends(sends + 1);
    return (
      <LazyView of={composerStage} {...{ host, requested, onEditAttachment }} onClose={close} onSend={send} />
    );
  }
  return (
    <LazyView
      key={asset.id}
      of={mediaEditor}
      asset={asset}
      keepsCaption={waiting !== undefined}
      firstCaption={firstCaption}
      onCaptionChange={changeCaption}
      onMissing={close}
      onCancel={close}
      onDone={(file) => onEditAttachment(asset, file).then(close)}
    />
  );
}
