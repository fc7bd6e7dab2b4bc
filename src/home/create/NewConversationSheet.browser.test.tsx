/*
 * Drives the sheet in a real browser and checks its opening height, its length limit and how a
 * draft outlives a sheet. The sheet tests mount through openSheet, whose onCommit is a mock that
 * creates nothing, so a test plays the owner by calling clearNewConversationDraft itself. The
 * stored draft and the fake app state are reset before each test, but the draft module's own
 * variables live on through the file.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { fakeAppState } from "@/platform/fakes/appState";
import { Storage } from "@/platform/storage/keyValue";
import { renderWithHosts } from "@/testing/render";
import { NewConversationSheet } from "./NewConversationSheet";
import { clearNewConversationDraft, readNewConversationDraft } from "./newConversationDraft";

vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));

const KEY = "orvelline.newConversation.draft";
const note = page.getByRole("textbox", { name: "First note" });
const create = page.getByRole("button", { name: "Create conversation" });

beforeEach(() => {
  Storage.removeItemSync(KEY);
  fakeAppState.set("active");
});

async function openSheet() {
  const onCommit = vi.fn();
  const { unmount } = await renderWithHosts(
    <NewConversationSheet visible saving={false} onCancel={() => {}} onCommit={onCommit} />,
  );
  return { onCommit, unmount };
}

test("in a window 800 high it opens 404 high, with the note focused", async () => {
  const [width, height] = [innerWidth, innerHeight];
  onTestFinished(() => page.viewport(width, height));
  await page.viewport(width, 800);
  await openSheet();
  await expect.element(note).toHaveFocus();
  await expect.poll(() => page.getByTestId("js-sheet").element().clientHeight).toBe(404);
});

test("10,000 units can be created, and one more can't", async () => {
  const { onCommit } = await openSheet();
  await note.fill("x".repeat(10_001));
  await expect.element(page.getByTestId("new-conversation-too-long")).toBeVisible();
  await userEvent.keyboard("{Control>}{Enter}{/Control}");
  expect(create.query()).toBeNull();

  // With its outer whitespace the note is 10,003 units long, yet it counts as 10,000. It is
  // committed as typed, while the title loses its spaces.
  const longest = `  ${"x".repeat(10_000)}\n`;
  await note.fill(longest);
  await page.getByLabelText("Conversation title").fill(" Trip ");
  await expect.element(page.getByTestId("new-conversation-counter")).toHaveTextContent("10,000 / 10,000");
  await create.click();
  // One call in all, so Ctrl+Enter on the overlong note committed nothing.
  expect(onCommit.mock.calls).toEqual([["Trip", longest]]);
});

// A title that isn't a string becomes "", and the note beside it survives. A lone space is enough
// to make a draft. "null" parses but has no title to read, and "{" doesn't parse; both end in the
// reader's catch.
test.each([
  ['{"title":7,"note":"half"}', { title: "", note: "half" }],
  ['{"title":" ","note":""}', { title: " ", note: "" }],
  ["null", null],
  ["{", null],
])("the stored draft %s", (stored, draft) => {
  Storage.setItemSync(KEY, stored);
  expect(readNewConversationDraft()).toEqual(draft);
});

test("a restored note can be discarded, and what is typed right after is kept when the page is hidden", async () => {
  Storage.setItemSync(KEY, '{"title":"Old","note":"half"}');
  await openSheet();
  await userEvent.keyboard("way");
  await expect.element(note).toHaveValue("halfway");
  await page.getByRole("button", { name: "Discard" }).click();
  expect(readNewConversationDraft()).toBeNull();
  await userEvent.keyboard("{Control>}z{/Control}");
  await expect.element(note).toHaveValue("halfway");
  await userEvent.keyboard("{Control>}{Shift>}z{/Shift}{/Control}new");
  // Hiding the page saves at once: the next line reads without waiting for the autosave.
  fakeAppState.set("background");
  expect(readNewConversationDraft()).toEqual({ title: "", note: "new" });
});

test("a sheet that closes doesn't bring a sent note back, but the next sheet may hold the same words", async () => {
  const first = await openSheet();
  await note.fill("milk");
  await create.click();
  // The sheet that unmounts next writes "milk" once more. After a clear, a record equal to the
  // last one is dropped.
  clearNewConversationDraft();
  await first.unmount();
  expect(readNewConversationDraft()).toBeNull();

  const second = await openSheet();
  // The second sheet's blank first write has ended that state, so the same words are stored again.
  await note.fill("milk");
  await second.unmount();
  expect(readNewConversationDraft()).toEqual({ title: "", note: "milk" });
});

test("a note that the storage refuses is in the next sheet, and gone once it was sent", async () => {
  const full = vi.spyOn(Storage, "setItemSync").mockImplementation(() => {
    throw new Error("full");
  });
  onTestFinished(() => full.mockRestore());
  const first = await openSheet();
  await note.fill("milk");
  await first.unmount();
  await openSheet();
  await expect.element(note).toHaveValue("milk");
  // Only setItemSync is made to fail. The clear goes through removeItemSync, which succeeds and so
  // empties the refused record too.
  clearNewConversationDraft();
  expect(readNewConversationDraft()).toBeNull();
});
