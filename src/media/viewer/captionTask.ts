import { type Content, joinContent } from "@/drafts/content";
import type { Asset } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { inPlaceOf, type LoadViewerMessage, type MediaViewerHost } from "./host";
import type { MessageTask } from "./overlays/MessageTaskView";
import { showFailure } from "./showFailure";

/** A message's text or, with an attachment, that one's own caption. */
interface Caption extends Content {
  own?: Asset;
}

export const ownCaption = (own: Asset): Caption => ({ own, text: own.caption ?? "", marks: [] });

interface CaptionInputs {
  host: MediaViewerHost | null;
  loadMessage: LoadViewerMessage;
}

/** Changes a caption in a field that begins with `typed`. */
export function captionTask(
  { host, loadMessage }: CaptionInputs,
  messageId: string,
  { own, text, marks }: Caption,
  typed = text,
): MessageTask {
  let seen: Content = { text, marks };

  async function readAgain(): Promise<Content | null> {
    const message = await loadMessage(messageId).catch(() => null);
    if (!own) return message;
    const standing = inPlaceOf(own, message?.assets);
    return standing ? ownCaption(standing) : null;
  }

  return {
    kind: "caption",
    text,
    typed: { text: typed, marks },
    own: own !== undefined,
    keep: (next) => host?.keepTyped?.(messageId, "caption", next, own && { ...own, caption: seen.text }),
    async save(next, change) {
      if (next.text.trim() === seen.text.trim()) return;
      const stored = await readAgain();
      if (stored && stored.text !== seen.text) {
        // An undo that was still on its way when the field opened. What it brought back must be seen first.
        seen = stored;
        change(joinContent(stored, next));
        const { strings } = currentAppLanguage();
        showFailure(strings.viewerCaption, strings.nothingChanged);
        throw new Error("The caption has changed since the field was opened.");
      }
      await host?.saveCaption?.(messageId, next, own);
    },
  };
}
