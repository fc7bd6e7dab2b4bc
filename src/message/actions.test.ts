/*
 * Pins down which actions a message offers and in what order, and how its text becomes a calendar
 * event. The lists are compared as joined names, so a reordered rule fails here as much as a
 * missing one. The calendar cases pass in an adapter of their own, so no system calendar is
 * involved.
 */
import { describe, expect, test, vi } from "vitest";
import { sampleAsset, sampleMessage, sampleQuote } from "@/testing/sampleMessages";
import { type ActionSubject, getMessageActions, getUserMessageActions } from "./actions";
import { type CalendarAdapter, createSystemCalendarEvent } from "./calendarEvent";
import { writeIntegrationEnabled } from "./integrations";

/**
 * Carries a reply, a continuation and a merge at once, so that all three undo actions can appear
 * in one list.
 */
const connected = sampleMessage("text", {
  relation: sampleQuote("reply", "a"),
  continuation: sampleQuote("continuation", "b"),
  merge: { mergeId: "m", mode: "collapse", sourceCount: 2 },
});

/**
 * With these marks `favorite` and `unpin` are offered, while `unfavorite` and `pin` are not.
 */
function withEverythingAllowed(message: ActionSubject) {
  const marks = { favorite: false, pin: true };
  return getMessageActions(message, { canModify: true, canMove: true, canMerge: true }, marks, {
    share: true,
    calendar: true,
  });
}

const names = (actions: ReturnType<typeof getMessageActions>) =>
  actions.map(({ action }) => action).join(" ");

test.each([
  [
    "an own message",
    connected,
    "copy selectText reply continue merge undoReply undoContinuation undoCombine edit favorite move unpin share calendar delete",
  ],
  [
    "a combined one whose originals were deleted",
    sampleMessage("text", {
      merge: { mergeId: "m", mode: "collapse", sourceCount: 2, originalsGone: true },
    }),
    "copy selectText reply continue merge edit favorite move unpin share calendar delete",
  ],
  ["another's", { ...connected, isOwn: false }, "copy selectText reply favorite unpin share calendar"],
  ["a deleted one", { ...connected, isDeleted: true }, "copy reply favorite unpin share calendar"],
  [
    "attachments alone",
    sampleMessage("", { assets: [sampleAsset()] }),
    "reply continue merge edit favorite move unpin delete",
  ],
  ["one whose attachment is gone", sampleMessage(""), "reply continue merge edit favorite move unpin delete"],
])("the actions of %s", (_, message, expected) => {
  expect(names(withEverythingAllowed(message))).toBe(expected);
});

// `toBe` compares identity: the texts differ, but the same action names lead to the one stored
// array.
test("messages in the same situation share one list", () => {
  expect(withEverythingAllowed(sampleMessage("a"))).toBe(withEverythingAllowed(sampleMessage("b")));
});

test("a switch that is turned off takes its action away, even when it can't be stored", () => {
  // Without `canModify` the reply and all changes to the message go, whatever the other two flags
  // say. No marks are passed either, and an unknown mark offers neither its setting nor its
  // removal.
  const readOnly = { canModify: false, canMove: true, canMerge: true };
  expect(names(getUserMessageActions(connected, readOnly))).toBe("copy selectText share");
  writeIntegrationEnabled("share", false);
  expect(names(getUserMessageActions(connected, readOnly))).toBe("copy selectText");
});

describe("a calendar event", () => {
  // The emoji takes two UTF-16 units, so 3999 letters and the emoji make 4001. A plain cut at 4000
  // would leave half of it, hence 3999 are kept. In the first row the leading blank doesn't count
  // towards the 4000.
  test.each([
    ["a long text is cut", ` ${"a".repeat(4001)}`, { notes: "a".repeat(4000) }],
    ["never inside an emoji", `${"a".repeat(3999)}🌿`, { notes: "a".repeat(3999) }],
    ["blanks give no notes", " \n ", {}],
  ])("%s", async (_, text, event) => {
    const createCalendarEvent = vi.fn(async () => "handed-off" as const);
    const adapter = { available: () => true, load: async () => ({ createCalendarEvent }) };
    expect(await createSystemCalendarEvent(text, adapter)).toBe("handed-off");
    // The strict comparison tells an absent `notes` from one that is undefined, which matters for
    // the blank text.
    expect(createCalendarEvent.mock.calls).toStrictEqual([[event]]);
  });

  test.each([
    [false, "unsupported"],
    [true, "failed"],
  ])("reports trouble as an outcome (available: %s)", async (available, outcome) => {
    // Loading rejects in both rows, so "unsupported" shows that availability decides first. Either
    // way the promise resolves with an outcome instead of throwing.
    const adapter: CalendarAdapter = { available: () => available, load: () => Promise.reject(new Error()) };
    expect(await createSystemCalendarEvent("text", adapter)).toBe(outcome);
  });
});
