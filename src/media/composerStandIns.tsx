import type { AttachmentTrayItem } from "./tray/attachmentTray";

/** Nothing imports attachments yet, so there is no tile to draw. */
export function ComposerAttachmentTrayStandIn(_props: {
  assets: readonly AttachmentTrayItem[];
  disabled: boolean;
  onRemove?(assetId: string): void;
}) {
  return null;
}

/** Nothing reads linked pages yet, so no link has a preview. */
export function ComposerLinkPreviewStandIn(_props: { url: string; pending: boolean; onDismiss(): void }) {
  return null;
}
