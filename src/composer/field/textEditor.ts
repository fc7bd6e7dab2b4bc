import { showBanner } from "@/design/banner/banners";
import { copyTextToClipboard, isClipboardBlocked, readTextFromClipboard } from "@/design/clipboard";
import { toggleMark } from "@/domain";
import type { ComposerSession } from "@/drafts/types";
import { readImageOrText } from "@/platform/input/clipboardImages";
import { currentAppLanguage } from "@/strings/language";
import { copyingTexts } from "@/strings/web/copying";
import type { TextToolsEditor } from "../textTools/textToolsStore";
import { presentTranslation } from "../textTools/translation";
import type { ComposerField } from "./composerField";
import type { TextBinding } from "./textBinding";
import { caretAt, dividerText, replaceRange, withLineFeeds } from "./textChange";
import type { TypingStyles } from "./typingStyles";

interface EditorOptions {
  field: ComposerField;
  session: ComposerSession;
  binding: TextBinding;
  styles: TypingStyles;
  /** The composer is still mounted and active. */
  isLive(): boolean;
  /** Who takes pasted pictures now, if anybody. */
  imageReceiver(): ((pictures: readonly Blob[]) => void) | undefined;
  onSelected(): void;
  onDismissed(): void;
}

/** In a banner, because an alert would take the keyboard away. */
function sayPasteRefused(): void {
  const { pasteRefused } = copyingTexts(currentAppLanguage().tag);
  showBanner({ topic: "paste", text: pasteRefused, numberOfLines: 0, lifetimeMs: 6000 });
}

/** Carries out the commands of the text tools on a field. */
export function createTextEditor(options: EditorOptions): TextToolsEditor {
  const { field, session, binding, styles } = options;

  /** Every command works on finished text, and brings the caret back from a tool that was reached by keys. */
  function begin() {
    field.commitComposition();
    field.focus();
    const { text, marks } = session.getSnapshot();
    const selection = field.selection();
    return { text, marks, selection, selected: text.slice(selection.start, selection.end) };
  }

  function insert(inserted: string) {
    const { text, selection } = begin();
    binding.replace(replaceRange(text, selection, inserted));
  }

  /** The clipboard answers late: by then the text, its draft and the selection must be the same. */
  function place(): string {
    const { text, mode, editingMessageId, focusKind, replyToMessageId, continueFromMessageId } =
      session.getSnapshot();
    const targets = [editingMessageId, focusKind, replyToMessageId, continueFromMessageId];
    return JSON.stringify([text, mode, targets, field.selection()]);
  }

  return {
    toggle(type) {
      const { text, marks, selection, selected } = begin();
      if (selected) binding.setMarks(toggleMark(marks, selection, type, text));
      else if (field.kind === "rich") styles.toggle(type);
    },
    copy() {
      const { selected } = begin();
      if (selected) void copyTextToClipboard(selected);
    },
    async cut() {
      const { selected } = begin();
      if (!selected) return;
      const target = place();
      // A browser may refuse the copy, and the words would then be nowhere.
      const copied = await copyTextToClipboard(selected);
      if (copied && options.isLive() && place() === target) insert("");
    },
    async paste() {
      begin();
      const target = place();
      const receiveImage = options.imageReceiver();
      const found = receiveImage ? await readImageOrText() : null;
      if (found?.image) return void receiveImage?.([found.image]);
      const text = found?.text ?? (await readTextFromClipboard());
      if (!text && (await isClipboardBlocked()) && options.isLive()) sayPasteRefused();
      if (text && options.isLive() && place() === target) insert(withLineFeeds(text));
    },
    insertDivider(kind) {
      const { text, selection } = begin();
      insert(dividerText(kind, text.slice(0, selection.start)));
    },
    selectAll() {
      field.select({ start: 0, end: begin().text.length });
      options.onSelected();
    },
    translate() {
      const { text, selected } = begin();
      void presentTranslation(selected || text);
    },
    dismissSelection() {
      field.select(caretAt(begin().selection.end));
      options.onDismissed();
    },
    // Both at once and not by timers: a phone raises its keyboard only inside the tap.
    dismissKeyboard: () => field.focus({ keyboard: false }),
    restoreFocus: () => field.focus({ keyboard: true }),
  };
}
