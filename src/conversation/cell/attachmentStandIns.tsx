import type { Asset } from "@/repositories/client";

interface AttachmentGridProps {
  assets: readonly Asset[];
  messageId?: string;
  pauseGif?: boolean;
}

/** Attachments aren't drawn yet. */
export function AttachmentGridStandIn(_props: AttachmentGridProps) {
  return null;
}

/** No preview is fetched yet, and a card without one shows nothing. */
export function LinkPreviewCardStandIn(_props: { url: string; own: boolean }) {
  return null;
}
