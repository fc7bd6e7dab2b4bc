import { createRef, StrictMode } from "react";
import { expect } from "vitest";
import { cdp, page } from "vitest/browser";
import { ComposerInput } from "@/composer/field/ComposerInput";
import type { FieldKind } from "@/composer/field/composerField";
import type { ComposerInputHandle, InputHost } from "@/composer/field/inputProps";
import { pointAt, readRichText } from "@/composer/field/rich/richText";
import { KeyboardSlot } from "@/composer/textTools/KeyboardSlot";
import { TextToolsPill } from "@/composer/textTools/TextToolsPill";
import { createTextToolsStore } from "@/composer/textTools/textToolsStore";
import { continueTypedList, type TextRange } from "@/domain";
import type { DraftStorage } from "@/drafts/storage";
import { createComposerDraftStore } from "@/drafts/store";
import { marksOf } from "./marks";
import { renderThemed } from "./render";

/** An input method, driven through the browser's own protocol. */
export const inputMethod = {
  /** Starts or changes a composition; with `replacing`, over text that is already there. "" cancels it. */
  compose: (text: string, replacing?: TextRange) =>
    cdp().send("Input.imeSetComposition", {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
      ...(replacing && { replacementStart: replacing.start, replacementEnd: replacing.end }),
    }),
  /** Ends a composition with this text, or inserts it as dictation does. */
  commit: (text: string) => cdp().send("Input.insertText", { text }),
};

interface InputSetup extends Partial<InputHost> {
  text?: string;
  marks?: string;
  /** The text of the stored draft, which may arrive late. */
  stored?: Promise<string>;
}

function forgetfulStorage(stored?: Promise<string>): DraftStorage {
  const nothing = async () => null as never;
  const getDraft = async () => (stored ? { text: await stored, marksJson: null } : null) as never;
  return {
    drafts: { getDraft, upsertDraft: nothing, deleteDraft: nothing },
    editSessions: { getEditSession: nothing, upsertEditSession: nothing, deleteEditSession: nothing },
  };
}

/** A focused input on a real session, with its tools, and the caret at the end of its text. */
export async function mountInput(
  kind: FieldKind,
  { text = "", marks = "", stored, ...host }: InputSetup = {},
) {
  const session = createComposerDraftStore(forgetfulStorage(stored)).session("conversation");
  if (!stored) await session.ready();
  session.setText(text);
  session.setMarks(marksOf(marks));
  const tools = createTextToolsStore();
  const ref = createRef<ComposerInputHandle>();
  const reported = { cut: false, focus: [] as boolean[] };
  const view = (changed?: Partial<InputHost>) => (
    <StrictMode>
      <TextToolsPill store={tools} placement="dock" margin="bottom" />
      <ComposerInput
        {...{ ref, kind, session, active: true, expanded: false, editBubble: false, mentionLabels: [] }}
        textTools={tools}
        continueTyped={continueTypedList}
        onEdited={({ cut }) => Object.assign(reported, { cut })}
        onFocusChange={(focused) => reported.focus.push(focused)}
        style={{ flex: "none", height: 110 }}
        {...host}
        {...changed}
      />
      <KeyboardSlot store={tools} tuck={0} />
    </StrictMode>
  );
  const { rerender } = await renderThemed(view());
  const element = page.getByTestId("composer-input").element() as HTMLElement;
  const area = element instanceof HTMLTextAreaElement ? element : null;
  const handle = ref.current as ComposerInputHandle;
  handle.focus();

  function selection(): [number, number] {
    if (area) return [area.selectionStart, area.selectionEnd];
    const range = getSelection()?.getRangeAt(0) as Range;
    const before = (node: Node, offset: number) => {
      const lead = new Range();
      lead.setStart(element, 0);
      lead.setEnd(node, offset);
      return lead.toString().length;
    };
    return [before(range.startContainer, range.startOffset), before(range.endContainer, range.endOffset)];
  }

  return {
    element,
    session,
    tools,
    handle,
    reported,
    selection,
    rerender: (changed: Partial<InputHost>) => rerender(view(changed)),
    shown: () => area?.value ?? readRichText(element).text,
    /** The session's marks in the form that `marksOf` reads. */
    marks: () =>
      session
        .getSnapshot()
        .marks.map(({ type, start, end }) => `${type} ${start}-${end}`)
        .join(", "),
    /** Each span's text, in brackets when it is bold. */
    boldParts: () =>
      [...element.children]
        .map((span) =>
          getComputedStyle(span).fontWeight === "700" ? `[${span.textContent}]` : span.textContent,
        )
        .join("")
        .replace("[]", ""),
    /** Selects as a person would, and waits until the tools follow. */
    async select(start: number, end = start) {
      if (area) {
        area.setSelectionRange(start, end);
      } else {
        const [from, to] = [pointAt(element, start), pointAt(element, end)];
        getSelection()?.setBaseAndExtent(from.node, from.offset, to.node, to.offset);
      }
      await expect.poll(() => tools.getSnapshot().selection, { interval: 5 }).toEqual({ start, end });
    },
    /** The real clipboard is shared with the tests that run beside this one. */
    async paste(pasted: string) {
      const clipboardData = new DataTransfer();
      clipboardData.setData("text/plain", pasted);
      const leftToBrowser = element.dispatchEvent(
        new ClipboardEvent("paste", { clipboardData, cancelable: true }),
      );
      if (leftToBrowser) await inputMethod.commit(pasted);
    },
  };
}

export type MountedInput = Awaited<ReturnType<typeof mountInput>>;

/** Field and session both hold this text, in which "|" stands for the caret. */
export function expectText(input: MountedInput, withCaret: string): void {
  const text = withCaret.replace("|", "");
  const caret = withCaret.indexOf("|");
  expect({
    shown: input.shown(),
    held: input.session.getSnapshot().text,
    selection: input.selection(),
  }).toEqual({
    shown: text,
    held: text,
    selection: [caret, caret],
  });
}
