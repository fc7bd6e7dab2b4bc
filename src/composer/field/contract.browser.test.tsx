/*
 * Runs real key presses, pastes, drags and simulated compositions against a mounted composer
 * input, with its session and text tools. The first block holds the rich and the plain field to
 * the same behaviour; the tests after it cover dragging, formatting and a composition during a
 * send in the rich field alone. In expected texts "|" marks the caret, and in the bold parts
 * square brackets enclose what is drawn bold.
 */
import { describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { MAX_MESSAGE_LENGTH } from "@/domain";
import { expectText, inputMethod, mountInput } from "@/testing/composerInput";

const { compose, commit } = inputMethod;
const undo = () => userEvent.keyboard("{Control>}z{/Control}");
const redo = () => userEvent.keyboard("{Control>}{Shift>}z{/Shift}{/Control}");

describe.each(["rich", "plain"] as const)("the %s field", (kind) => {
  it("takes typing, line breaks, pastes and dictated lines", async () => {
    const input = await mountInput(kind);
    await userEvent.keyboard("a  b{Enter}{Enter}");
    expectText(input, "a  b\n\n|");
    await userEvent.keyboard("c{Backspace}{Backspace}");
    expectText(input, "a  b\n|");
    // The carriage return and line feed must arrive as a single "\n", or later offsets would be
    // off by one.
    await input.paste("one\r\ntwo");
    // Offsets 1 to 3 are the two spaces, which the dictated lines replace.
    await input.select(1, 3);
    await commit("x\ny");
    expectText(input, "ax\ny|b\none\ntwo");
  });

  it("applies the host's continuation, and undoes it with its line break", async () => {
    const input = await mountInput(kind, { text: "- a" });
    await userEvent.keyboard("{Enter}");
    expectText(input, "- a\n- |");
    await undo();
    expectText(input, "- a|");
  });

  it("puts what is typed elsewhere after the selection that was left behind, and undoes it", async () => {
    const input = await mountInput(kind, { text: "one two three" });
    // The focus can go through the handle or straight from the element, and the field has to
    // remember its selection in both cases.
    const forPanel = () => input.handle.blur();
    const byClick = () => input.element.blur();
    for (const leave of [forPanel, byClick]) {
      for (const [key, text] of [
        ["x", "one twox| three"],
        ["{Enter}", "one two\n| three"],
        ["{Backspace}", "one tw| three"],
        ["{Delete}", "one two|three"],
      ] as const) {
        // "two" is selected, yet no key replaces it. They act at its end, offset 7: Backspace
        // takes the "o", Delete the space behind it.
        await input.select(4, 7);
        leave();
        await userEvent.keyboard(key);
        expectText(input, text);
        await undo();
        expectText(input, "one two| three");
      }
    }
  });

  it("keeps the caret in sight in a text that scrolls", async () => {
    const { element } = await mountInput(kind, { text: "line\n".repeat(20) });
    await userEvent.keyboard("{Enter}{Enter}");
    // This is the distance left to scroll. Close to zero, it means that the last line, where the
    // caret is, can be seen.
    expect(element.scrollHeight - element.scrollTop - element.clientHeight).toBeLessThan(8);
  });

  it("hands each stage of a composition to the session, and counts it as one change", async () => {
    const input = await mountInput(kind, { text: "ab cd", marks: "bold 0-2" });
    await input.select(2);
    await compose("に");
    await compose("にほ");
    // A changed "expanded" makes the component refresh its controller, which must not disturb the
    // open composition.
    await input.rerender({ expanded: true });
    expectText(input, "abにほ| cd");
    await compose("日本");
    await commit("日本");
    expectText(input, "ab日本| cd");
    expect(input.marks()).toBe("bold 0-4");
    // A single undo takes back every stage, from "日本" to nothing, and shrinks the bold range from
    // 0-4 to 0-2 again.
    await undo();
    expectText(input, "ab| cd");
    expect(input.marks()).toBe("bold 0-2");
  });

  it("keeps the marks of a word that a keyboard composes anew", async () => {
    const input = await mountInput(kind, { text: "so good", marks: "bold 3-7" });
    // The range lets the composition take over the existing word at 3 to 7, as a keyboard does
    // when it corrects one.
    await compose("x", { start: 3, end: 7 });
    await compose("goods");
    await commit("goods");
    expectText(input, "so goods|");
    expect(input.marks()).toBe("bold 3-8");
  });

  it("sends in the middle of a syllable, unnoticed by the host, and nothing comes back", async () => {
    const input = await mountInput(kind);
    await commit("안");
    await compose("녕");
    input.handle.commitComposition();
    const send = vi.fn(async () => ({ id: "sent" }));
    await input.session.send(send);
    expect(send).toHaveBeenCalledWith(expect.objectContaining({ text: "안녕" }));

    // Plays a keyboard that inserts its syllable late, into a field that the send has emptied. The
    // field is changed directly and the event follows, upon which the field writes back the text
    // it had.
    if (input.element instanceof HTMLTextAreaElement) input.element.value = "녕";
    else input.element.prepend("녕");
    input.element.dispatchEvent(new InputEvent("input", { inputType: "insertFromComposition" }));
    await undo();
    expectText(input, "|");
    await compose("하");
    await commit("하");
    expectText(input, "하|");
    // Ending the composition refocuses the element. The host must not hear of that, so the first
    // focus stays the sole report.
    expect(input.reported.focus).toEqual([true]);
  });

  it("lets no composition spill into another draft", async () => {
    const input = await mountInput(kind, { text: "draft " });
    await compose("に");
    // The edit puts another text into the field while "に" is still being composed. That word has
    // to stay with the draft, and "!" has to land in the edited text.
    input.session.beginEdit({ id: "message", text: "old" });
    await userEvent.keyboard("!");
    expectText(input, "old!|");
    input.session.cancelEdit();
    await undo();
    expectText(input, "draft に|");
  });

  it("cuts what doesn't fit, in a composition only at its end, and keeps the text after it", async () => {
    // This is four short of the limit, so with the "a" in front there is room for three more
    // characters.
    const rest = "x ".repeat(MAX_MESSAGE_LENGTH / 2 - 2);
    const input = await mountInput(kind, { text: `a${rest}` });
    await input.select(1);
    await compose("にほんごだ");
    // Five composed characters exceed the limit by two. Nothing is cut until the commit, which
    // then keeps the first three.
    expect([input.shown().length, input.reported.cut]).toEqual([MAX_MESSAGE_LENGTH + 2, false]);
    await commit("にほんごだ");
    expectText(input, `aにほん|${rest}`);
    await userEvent.keyboard("y");
    expectText(input, `aにほん|${rest}`);
    expect(input.reported.cut).toBe(true);
    await userEvent.keyboard("{Backspace}");
    expect(input.reported.cut).toBe(false);
  });

  it("undoes and redoes words and marks, with their selection", async () => {
    const input = await mountInput(kind);
    await userEvent.keyboard("one two");
    await input.select(0, 3);
    await userEvent.keyboard("{Control>}b{/Control}{End}");
    expect(input.marks()).toBe("bold 0-3");
    await undo();
    expect([input.marks(), input.selection()]).toEqual(["", [0, 3]]);
    // The first undo took back the mark, this one the last typed word: "two" goes and "one "
    // stays.
    await undo();
    expectText(input, "one |");
    await redo();
    await userEvent.keyboard("{Control>}y{/Control}");
    expect([input.shown(), input.marks()]).toEqual(["one two", "bold 0-3"]);
  });

  it("puts the stored draft before what was typed or composed until it arrived", async () => {
    const { promise: stored, resolve } = Promise.withResolvers<string>();
    const input = await mountInput(kind, { stored });
    await userEvent.keyboard("ac");
    await input.select(1);
    await inputMethod.compose("ni");
    // The draft arrives in the middle of a composition. "old" and a line break go in front, and
    // the caret has to move along, so that "b" still follows "ni".
    resolve("old");
    await input.session.ready();
    await userEvent.keyboard("b");
    expectText(input, "old\nanib|c");
  });

  it("keeps only what is typed during a send, wherever the caret was", async () => {
    const { promise: sent, resolve } = Promise.withResolvers<{ id: string }>();
    const input = await mountInput(kind, { text: "abc" });
    await input.select(1);
    const sending = input.session.send(() => sent);
    await userEvent.keyboard("x");
    resolve({ id: "sent" });
    await sending;
    expectText(input, "x|");
  });

  it("submits by Ctrl+Enter, returns to its caret, and lets go of the focus when inactive", async () => {
    const onSubmit = vi.fn();
    const input = await mountInput(kind, { text: "abc", onSubmit });
    await input.select(1);
    input.handle.blur();
    // The tools show an empty selection without the focus, but the field keeps its own place:
    // after refocusing, "x" lands at offset 1.
    expect(input.tools.getSnapshot().selection).toEqual({ start: 0, end: 0 });
    input.handle.focus();
    await userEvent.keyboard("x{Control>}{Enter}{/Control}");
    expectText(input, "ax|bc");
    expect(onSubmit).toHaveBeenCalledOnce();
    await input.rerender({ active: false });
    expect(input.reported.focus).toEqual([true, false, true, false]);
  });
});

it("leaves a word to the keyboard that was begun during a send", async () => {
  const { promise: sent, resolve } = Promise.withResolvers<{ id: string }>();
  const input = await mountInput("rich", { text: "so good", marks: "bold 3-7" });
  const sending = input.session.send(() => sent);
  await compose("ne");
  // The sent text has to go while "ne" is still being composed. Rewriting the field would end the
  // composition, and the next stages couldn't build on it.
  resolve({ id: "sent" });
  await sending;
  expectText(input, "ne|");
  await compose("nex");
  await commit("next");
  expectText(input, "next|");
  await undo();
  expectText(input, "|");
});

it.each([
  ["", false],
  [", also when the press close beside the field has taken its focus", true],
])("moves dragged words that have a look of their own%s", async (_, blurs) => {
  const input = await mountInput("rich", { text: "one *two* three four" });
  const press = { capture: true, once: true };
  // Capturing on the document comes before the field's own "dragstart" listener, which then has to
  // take the focus back for the words to be moved and not copied.
  if (blurs) document.addEventListener("dragstart", () => input.element.blur(), press);
  await input.select(5, 8);
  // The signs are runs of their own, so the spans are "one ", "*", "two", "*" and " three four".
  const [word, end] = [input.element.children[2], input.element.children[4]];
  if (!word || !end) throw new Error("The text has another shape.");
  const { width, height } = end.getBoundingClientRect();
  await userEvent.dragAndDrop(word, end, { targetPosition: { x: width - 1, y: height / 2 } });
  expect(input.shown()).toBe("one ** three fourtwo");
  // Leaving and arriving are reported as two changes, but one undo must reverse both.
  await undo();
  expect(input.shown()).toBe("one *two* three four");
});

describe("formatting in the rich field", () => {
  const bold = () => userEvent.keyboard("{Control>}b{/Control}");

  it("shows typed syntax at once, its signs faint", async () => {
    const input = await mountInput("rich");
    await userEvent.keyboard("a *b* c");
    expect(input.boldParts()).toBe("a *[b]* c");
    // The second span is the opening "*", drawn with the opacity of SYMBOL_OPACITY.
    expect([...input.element.children].map((span) => getComputedStyle(span).opacity)[1]).toBe("0.35");
    expectText(input, "a *b* c|");
  });

  it.each([
    ["copy", "a\nb\n"],
    ["cut", "a\n"],
  ])("a %s puts exactly the selected text on the clipboard", async (type, left) => {
    const input = await mountInput("rich", { text: "a\nb\n" });
    await input.select(2, 4);
    const clipboardData = new DataTransfer();
    // A made-up event carries its own DataTransfer, so the test can read what the field put there,
    // including the final line break.
    input.element.dispatchEvent(new ClipboardEvent(type, { clipboardData, cancelable: true }));
    expect([clipboardData.getData("text/plain"), input.session.getSnapshot().text]).toEqual(["b\n", left]);
  });

  it("gives a pending style to exactly what is typed, until the caret leaves", async () => {
    const input = await mountInput("rich", { text: "hello" });
    await input.select(2);
    await bold();
    await userEvent.keyboard("ll");
    expect(input.boldParts()).toBe("he[ll]llo");
    // Pressed again, the shortcut turns the pending style off, so "x" stays plain. The third press
    // is dropped when the caret moves to 0.
    await bold();
    await userEvent.keyboard("x");
    await bold();
    await input.select(0);
    // Browsers report a moved selection with a delay, so the pending style may not be gone at
    // once.
    await expect.poll(() => input.tools.getSnapshot().typingStyles).toEqual([]);
    await userEvent.keyboard("y");
    expect(input.boldParts()).toBe("yhe[ll]xllo");
  });

  it("keeps a word's look when the keyboard corrects it after another was chosen for the next letter", async () => {
    const input = await mountInput("rich", { text: "teh", marks: "bold 0-3" });
    // The caret stands after a bold word, so this switches bold off for the next letter. The
    // correction of "teh" must not take that over.
    await bold();
    await compose("the", { start: 0, end: 3 });
    await commit("the");
    await userEvent.keyboard(" x");
    expect(input.boldParts()).toBe("[the] x");
  });

  it.each([
    { text: "", caret: 0, shows: "[にほ]", ends: "日本|" },
    { text: "ab", caret: 1, shows: "a[にほ]b", ends: "a日本|b" },
    { text: "a\n", caret: 2, shows: "a\n[にほ]", ends: "a\n日本|" },
  ])("shows a pending style during a composition: $shows", async ({ text, caret, shows, ends }) => {
    const input = await mountInput("rich", { text });
    await input.select(caret);
    await bold();
    await compose("に");
    await compose("にほ");
    // Checked before the commit, because the style has to show while the word is still open, also
    // in an empty field and on an empty last line.
    expect(input.boldParts()).toBe(shows);
    await commit("日本");
    expectText(input, ends);
    expect(input.marks()).toBe(`bold ${caret}-${caret + 2}`);
  });
});
