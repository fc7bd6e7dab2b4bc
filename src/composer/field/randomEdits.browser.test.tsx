/*
 * Drives a mounted field with seeded random edits and applies the same edits to a plain string
 * with a selection. After each step the shown text, the session's text and the selection must
 * equal that model, and in a rich field the bold characters must match the computed appearance. At
 * the end it undoes everything to an empty field and redoes it to the final text and marks.
 */
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { lightTheme } from "@/design/theme/theme";
import { snapOffset } from "@/domain";
import { inputMethod, type MountedInput, mountInput } from "@/testing/composerInput";
import { createRandom, type Random } from "@/testing/random";
import { composeAppearance } from "./composeAppearance";

/**
 * Also the number of undo and redo events at the end, which is enough while no edit takes more
 * than one history step. The edit history keeps 200 steps, so a higher number could put the empty
 * start out of reach.
 */
const STEPS = 200;
/**
 * The emoji takes two UTF-16 units, so offsets can fall inside it, and repeated letters make it
 * ambiguous where a change happened.
 */
const WORDS = ["a", "aa", " ", "*", "_", "`", "# ", "> ", "😀", "é", "x\ny", "\n"];

/** What a plain string would hold after the same edits. */
interface Model {
  text: string;
  start: number;
  end: number;
}

/**
 * Typing "x" over 1 to 3 of "abcd" gives "axd" with the caret at 2.
 */
function replaced({ text, start, end }: Model, inserted: string): Model {
  const caret = start + inserted.length;
  return { text: text.slice(0, start) + inserted + text.slice(end), start: caret, end: caret };
}

function edits(input: MountedInput, random: Random): Record<string, (model: Model) => Promise<Model>> {
  const after = async (action: Promise<unknown>, model: Model) => action.then(() => model);
  const place = (text: string) => snapOffset(text, random.below(text.length + 1), "down");
  const insert = (by: (text: string) => Promise<unknown>) => (model: Model) => {
    const word = random.pick(WORDS);
    return after(by(word), replaced(model, word));
  };
  // The keys name the edit in a failure's story. `typeMore` repeats `type` to give typing a second
  // entry in the draw.
  return {
    type: insert(inputMethod.commit),
    typeMore: insert(inputMethod.commit),
    paste: insert(input.paste),
    enter: (model) => after(userEvent.keyboard("{Enter}"), replaced(model, "\n")),
    backspace(model) {
      // With the caret at 3 in "a😀", offset 2 lies inside the emoji and snaps down to 1, so both
      // of its units go.
      const start = model.start < model.end ? model.start : snapOffset(model.text, model.start - 1, "down");
      return after(userEvent.keyboard("{Backspace}"), replaced({ ...model, start }, ""));
    },
    delete(model) {
      const end = model.start < model.end ? model.end : snapOffset(model.text, model.end + 1, "up");
      return after(userEvent.keyboard("{Delete}"), replaced({ ...model, end }, ""));
    },
    move({ text }) {
      const caret = place(text);
      return after(input.select(caret), { text, start: caret, end: caret });
    },
    select({ text }) {
      const start = place(text);
      // The sum can pass the end of the text, so this relies on `snapOffset` to bring it back.
      const end = snapOffset(text, start + random.below(7), "up");
      return after(input.select(start, end), { text, start, end });
    },
    async style(model) {
      input.tools.toggle(random.pick(["bold", "italic", "monospace", "highlight"] as const));
      return model;
    },
    async compose(model) {
      const result = random.pick(["日本", "aa", "a\nb", "a*", ""]);
      await inputMethod.compose(random.pick(["に", "a"]));
      await inputMethod.compose(random.pick(["にほ", "aa"]));
      // An empty result ends the composition with nothing, yet the text selected before it is
      // expected to be gone.
      await (result ? inputMethod.commit(result) : inputMethod.compose(""));
      return replaced(model, result);
    },
  };
}

it.each([
  { kind: "rich", seed: 1 },
  { kind: "rich", seed: 2 },
  { kind: "plain", seed: 3 },
] as const)("the $kind field follows random edits exactly (seed $seed)", async ({ kind, seed }) => {
  // A host rule that replaces typed text would make the field differ from the model, which knows
  // none.
  const input = await mountInput(kind, { continueTyped: undefined });
  const random = createRandom(seed);
  const choices = Object.entries(edits(input, random));
  let model: Model = { text: "", start: 0, end: 0 };

  for (let step = 0; step < STEPS; step += 1) {
    const [name, edit] = random.pick(choices);
    // Built before the edit runs, so it shows the state that the edit started from.
    const story = `step ${step}, ${name} on ${JSON.stringify(model)}`;
    model = await edit(model);
    const held = input.session.getSnapshot();
    expect([input.shown(), held.text, input.selection()], story).toEqual([
      model.text,
      model.text,
      [model.start, model.end],
    ]);
    if (kind === "plain") continue;
    const { runs } = composeAppearance(held, [], lightTheme);
    const isBold = (type: string) => type === "bold" || type.startsWith("heading");
    // One letter for each UTF-16 unit: a bold run of 2 and a plain one of 3 give "bb...".
    // Comparing units rather than spans allows neighbours that look alike to share a span.
    const wanted = runs.map(({ start, end, types }) => (types.some(isBold) ? "b" : ".").repeat(end - start));
    const drawn = [...input.element.children].map((span) =>
      (getComputedStyle(span).fontWeight === "700" ? "b" : ".").repeat(span.textContent.length),
    );
    expect(drawn.join(""), story).toBe(wanted.join(""));
  }

  // Taken before the undoing, as the state that redoing must bring back.
  const { text, marks } = input.session.getSnapshot();
  const travel = (inputType: string) => {
    for (let step = 0; step < STEPS; step += 1)
      input.element.dispatchEvent(new InputEvent("beforeinput", { inputType }));
  };
  travel("historyUndo");
  expect(input.shown()).toBe("");
  travel("historyRedo");
  expect(input.session.getSnapshot()).toMatchObject({ text, marks });
});
