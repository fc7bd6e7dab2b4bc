import { useEffect } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { attachmentTray, usePendingEdit } from "@/media/tray/attachmentTray";
import type { ComposerProps } from "./composerProps";

const mediaEditor = lazyComponent(() =>
  import("@/media/editing/picture/MediaEditor").then((code) => code.MediaEditor),
);

/** The editor of the picture that the tray or the viewer has asked to edit. */
export function AttachmentEditor({ host }: { host: ComposerProps }) {
  const { conversationId, attachments, onEditAttachment } = host;
  const requested = usePendingEdit(conversationId);
  // A request must not wait for the next visit to the conversation.
  useEffect(() => () => attachmentTray.clearEdit(conversationId), [conversationId]);
  if (!requested || !onEditAttachment) return null;

  const asset = attachments?.find(({ id }) => id === requested.id) ?? requested;
  const close = () => attachmentTray.clearEdit(conversationId);
  return (
    <LazyView
      key={asset.id}
      of={mediaEditor}
      asset={asset}
      onCaptionChange={(text) => attachmentTray.setCaption(conversationId, asset.id, text)}
      onCancel={close}
      onDone={(file) => onEditAttachment(asset, file).then(close)}
    />
  );
}
