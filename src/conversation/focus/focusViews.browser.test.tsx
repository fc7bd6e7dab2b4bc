/*
 * Renders the reply view and the continued thought in a real browser on a test database, because
 * much of what is checked is scroll offsets and rectangles. `setUp` opens a conversation with one
 * origin message, and `showReplies` and `showThought` fill it before they render, so a view's
 * first load finds its messages there. Later messages go through the same notebook and must reach
 * the view by its own events. Layout settles over several frames, so positions are mostly polled
 * or read after a short wait.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { renderHook } from "vitest-browser-react";
import type { DatabaseClient } from "@/repositories/client";
import { openTestConversation } from "@/testing/conversation";
import { frames } from "@/testing/frames";
import { renderWithHosts } from "@/testing/render";
import { WithDatabase } from "@/testing/WithDatabase";
import { ContinueFocus, type ContinueFocusProps } from "./ContinueFocus";
import { FocusCountReportContext, FocusDockInsetContext } from "./contexts";
import { ReplyFocus, type ReplyFocusProps } from "./ReplyFocus";
import { useFocusPreview } from "./useFocusPreview";

/**
 * Handed to the view as its dock inset; no dock is drawn, so the gap to it is worked out from this
 * number.
 */
const DOCK = 80;

async function setUp() {
  const notebook = await openTestConversation();
  const { conversationId } = notebook;
  const handlers = { onBack: vi.fn(), onClose: vi.fn(), onGone: vi.fn(), onHighlightEnd: vi.fn() };
  // Neither a highlight nor an anchor by default; a test that opens at a certain message overrides
  // `highlightId`.
  const view = { conversationId, highlightId: null, anchorId: null, ...handlers };
  return { ...notebook, view, origin: await notebook.send("origin") };
}

/**
 * `props` is a function because the ids of the replies exist only after they have been sent.
 * `replaced` swaps single relation methods and leaves the rest of the database as it is.
 */
async function showReplies(
  count: number,
  props: (replyIds: string[]) => Partial<ReplyFocusProps> = () => ({}),
  replaced: Partial<DatabaseClient["relations"]> = {},
) {
  const notebook = await setUp();
  const { db, view, origin } = notebook;
  const ids: string[] = [];
  // Sent one after another, so that `ids[n]` is the reply with the text `reply n+1`.
  while (ids.length < count) ids.push((await notebook.reply(origin, `reply ${ids.length + 1}`)).id);
  const reportCount = vi.fn();
  await renderWithHosts(
    <WithDatabase db={{ ...db, relations: { ...db.relations, ...replaced } }}>
      <FocusCountReportContext value={reportCount}>
        <FocusDockInsetContext value={DOCK}>
          <ReplyFocus {...view} originMessageId={origin.id} parentKind={null} {...props(ids)} />
        </FocusDockInsetContext>
      </FocusCountReportContext>
    </WithDatabase>,
  );
  return { ...notebook, reportCount };
}

const list = () => page.getByTestId("relation-focus-list").element();
/**
 * Zero at the very end. Rounded, as `scrollTop` can be a fraction where the two heights are whole
 * numbers.
 */
const distanceFromEnd = () => Math.round(list().scrollHeight - list().clientHeight - list().scrollTop);

test("the replies open at their end and follow a new one; the preview comes without moving them", async () => {
  const preview = <div style={{ height: 120 }}>preview</div>;
  const { reply, origin, reportCount } = await showReplies(30, () => ({ preview }));
  await expect.element(page.getByTestId("focus-target-preview")).toBeVisible();
  // The preview is already open here, so the list has reached its end in spite of it.
  expect(distanceFromEnd()).toBe(0);
  const height = list().scrollHeight;
  await page.getByRole("button", { name: "Collapse preview" }).click();
  await expect.element(page.getByTestId("focus-target-preview")).not.toBeInTheDocument();
  // An equal height shows that the preview takes no room in the list; otherwise closing it would
  // shift the replies.
  expect(list().scrollHeight).toBe(height);

  list().scrollTo({ top: 0 });
  // The toggle goes once the lead is in view again. Waiting for that makes sure that the scroll to
  // the top has been handled before the new reply arrives.
  await expect.element(page.getByTestId("focus-preview-toggle")).not.toBeInTheDocument();
  await reply(origin, "newest");
  await expect.element(page.getByRole("article", { name: /^Reply 31 of 31: / })).toBeInTheDocument();
  // The reader was at the top, so only a scroll made for the new reply can bring this back to
  // zero.
  await expect.poll(distanceFromEnd).toBe(0);
  expect(reportCount).toHaveBeenLastCalledWith("31 replies");
});

