/*
 * Drives the selection bubble with real keys and presses, in selection and in editing, and checks
 * what reaches its handlers. `show` renders it for an own, editable message and returns the spies.
 * Ranges count UTF-16 units, so the emoji takes two.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { marksOf } from "@/testing/marks";
import { renderWithHosts } from "@/testing/render";
import { excerptActions } from "./excerptPick";
import { TextSelectionBubble } from "./TextSelectionBubble";

/**
 * The emoji is 0-2, `_one_` is 3-8 and `two` is 9-12, the end of the text. The underscores are
 * plain characters here and must come through edits as they are.
 */
const TEXT = "😀 _one_ two";
const field = page.getByTestId("text-selection-field");
const button = (name: string) => page.getByRole("button", { name, exact: true });

async function show(marked = "highlight 0-2") {
  // Saving is refused unless a test says otherwise, so the bubble stays open after it.
  const handlers = { onAction: vi.fn(), onSaveEdit: vi.fn(async () => false), onClose: vi.fn() };
  const marks = marksOf(marked);
  await renderWithHosts(
    <TextSelectionBubble text={TEXT} marks={marks} own actions={excerptActions(true, true)} {...handlers} />,
  );
  await expect.element(field).toHaveFocus();
  return handlers;
}

test("the keys select without a soft keyboard, and change nothing", async () => {
  const { onAction } = await show();
  await expect.element(field).toHaveAttribute("inputmode", "none");
  // Nothing is selected yet, so the capsule is dimmed.
  await expect.element(button("Copy")).toHaveAttribute("aria-disabled", "true");
  // Shift and the arrow take in the whole emoji, two units. The letter, Backspace and Enter that
  // follow must neither change the text nor lose the selection.
  await userEvent.keyboard("{Shift>}{ArrowRight}{/Shift}x{Backspace}{Enter}");
  await expect.element(page.getByText("2 characters selected")).toBeVisible();
  expect(field.element().textContent).toBe(TEXT);

  // It reads "Unmark" because all of the selection is highlighted.
  await button("Unmark").click();
  expect(onAction.mock.calls).toEqual([["mark", { start: 0, end: 2, excerpt: "😀" }]]);
});

test("an unchanged edit just ends; a changed one formats what was added, and keeps its text when refused or left by mistake", async () => {
  const { onSaveEdit, onClose } = await show("highlight 0-2, bold 0-2");
  await button("Edit").click();
  await button("Done").click();
  expect(onSaveEdit).not.toHaveBeenCalled();

  await button("Edit").click();
  // Control and Enter save. The line break is at 12, and the asterisks become bold and fall away,
  // which puts `three` at 13-18.
  await userEvent.keyboard("{Enter}*three*{Control>}{Enter}{/Control}");
  expect(onSaveEdit.mock.calls).toEqual([
    [{ text: `${TEXT}\nthree`, marks: marksOf("bold 0-2, highlight 0-2, bold 13-18") }],
  ]);
  await expect.element(button("Done")).toBeEnabled();
  // After the refusal the field still shows the asterisks as typed, not the text that was sent.
  expect(field.element().textContent).toBe(`${TEXT}\n*three*`);

  // Escape asks before throwing away a changed edit, and "Cancel" returns to it.
  await userEvent.keyboard("{Escape}");
  await button("Cancel").click();
  expect(onClose).not.toHaveBeenCalled();
  expect(field.element().textContent).toBe(`${TEXT}\n*three*`);
});

test("corrections at both ends leave the formatting between them, also after an undo", async () => {
  const { onSaveEdit } = await show("bold 3-8, italic 9-12");
  await button("Edit").click();
  // The undo brings back the question mark, so two characters stand in front: bold 3-8 moves to
  // 5-10 and italic 9-12 to 11-14. The exclamation mark typed right behind the italic joins it,
  // hence 11-15.
  await userEvent.keyboard("!{Control>}{Home}{/Control}x?{Backspace}{Control>}z{/Control}");
  await button("Done").click();
  expect(onSaveEdit.mock.calls).toEqual([
    [{ text: `x?${TEXT}!`, marks: marksOf("bold 5-10, italic 11-15") }],
  ]);
});

test("a word that is typed anew without its formatting is saved so", async () => {
  const { onSaveEdit } = await show("bold 9-12");
  await button("Edit").click();
  // Four times Backspace removes the space and `two`, and the same is typed again. The text ends
  // up equal, but the bold is gone, and that alone counts as a change.
  await userEvent.keyboard("{Backspace>4/} two");
  await button("Done").click();
  expect(onSaveEdit.mock.calls).toEqual([[{ text: TEXT, marks: [] }]]);
});

test("what is typed while an edit is saved keeps it open until that is saved too", async () => {
  const { onSaveEdit, onClose } = await show();
  // Holds the first save open until the test resolves it; the second succeeds at once.
  const { promise, resolve } = Promise.withResolvers<boolean>();
  onSaveEdit.mockReturnValueOnce(promise).mockResolvedValueOnce(true);
  await button("Edit").click();
  await userEvent.keyboard("!");
  await button("Done").click();
  // Typed after the first save was sent, so its success doesn't cover this character and the
  // bubble may not close yet.
  await userEvent.keyboard("?");
  resolve(true);
  await expect.element(button("Done")).toBeEnabled();
  expect(onClose).not.toHaveBeenCalled();

  await button("Done").click();
  // The second save carries both characters, and only then does the bubble close, once.
  expect(onSaveEdit).toHaveBeenLastCalledWith(expect.objectContaining({ text: `${TEXT}!?` }));
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
});
