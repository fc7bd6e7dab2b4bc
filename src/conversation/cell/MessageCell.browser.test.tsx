/*
 * Exercises the message cell in a real browser, where sizes, focus and computed styles can be
 * measured. Contexts decide what a cell can do, so the tests wrap it in an actions host, a mention
 * opener, a highlight or a toggle listener as needed. Spies record what reaches the host, and
 * rerenders check what survives a new message or a remount. Some state outlives a cell, such as
 * opened links, render counts and local storage, so tests clear it or compare with an earlier
 * value.
 */
import type { ContextType, ReactNode } from "react";
import { describe, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderCounts } from "@/diagnostics/performanceProbes";
import { createDomainEventBus } from "@/domain";
import { hideLinkPreview } from "@/message/integrations";
import { fakeLinks } from "@/platform/fakes/links";
import type { MentionView } from "@/repositories/client";
import { NotebookContext } from "@/shell/DatabaseProvider";
import { putWordsInElements } from "@/testing/addOn";
import { touch } from "@/testing/finger";
import { marksOf } from "@/testing/marks";
import { spyActionsHost } from "@/testing/messageActionsHost";
import { renderWithHosts } from "@/testing/render";
import { sampleAsset, sampleMessage, sampleQuote } from "@/testing/sampleMessages";
import type { MessageCellProps } from "./cellProps";
import {
  MentionOpenContext,
  MergeHighlightContext,
  MessageActionsContext,
  MessageBodyToggleContext,
} from "./contexts";
import { MessageCell } from "./MessageCell";

// Replaces the platform's links with the fake, whose `opened` list the link tests read.
vi.mock("@/platform/links", () => import("@/platform/fakes/links"));

/**
 * Locators search anew at each use, so these constants can be shared by tests and stay valid after
 * a rerender.
 */
const canvas = page.getByTestId("message-canvas");
const bubble = page.getByTestId("message-bubble");
const toggle = page.getByTestId("message-expand-toggle");
const menu = page.getByRole("menu");
/**
 * Measures the clip and not the text inside it, so a folded body gives the visible height.
 */
const heightOfBody = () => page.getByTestId("message-body-clip").element().clientHeight;

/**
 * The host makes the cell interactive. A test that inspects the calls, or rerenders under the same
 * host, has to pass its own, because the default is a new spy for each call.
 */
const hosted = (message: MessageCellProps["message"], host = spyActionsHost()) => (
  <MessageActionsContext value={host}>
    <MessageCell message={message} />
  </MessageActionsContext>
);
/**
 * Has a quote that can be pressed, so a test can tell the bubble's gestures from the quote's.
 */
const reply = sampleMessage("The house.", { relation: sampleQuote("reply", "Letter or house?") });
/**
 * The count is what the header reads out as "2 messages"; it isn't derived from the text.
 */
const merge = { mergeId: "merge", mode: "collapse", sourceCount: 2 } as const;

test("a marked, edited message shows its styles and its time", async () => {
  // The range 0-5 covers the five letters of "Bread". Any `editedAt` but null counts as edited.
  const message = sampleMessage("Bread first", { marks: marksOf("bold 0-5"), editedAt: 1 });
  await renderWithHosts(<MessageCell message={message} />);
  // The exact match finds the bold run by itself, not the longer text around it.
  await expect.element(page.getByText("Bread", { exact: true })).toHaveStyle({ fontWeight: "700" });
  await expect.element(page.getByText("Edited, 09:05")).toBeVisible();
});

test("an edited message shows only its new words, also after an add-on has put elements round the old", async () => {
  const message = sampleMessage("Bread first", { marks: marksOf("bold 0-5") });
  const { rerender } = await renderWithHosts(<MessageCell message={message} />);
  // Changes the DOM between the two draws, outside React, so the second draw has to replace words
  // in elements that it didn't make.
  putWordsInElements(canvas.element());
  await rerender(<MessageCell message={{ ...message, text: "Bread, then tea", editedAt: 1 }} />);
  // Body and footer follow each other without a space, so an old word left between them would
  // break the match.
  await expect.element(canvas).toHaveTextContent("Bread, then teaEdited, 09:05");
});

test("a sign without a bubble has the colour of text", async () => {
  await renderWithHosts(<MessageCell message={sampleMessage("✓")} />);
  // Read from the page, so the test holds in whichever theme is active.
  const color = getComputedStyle(document.documentElement).getPropertyValue("--color-textPrimary");
  await expect.element(page.getByText("✓")).toHaveStyle({ color });
});

