import { useLatestCallback } from "@/lib/useLatestCallback";
import { MediaStage } from "@/media/editing/stage/MediaStage";
import { type AttachmentTrayItem, attachmentTray } from "@/media/tray/attachmentTray";
import type { ComposerProps } from "./composerProps";

interface ComposerStageProps {
  host: ComposerProps;
  requested: AttachmentTrayItem;
  onEditAttachment: NonNullable<ComposerProps["onEditAttachment"]>;
  onClose: () => void;
  /** Asks for a send once the composer has been drawn with the new attachments. */
  onSend: () => void;
}

/** The stage over the tray's photos and videos, or over the one photo of a sent message. */
export function ComposerStage({ host, requested, onEditAttachment, onClose, onSend }: ComposerStageProps) {
  const { conversationId, attachments = [] } = host;
  const sent = requested.messageId !== undefined;
  const media = sent ? [] : attachments.filter(({ kind }) => kind !== "file");
  const [first = requested, ...others] = media;
  const finish = useLatestCallback((kind: "send" | "done") => {
    onClose();
    if (kind === "send") onSend();
  });
  return (
    <MediaStage
      assets={[first, ...others]}
      initialIndex={media.findIndex(({ id }) => id === requested.id)}
      mode={sent ? "edit" : "compose"}
      onCaptionChange={(assetId, text) => attachmentTray.setCaption(conversationId, assetId, text)}
      onCancel={onClose}
      onEditAsset={onEditAttachment}
      onTrimAsset={host.onTrimAttachment}
      onFinish={finish}
    />
  );
}
