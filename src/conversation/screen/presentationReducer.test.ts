/*
 * Runs lists of actions from a starting view and compares the view that comes out. `after` folds
 * the actions from left to right, and the small builders fill in the fields that a case doesn't
 * care about. Many cases start from the shared `deep`, so the reducer must build new objects and
 * never change one in place. `toBe` stands where the very same object has to come back,
 * `toMatchObject` where only some fields matter.
 */
import { expect, test } from "vitest";
import {
  type ConversationPresentation,
  consumesBack,
  focusHasParent,
  sessionFocusTarget,
  TIMELINE,
  viewportPresentation,
} from "./presentation";
import { type PresentationAction, presentationReducer } from "./presentationReducer";

const after = (from: ConversationPresentation, ...actions: PresentationAction[]) =>
  actions.reduce(presentationReducer, from);
const reply = (
  originId: string,
  more: { path?: string[]; highlightId?: string } = {},
): PresentationAction => ({ type: "open-reply-focus", originId, intent: "action", ...more });
const proceed = (currentId: string): PresentationAction => ({
  type: "open-continue-focus",
  currentId,
  intent: "action",
  highlightId: "H",
});
const stepSent = (fromId: string): PresentationAction => ({ type: "step-sent", fromId, currentId: "Q" });
const back: PresentationAction = { type: "back" };
const edit: PresentationAction = { type: "edit-started", messageId: "E" };
const expand: PresentationAction = { type: "expand" };
const select: PresentationAction = { type: "begin-merge-selection" };

/**
 * Opened straight from the timeline, so `returnTo` is null and C is both the reply target and the
 * previewed message.
 */
const deep = after(TIMELINE, reply("C", { path: ["A", "B", "C"], highlightId: "H" }));

test("a path of three takes three steps back to the timeline", () => {
  expect(after(deep, back)).toMatchObject({
    stack: ["A", "B"],
    replyTargetId: "B",
    anchorId: "C",
    highlightId: null,
    intent: "browse",
  });
  // One step back leaves [A, B], two leave [A]. That last origin has no parent, yet it still takes
  // a Back, as the timeline comes after it.
  expect([focusHasParent(after(deep, back)), focusHasParent(after(deep, back, back))]).toEqual([true, false]);
  expect(consumesBack(after(deep, back, back))).toBe(true);
  expect(after(deep, back, back, { type: "focus-gone" })).toEqual(TIMELINE);
});

// An origin that is already in the stack cuts it there, a new one is added at the end, and the
// current target keeps stack and highlight. In the last row the path ends at B instead of X, so it
// is ignored.
test.each<[ConversationPresentation, PresentationAction, object]>([
  [deep, reply("B"), { stack: ["A", "B"], highlightId: null }],
  [deep, reply("D"), { stack: ["A", "B", "C", "D"], replyTargetId: "D", previewMessageId: "C" }],
  [deep, reply("C"), { stack: ["A", "B", "C"], highlightId: "H" }],
  [after(deep, back), reply("B"), { anchorId: "C", intent: "action" }],
  [after(deep, back), reply("A"), { anchorId: null }],
  [TIMELINE, reply("X", { path: ["A", "B"] }), { stack: ["X"], previewMessageId: "X", returnTo: null }],
])("opening a reply focus (%#)", (from, action, expected) => {
  expect(after(from, action)).toMatchObject(expected);
});

test("a focus of the other kind is returned to where it was left, and closing skips it", () => {
  // P and Q are of the same kind, so Q takes over the `returnTo` of P: it leads to `deep`, left at
  // P, and not to P itself.
  const continued = after(deep, proceed("P"), proceed("Q"));
  expect(continued).toMatchObject({
    currentId: "Q",
    previewMessageId: "C",
    returnTo: { ...deep, anchorId: "P" },
  });
  expect(after(continued, reply("X"), back)).toEqual({
    ...continued,
    highlightId: null,
    anchorId: "X",
    intent: "browse",
  });
  expect(after(continued, reply("X"), { type: "close-focus" })).toBe(TIMELINE);
});

test("a thought stands at the step that was sent from it, also under the views over it", () => {
  // From the bottom: the thought at P, a reply focus on A, an edit. The first Back takes off the
  // edit, the second leaves A for the thought, which by then stands at Q.
  const covered = after(TIMELINE, proceed("P"), reply("A"), edit);
  expect(after(covered, stepSent("P"), back, back)).toMatchObject({ kind: "continue-focus", currentId: "Q" });
  expect(after(covered, stepSent("A"))).toBe(covered);
});

test("layers come off one by one, and the focus beneath them stays in step", () => {
  // The expanded composer holds the edit, and the edit holds the focus, so the sent step has to
  // pass through two parents to reach P.
  const layered = after(TIMELINE, proceed("P"), edit, expand, stepSent("P"));
  expect(sessionFocusTarget(layered)).toEqual({ kind: "continue", messageId: "Q" });
  expect(after(layered, back)).toBe(viewportPresentation(layered));
  expect(after(layered, { type: "collapse" })).toMatchObject({ kind: "edit-focus", messageId: "E" });
  expect(after(layered, { type: "edit-ended" })).toMatchObject({ kind: "continue-focus", highlightId: null });
  expect(after(deep, edit, { type: "highlight-consumed", messageId: "H" }, back)).toEqual({
    ...deep,
    highlightId: null,
    anchorId: "E",
  });
});

test("a selection leads back to the view that it began in, unless the answered message was deleted", () => {
  const continued = after(deep, proceed("P"));
  const end = (from: ConversationPresentation, messageId: string) =>
    after(from, select, { type: "message-deleted", messageId }, { type: "end-merge-selection" });
  expect(end(continued, "P")).toBe(continued);
  // A is in the stack of `deep`, and C is the target of the view that `continued` returns to, so
  // both selections end at the timeline.
  expect([end(deep, "A"), end(continued, "C")]).toEqual([TIMELINE, TIMELINE]);
  expect(after(deep, { type: "message-deleted", messageId: "C" })).toBe(deep);
});

// Identity matters here, not only equal content: each case must return the object that it was
// given.
test.each<[PresentationAction[], PresentationAction]>([
  [[], back],
  [[], { type: "collapse" }],
  [[expand], edit],
  [[expand], { type: "edit-ended" }],
  [[edit], edit],
  [[edit], select],
  [[edit], reply("A")],
  [[select], expand],
  [[reply("A"), edit], { type: "close-focus" }],
  [[reply("A", { highlightId: "H" })], { type: "highlight-consumed", messageId: "A" }],
  [[proceed("P"), select], stepSent("P")],
])("an action that doesn't apply gives the same presentation (%#)", (steps, action) => {
  const presentation = after(TIMELINE, ...steps);
  expect(presentationReducer(presentation, action)).toBe(presentation);
});