describe("the menu", () => {
  // Returns a function, so that a table row can hold it and run it after the render. Tab first
  // moves the focus to the message, or from the message to the next stop inside it.
  const byKey = (keys: string) => async () => {
    await userEvent.tab();
    await userEvent.keyboard(keys);
  };
  // The rows hold functions because their elements exist only once the cell is drawn.
  test.each([
    ["a long press", () => void touch(bubble.element())],
    ["a long press on the quote", () => void touch(page.getByTestId("reply-quote").element())],
    ["a right click", () => bubble.click({ button: "right" })],
    ["Enter", byKey("{Enter}")],
    ["Shift+F10", byKey("{Shift>}{F10}{/Shift}")],
  ])("opens by %s and hands over the choice", async (_, open) => {
    const host = spyActionsHost();
    await renderWithHosts(hosted(reply, host));
    await open();
    await page.getByRole("menuitem", { name: "Delete" }).click();
    // Comparing the whole list of calls also proves that the choice was handed over once.
    expect(host.run.mock.calls).toEqual([[reply, "delete"]]);
    // A long press on the quote opens the menu and must not count as a press on the quote too.
    expect(host.openOrigin).not.toHaveBeenCalled();
  });

  test("gives the keyboard's focus back to the message, from where Tab reaches its quote", async () => {
    const host = spyActionsHost();
    await renderWithHosts(hosted(reply, host));
    await byKey("{Enter}")();
    // The menu takes the focus to its first item, so the next Enter chooses Copy.
    await expect.element(page.getByRole("menuitem", { name: "Copy" })).toHaveFocus();
    await userEvent.keyboard("{Enter}");
    // Awaited before the next Tab, which starts from wherever the focus is.
    await expect.element(canvas).toHaveFocus();
    // Tab now goes from the message to its quote, and Enter there opens the original. The menu
    // stays closed, since the key event's target is the quote and not the message.
    await byKey("{Enter}")();
    expect(host.run.mock.calls).toEqual([[reply, "copy"]]);
    expect(host.openOrigin.mock.calls).toEqual([["original", "reply"]]);
    await expect.element(menu).not.toBeInTheDocument();
  });

  test("closes without an action when the cell is given another message", async () => {
    const host = spyActionsHost();
    const screen = await renderWithHosts(hosted(reply, host));
    await bubble.click({ button: "right" });
    await expect.element(menu).toBeVisible();
    // Keeps the host, so the new message is the sole change that can close the menu.
    await screen.rerender(hosted(sampleMessage("Another"), host));
    await expect.element(menu).not.toBeInTheDocument();
    expect(host.run).not.toHaveBeenCalled();
  });

  test("is the screen's sheet for a screen reader", async () => {
    const host = spyActionsHost();
    await renderWithHosts(hosted(reply, host));
    // The button is visually hidden, so the element's own click is called and no pointer has to
    // hit it.
    (page.getByLabelText("Message actions").element() as HTMLElement).click();
    expect(host.openSheet.mock.calls).toEqual([[reply]]);
  });
});

describe("links", () => {
  const message = sampleMessage("example.org");
  // Each row gives the title, the cell, the number of links drawn and the addresses opened. The
  // canvas width is what separates the two read-only rows.
  test.each<[string, ReactNode, number, string[]]>([
    ["open in an interactive cell", hosted(message), 1, ["https://example.org"]],
    ["are inert in a read-only row", <MessageCell key="row" message={message} canvasWidth={390} />, 1, []],
    ["aren't drawn in any other read-only cell", <MessageCell key="other" message={message} />, 0, []],
  ])("%s", async (_, cell, drawn, opened) => {
    // Emptied in place, because the list belongs to the fake module and is shared by the rows.
    fakeLinks.opened.length = 0;
    await renderWithHosts(cell);
    await page.getByText("example.org").click();
    expect(page.getByTestId("message-link").elements()).toHaveLength(drawn);
    expect(fakeLinks.opened).toEqual(opened);
  });

  test("keep room for their card until it is hidden", async () => {
    await renderWithHosts(<MessageCell message={message} />);
    // The text alone is narrower than this; the width comes from the room kept for the card.
    expect(bubble.element().clientWidth).toBe(240);
    hideLinkPreview(message.id);
    await expect.poll(() => bubble.element().clientWidth).toBeLessThan(200);
    // Keeps what was stored for the hidden card from reaching later tests.
    localStorage.clear();
  });
});

