import { useRef } from "react";
import { adjustMarksForEdit } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { Asset } from "@/repositories/client";
import type { EditedImageFile } from "../../editing/renderImage";
import { MediaStage } from "../../editing/stage/MediaStage";
import type { MediaViewerHost, ViewerMessage } from "../host";
import { type CloseViewer, HOST_DELAY_MS } from "../useClosing";

interface SentPhotoStageProps {
  asset: Asset;
  message: ViewerMessage | null;
  host: MediaViewerHost;
  /** What was typed as the message's text; it outlives the stage. */
  typed: string | undefined;
  onType: (text: string) => void;
  onEnd: () => void;
  closeViewer: CloseViewer;
}

/** The stage over the viewer. The message's text is saved first; the edited photo goes to the host afterwards. */
export function SentPhotoStage({ asset, message, host, typed, closeViewer, ...on }: SentPhotoStageProps) {
  const edited = useRef<EditedImageFile | null>(null);
  const finish = useLatestCallback(async () => {
    on.onEnd();
    if (message && typed !== undefined && typed.trim() !== message.text.trim()) {
      const marks = adjustMarksForEdit(message.marks, message.text, typed);
      // A failure has been shown, and the photo is worth saving all the same.
      await host.saveCaption?.(message.id, { text: typed, marks }).catch(() => {});
    }
    const file = edited.current;
    if (file) closeViewer(() => host.saveEditedImage?.(asset, file), HOST_DELAY_MS);
  });
  return (
    <MediaStage
      assets={[{ ...asset, caption: typed ?? message?.text }]}
      mode="edit"
      onCaptionChange={(_assetId, text) => on.onType(text)}
      onCancel={on.onEnd}
      onEditAsset={async (_asset, file) => {
        edited.current = file;
      }}
      onFinish={finish}
    />
  );
}