test("a highlighted reply ends a small gap above the dock, and the end doesn't pull it away", async () => {
  // Index 24 is reply 25 of 45, which lies far enough from both ends that neither could pass for
  // the anchor.
  await showReplies(45, (ids) => ({ highlightId: ids[24] }));
  const row = page.getByRole("article", { name: /^Reply 25 of 45: / });
  const gap = () =>
    list().getBoundingClientRect().bottom - DOCK - row.element().getBoundingClientRect().bottom;
  // A precision of -0.5 allows a difference of less than 10^0.5 / 2, about 1.6 pixels, which
  // leaves room for fractions in the layout.
  await expect.poll(gap).toBeCloseTo(8, -0.5);
  // Twenty replies follow the highlighted one, so a list pulled to its end would give about zero
  // here.
  expect(distanceFromEnd()).toBeGreaterThan(500);
});

test("one reads on where a page of replies or a folded text has ended", async () => {
  // Sixty replies are more than the page of 50, so the button for the other ten is there.
  const { reply, origin } = await showReplies(60);
  await expect.poll(distanceFromEnd).toBe(0);
  const top = list().scrollTop;
  await page.getByRole("button", { name: "Show more replies" }).click();
  await expect.element(page.getByRole("article", { name: /^Reply 60 of 60: / })).toBeInTheDocument();
  // Gives a late scroll the time to happen; without the wait, the unchanged offset would prove
  // little.
  await frames(2);
  expect(list().scrollTop).toBe(top);

  // Long enough to be folded, and taller than the viewport once unfolded, so its top is what must
  // be shown.
  await reply(origin, "word ".repeat(900));
  const row = page.getByRole("article", { name: /^Reply 61 of 61: / });
  await row.getByRole("button", { name: "Show more" }).click();
  const header = () => page.getByTestId("thought-focus-header").element().getBoundingClientRect().bottom;
  // Sixteen pixels below the header: the reading starts at the message's first line and not at its
  // end.
  await expect.poll(() => row.element().getBoundingClientRect().top - header()).toBeCloseTo(16, -0.5);
});

test("a failed load offers another try, and an origin that isn't there is reported once", async () => {
  // The first read fails and later ones answer null, which the view takes for an origin that is
  // gone.
  const getReplyFocus = vi.fn().mockRejectedValueOnce(new Error("disk")).mockResolvedValue(null);
  const { view, reportCount } = await showReplies(0, () => ({ parentKind: "continue" }), { getReplyFocus });
  await expect.element(page.getByText("Couldn’t load this.")).toBeVisible();
  await expect.element(page.getByRole("button", { name: "Back to the thought" })).toBeVisible();
  await page.getByRole("button", { name: "Try again" }).click();
  await expect.poll(() => view.onGone).toHaveBeenCalledOnce();
  // Falsy reports are let through; what must not appear is a count for replies that were never
  // loaded.
  expect(reportCount.mock.calls.flat().filter(Boolean)).toEqual([]);
});

async function showThought(count: number, props: (stepIds: string[]) => Partial<ContinueFocusProps>) {
  const notebook = await setUp();
  const { db, view, origin, carryOn } = notebook;
  const steps = [origin];
  // Each step carries on the one before, so the steps form a chain, with the origin as step 1.
  while (steps.length < count) steps.push(await carryOn(steps.at(-1) ?? origin));
  const ids = steps.map(({ id }) => id);
  // `more` is spread last, so a rerender can override the props that the test began with.
  const ui = (more: Partial<ContinueFocusProps> = {}) => (
    <WithDatabase db={db}>
      <ContinueFocus {...view} currentId={ids.at(-1) ?? ""} {...props(ids)} {...more} />
    </WithDatabase>
  );
  const { rerender } = await renderWithHosts(ui());
  return { ...notebook, steps, show: (more: Partial<ContinueFocusProps>) => rerender(ui(more)) };
}