test("a mention saved after its row was drawn becomes a link", async () => {
  // The mock reads this variable at each call, so a later assignment changes the next answer.
  let stored: MentionView[] = [];
  const mentionsOf = vi.fn(async () => stored);
  const events = createDomainEventBus();
  // Holds just the query and the events that this test needs, hence the cast at the provider.
  const notebook = { db: { plan: { mentionsOf }, events } };
  const onOpen = vi.fn();
  const message = sampleMessage("see @Plan");
  await renderWithHosts(
    <NotebookContext value={notebook as unknown as ContextType<typeof NotebookContext>}>
      <MentionOpenContext value={onOpen}>{hosted(message)}</MentionOpenContext>
    </NotebookContext>,
  );
  // The first, empty answer has to be asked for before the mention is stored; otherwise the test
  // wouldn't show that the event causes a second read.
  await expect.poll(() => mentionsOf).toHaveBeenCalled();
  const target = { targetMessageId: "plan", conversationId: "work", available: true };
  stored = [{ ...target, start: 4, end: 9, label: "Plan", currentLabel: "Roadmap" }];
  events.emit({ type: "message.updated", conversationId: "c", messageId: message.id });
  await page.getByRole("link", { name: "@Roadmap" }).click();
  expect(onOpen.mock.calls).toEqual([[{ messageId: "plan", conversationId: "work" }]]);
});

describe("a tall body", () => {
  // The breaks stand between the letters, with none at the end: three lines give "a\na\na", so
  // line n, counted from 0, starts at offset 2n.
  const lines = (count: number) => Array.from({ length: count }, () => "a").join("\n");
  // The cases reach the fold by different ways: length, number of lines, one line more than the
  // ten shown, and letters so wide that a short text wraps far.
  test.each([
    ["of 2,001 characters", "word ".repeat(401).slice(0, 2001)],
    ["of fifteen lines", lines(15)],
    ["that only measuring shows to be tall", lines(11)],
    ["of wide letters", "W".repeat(190)],
  ])("%s folds to ten lines and unfolds", async (_, text) => {
    const onToggle = vi.fn();
    await renderWithHosts(
      <MessageBodyToggleContext value={onToggle}>
        <MessageCell message={sampleMessage(text, { id: "tall" })} />
      </MessageBodyToggleContext>,
    );
    // Ten lines of 22 pixels.
    expect(heightOfBody()).toBe(220);
    await page.getByRole("button", { name: "Show more" }).click();
    await expect.element(toggle).toHaveTextContent("Show less");
    expect(heightOfBody()).toBeGreaterThan(220);
    // The listener gets the message's id and false, the folded state after the unfolding.
    expect(onToggle.mock.calls).toEqual([["tall", false]]);
  });

  test("unfolds when one is led to it, and can be folded again", async () => {
    const message = sampleMessage(lines(11));
    const screen = await renderWithHosts(<MessageCell message={message} />);
    // The same message, now highlighted: the change of that prop alone has to unfold the body.
    await screen.rerender(<MessageCell message={message} highlighted />);
    await expect.element(toggle).toHaveTextContent("Show less");
    // The highlight is still set here, and it mustn't hold the body open against the reader's
    // press.
    await toggle.click();
    await expect.element(toggle).toHaveTextContent("Show more");
  });

  // One case lies exactly on the limit; the other has over 500 characters but takes little room
  // once its address is shortened.
  test.each([
    ["of exactly ten lines", lines(10)],
    ["whose long address is drawn short", `https://maps.example/${"place".repeat(100)}`],
  ])("%s has no toggle", async (_, text) => {
    await renderWithHosts(hosted(sampleMessage(text)));
    // `query` gives null for an absent element, where `element` would throw.
    expect(toggle.query()).toBeNull();
  });

  // Each row ends with the expected height and whether the cut fades. A heading makes its line
  // taller: ten lines with one heading measure 227, so a cut at 220 goes through the last of them.
  // The row of ten lines has nothing to fold and shows its full height.
  test.each([
    ["of whole lines ends between two", 15, "", [220, false]],
    ["fades where a heading has the cut go through a line", 15, "heading 0-1", [220, true]],
    ["fades where headings add whole lines", 15, "heading 0-1, heading 2-3, heading 4-5", [220, true]],
    ["is whole when it has no toggle", 10, "heading 0-1", [227, false]],
  ])("%s", async (_, count, marks, expected) => {
    await renderWithHosts(<MessageCell message={sampleMessage(lines(count), { marks: marksOf(marks) })} />);
    // The fade is a mask, so any value but "none" means that it is drawn.
    const { maskImage } = getComputedStyle(page.getByTestId("message-body-clip").element());
    expect([heightOfBody(), maskImage !== "none"]).toEqual(expected);
  });

  test.each([
    [true, "Show less"],
    [false, "Show more"],
  ])("is still unfolded when it comes back only as a panel (%s)", async (derivedPanel, label) => {
    const cell = <MessageCell message={sampleMessage(lines(15), { merge })} derivedPanel={derivedPanel} />;
    const screen = await renderWithHosts(cell);
    await toggle.click();
    // Unmounts the cell, so whatever it kept in its own state is gone when it is drawn again.
    await screen.rerender(<div />);
    await screen.rerender(cell);
    // A panel remembers that it was unfolded; an ordinary cell starts folded again.
    await expect.element(toggle).toHaveTextContent(label);
  });
});

