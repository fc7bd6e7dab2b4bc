import { lazyComponent } from "@/design/LazyView";
import { createStore } from "@/lib/store";
import type { EditedImageFile } from "@/media/editing/renderImage";
import { type AttachmentTrayItem, attachmentTray } from "@/media/tray/attachmentTray";
import { whenLoaded } from "@/platform/lazyCode";
import type { VideoEditResult } from "@/platform/video/protocol";
import type { Asset, AssetRepository } from "@/repositories/client";

/** An edited copy of a sent attachment. The person has yet to choose: replace the original, or send the copy anew. */
export interface EditChoice {
  messageId: string;
  original: Pick<Asset, "id" | "position">;
  edited: AttachmentTrayItem;
  /** It was made, and the question slides away. */
  done: boolean;
}

export const choiceSheet = lazyComponent(() =>
  import("./EditChoiceSheet").then((code) => code.EditChoiceSheet),
);

/** The editor stays open until then, or Back would leave the screen before the question shows, and lose the copy. */
const questionLoaded = () => choiceSheet.load().catch(() => {});

const loadImports = () => whenLoaded(import("@/media/editing/importEdits"));

/** Imports what the editors have made, and decides where it goes. A failure rejects and has changed nothing. */
export function createAttachmentEdits(assets: AssetRepository, conversationId: string) {
  const choice = createStore<EditChoice | null>(null);
  const trim = createStore<Asset | null>(null);
  const inTray = (assetId: string) => attachmentTray.get(conversationId).find(({ id }) => id === assetId);

  function place(original: AttachmentTrayItem, copy: AttachmentTrayItem): void {
    const { messageId } = original;
    // What was written about the original is about its copy too.
    const edited = { ...copy, caption: original.caption };
    if (messageId) choice.set({ messageId, original, edited, done: false });
    else if (inTray(original.id)) attachmentTray.replace(conversationId, original.id, edited);
    else attachmentTray.add(conversationId, [edited]);
  }

  return {
    choice,
    /** The video in the trim sheet. */
    trim,

    /** Where the question can't be asked, the edited copy waits in the tray, and the original stays as it is. */
    keepEdited(): void {
      const asked = choice.getSnapshot();
      if (!asked || !attachmentTray.hasRoomFor(conversationId, [asked.edited])) return;
      attachmentTray.add(conversationId, [asked.edited]);
      choice.set(null);
    },

    /** Without a file, only the caption has changed. */
    async takeImage(original: AttachmentTrayItem, file: EditedImageFile | null): Promise<void> {
      const copy = file ? await (await loadImports()).registerEditedImage(assets, file) : original;
      if (original.messageId) await questionLoaded();
      place((!original.messageId && inTray(original.id)) || original, copy);
    },

    async takeVideo(original: AttachmentTrayItem, result: VideoEditResult): Promise<void> {
      const copy = await (await loadImports()).registerEditedVideo(assets, result, original);
      if (original.messageId) await questionLoaded();
      trim.set(null);
      place(original, copy);
    },
  };
}

export type AttachmentEdits = ReturnType<typeof createAttachmentEdits>;