test("a thought reads back to the step that it opens at, and keeps to it", async () => {
  // The first of 120 steps is far back from the current one, so the view has to read several steps
  // back before it can open there.
  const { steps, carryOn, origin, show } = await showThought(120, ([first = null]) => ({
    highlightId: first,
  }));
  await expect.element(page.getByRole("article", { name: /^Step 1 of 120: / })).toBeInViewport();
  const added = await carryOn(steps.at(-1) ?? origin);
  // The parent moves on to the new step and drops the highlight, after which the view must show
  // the current step.
  await show({ highlightId: null, currentId: added.id });
  await expect.element(page.getByRole("article", { name: /^Step 121 of 121, current: / })).toBeInViewport();
});

test("a thought of 52 steps shows 51 and those that follow; a deleted step keeps its number but isn't counted", async () => {
  const onLeadChange = vi.fn();
  const { origin, steps, remove, carryOn, show } = await showThought(52, () => ({ onLeadChange }));
  await expect.element(page.getByText("Earlier steps are not shown")).toBeInTheDocument();
  // The origin is the one left out, so `steps[1]` is numbered 1 and the last step 51.
  await expect.element(page.getByRole("article", { name: /^Step 51 of 51, current: / })).toBeInTheDocument();
  const added = await carryOn(steps.at(-1) ?? origin);
  await show({ currentId: added.id });
  // The new step is added to the 51 without dropping the earliest, hence 52.
  await expect.element(page.getByRole("article", { name: /^Step 52 of 52, current: / })).toBeInTheDocument();

  // `steps[2]` is shown as step 2, as the hidden origin has no number. Its place stays in the
  // total of 52, while the heading counts the 51 that are left.
  await remove(steps[2] ?? origin);
  await expect.element(page.getByText("Step 2 of 52: original message unavailable")).toBeInTheDocument();
  await expect.element(page.getByRole("heading", { name: "Continued thought · 51" })).toBeInTheDocument();
  // One call in all: neither the new step nor the deletion changes the first step shown.
  expect(onLeadChange.mock.calls).toEqual([[steps[1]?.id]]);

  const step = (name: string) => page.getByText(name, { exact: true }).element().getBoundingClientRect().top;
  const list = page.getByTestId("continue-focus-list").element();
  list.scrollTo({ top: 0 });
  // The rows still rise into their places at first.
  await Promise.all(list.getAnimations({ subtree: true }).map(({ finished }) => finished));
  // Loading the origin above turns step 2 of 52 into step 3 of 53, so the same row is looked up by
  // its new name below.
  const top = step("Step 2 of 52: original message unavailable");
  await page.getByRole("button", { name: "Earlier steps are not shown" }).click();
  await expect.element(page.getByText("Step 3 of 53: original message unavailable")).toBeInTheDocument();
  await frames(2);
  // The row may move by less than two pixels, although a whole step has come in above it.
  expect(Math.abs(step("Step 3 of 53: original message unavailable") - top)).toBeLessThan(2);
  expect(page.getByRole("button", { name: "Earlier steps are not shown" }).query()).toBeNull();
});

test("the preview follows its message through an edit and a deletion", async () => {
  const { db, origin, remove } = await setUp();
  const { result } = await renderHook(() => useFocusPreview(origin.id), {
    wrapper: ({ children }) => <WithDatabase db={db}>{children}</WithDatabase>,
  });
  await expect.poll(() => result.current).toMatchObject({ text: "origin" });
  await db.editMessage({ messageId: origin.id, text: "changed" });
  await expect.poll(() => result.current).toMatchObject({ text: "changed" });
  await remove(origin);
  // Null and not "loading": a deleted message is an answer, and the header can tell the two apart.
  await expect.poll(() => result.current).toBeNull();
});