test("a combined message draws its blocks and lights up one source across them", async () => {
  // Three blocks from two sources: the second source has a blank line in it and so covers the last
  // two blocks.
  const message = sampleMessage("one\n\ntwo\n\nthree", { merge });
  await renderWithHosts(
    <MergeHighlightContext value={{ messageId: message.id, sources: ["one", "two\n\nthree"], index: 1 }}>
      <MessageCell message={message} derivedPanel />
    </MergeHighlightContext>,
  );
  await expect.element(page.getByTestId("merge-provenance")).toHaveTextContent("Merged2 messages");
  // Rules stand between blocks, so three blocks have two.
  expect(page.getByTestId("merge-block-separator").elements()).toHaveLength(2);
  const lit = page.getByTestId("merged-source-highlight").elements();
  // The highlight can't cross from one paragraph to another, so it is drawn as two marks.
  expect(lit.map((run) => run.textContent)).toEqual(["two", "three"]);
});

// The first row does nothing and waits for the highlight to run out; the second ends it by the
// pointer press.
test.each([
  ["by itself", () => {}],
  ["at a touch", () => bubble.click()],
])("a highlight ends %s", async (_, act) => {
  const onHighlightEnd = vi.fn();
  await renderWithHosts(<MessageCell message={reply} highlighted onHighlightEnd={onHighlightEnd} />);
  await act();
  await expect.poll(() => onHighlightEnd).toHaveBeenCalledWith(reply.id);
});

test("a caption in two lines hides nothing of the quote under it", async () => {
  const caption = "The stamp on the ticket, which has to be shown at the border";
  // Adds the caption to a message with a quote, because both want the room at the bubble's top.
  await renderWithHosts(hosted({ ...reply, assets: [sampleAsset({ caption })] }));
  const edge = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect();
  await expect.element(page.getByText(caption)).toBeVisible();
  // Compares edges on the screen: the cloud's bottom may touch the quote's top but not pass it.
  expect(edge("attachment-caption-badge").bottom).toBeLessThanOrEqual(edge("reply-quote").top);
});

test("no word pushes a bubble beyond its share of the canvas", async () => {
  // Without a break point, and used in both the text and the quote, so either could widen the
  // bubble.
  const word = "x".repeat(120);
  const message = sampleMessage(word, { continuation: sampleQuote("continuation", word) });
  await renderWithHosts(<MessageCell message={message} canvasWidth={324} />);
  // That is 252 less 11, or 241 pixels. `scrollWidth` also counts content that overflows, so a
  // word that merely sticks out would fail too.
  expect(bubble.element().scrollWidth).toBe(300 * 0.84 - 11);
});

test("an equal message under the same host isn't drawn again", async () => {
  const host = spyActionsHost();
  const screen = await renderWithHosts(hosted(reply, host));
  // The counter runs on across tests, so the test compares with the value at this point and not
  // with zero.
  const drawn = renderCounts.get("message_cell") ?? 0;
  // The clone is a new object with equal content, so a comparison by reference would draw it
  // again. The host stays the same because a changed context redraws a cell in spite of its memo.
  await screen.rerender(hosted(structuredClone(reply), host));
  expect(renderCounts.get("message_cell")).toBe(drawn);
  await screen.rerender(hosted({ ...reply, text: "The letter." }, host));
  expect(renderCounts.get("message_cell")).toBe(drawn + 1);
});
