/*
 * Tests the guide against a test database with held timers, so that pauses pass only when a test
 * asks for output. `openGuide` stores a guide and records requested lines, rename requests and
 * routes in one log, in the order they happen; `newOutput` moves time on and empties that log. The
 * later tests check which conversation a guide takes, and that its lines match the real message
 * menu in each language.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { menuEntries } from "@/conversation/cell/menuEntries";
import type { MenuAction } from "@/design/menus/menuAction";
import { diagnostics } from "@/diagnostics/diagnostics";
import { MESSAGE_ACTIONS, type MessageActionId } from "@/message/actions";
import { storedValues } from "@/platform/fakes/keyValue";
import {
  readGuide,
  readOnboardingDone,
  writeGuide,
  writeOnboardingDone,
} from "@/shell/firstLaunch/preferences";
import { stringsForLanguageTag } from "@/strings/language";
import { loadTable } from "@/strings/loadedTables";
import { LANGUAGE_IDS } from "@/strings/preferences";
import { openTestDatabase } from "@/testing/database";
import { createHeldTimers } from "@/testing/heldTimers";
import { guideConversation } from "./guideConversation";
import type { GuideLine } from "./guideSteps";
import { runGuide } from "./runGuide";

// The factory gives the same module that `storedValues` comes from, so clearing that map before
// each test also clears what the preferences have stored.
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

beforeEach(() => storedValues.clear());

/** A new guide's conversation. `newOutput` gives the lines and requests since it was last asked. */
async function openGuide(step = "start") {
  // The order matters: `guideConversation` stores the step "start" and clears the said lines, and
  // the write after it puts the requested step in place.
  const { db } = await openTestDatabase();
  const { timers, wait } = createHeldTimers();
  const conversationId = await guideConversation(db.conversations);
  writeGuide({ conversationId, step });
  const log: string[] = [];
  // A line is logged when its text is asked for, before it is posted, and its key serves as the
  // text. Steps aren't logged, because the tests read them from storage.
  const screen = {
    textOf(line: string) {
      log.push(line);
      return line;
    },
    onStep() {},
    onRename: () => void log.push("rename"),
    leaveTo: (path: string) => void log.push(path),
  };
  return {
    db,
    conversationId,
    run: () => runGuide(db, conversationId, screen, timers),
    send: async (link = {}) => (await db.sendMessage({ conversationId, text: "Mine", ...link })).id,
    // The default minute is far longer than a step's pauses of 1300 ms and the 1800 ms before
    // leaving, so an empty answer means that the guide is really waiting.
    async newOutput(afterMs = 60_000) {
      await wait(afterMs);
      return log.splice(0).join(" ");
    },
  };
}

// The greeting comes without a pause and the second line after 1300 ms, so at 1299 ms the guide is
// still in its opening. The message sent then waits in the runner's queue and is answered after
// "guideHow".
test("each step waits for its own action, also one that is done while the guide still speaks", async () => {
  const { db, conversationId, run, send, newOutput } = await openGuide();
  run();
  expect(await newOutput(1299)).toBe("guideHello");
  const first = await send();
  await send();
  expect(await newOutput()).toBe("guideHow guideFirstOk guideReply");

  // A pin is not what "await-reply" waits for, so it changes nothing. It isn't remembered either:
  // "await-mark" later needs a mark of its own.
  await db.marks.setMessageMark(first, "pin", true);
  expect(await newOutput()).toBe("");
  await send({ replyToMessageId: first });
  await send({ continueFromMessageId: first });
  expect(await newOutput()).toBe("guideReplyOk guideContinue guideContinueOk guideMark");

  // The favourite moves the guide on. Pinning the conversation gives it no title, so it must not
  // pass for the rename that the next step waits for.
  await db.marks.setMessageMark(first, "favorite", true);
  await db.conversations.pinConversation(conversationId);
  expect(await newOutput()).toBe("guideMarkOk guideRename rename");
  await db.conversations.renameConversation(conversationId, "Ideas");
  // The step and the end of the first launch are stored before the closing line is spoken, so both
  // are already there with no time passed.
  expect([await newOutput(0), readGuide()?.step, readOnboardingDone()]).toEqual(["", "done", true]);
  // The closing line comes after 1300 ms and the route 1800 ms later, 3100 ms in all: at 3099 only
  // the line is out, and one more millisecond leads away.
  expect(await newOutput(3099)).toBe("guideDone");
  expect(await newOutput(1)).toBe("/onboarding-storage");
});

test("a guide that is left says no more, and repeats no line when it is opened again", async () => {
  const { run, send, newOutput } = await openGuide();
  // Each round is one visit that ends with `stop`. The greeting needs no wait; the others get
  // exactly one pause of 1300 ms, so a second line, due at 2600 ms, is cut off. The last round
  // resumes at "await-reply", where starting says nothing.
  for (const [expected, act] of [["guideHello"], ["guideHow"], ["guideFirstOk", send], [""]] as const) {
    const guide = run();
    await act?.();
    expect(await newOutput(expected === "guideHello" ? 0 : 1300)).toBe(expected);
    guide.stop();
    expect(await newOutput()).toBe("");
  }
  expect(readGuide()?.step).toBe("await-reply");
});

// Both skips queue behind the opening lines. The first moves to "done" and posts the summary; the
// second finds "done" and does nothing. The flag must be written before `run`, which picks the
// exit as it starts.
test("a skip waits for the step's lines, counts once, and leads home when the first launch was over", async () => {
  writeOnboardingDone(true);
  const { run, newOutput } = await openGuide();
  const guide = run();
  void guide.skip();
  void guide.skip();
  expect(await newOutput()).toBe("guideHello guideHow guideSummary /");
});

test("a line that can't be posted is reported, and the guide goes on", async () => {
  const report = vi.spyOn(diagnostics, "report").mockImplementation(() => {});
  const { db, conversationId, run, newOutput } = await openGuide();
  // Posting into an archived conversation fails, once for each of the two opening lines, and the
  // step still moves on.
  await db.conversations.archiveConversation(conversationId);
  run();
  await newOutput();
  expect(report.mock.calls.map(([code]) => code)).toEqual(Array(2).fill("onboarding_guide_failed"));
  expect(readGuide()?.step).toBe("await-first");
  report.mockRestore();
});

test.each([
  { step: "await-reply", done: false, deleted: false, reused: true },
  { step: "await-reply", done: true, deleted: false, reused: true },
  { step: "await-reply", done: false, deleted: true, reused: false },
  { step: "done", done: true, deleted: false, reused: false },
])(
  "the stored conversation is taken again, or one new one made: %j",
  async ({ step, done, deleted, reused }) => {
    const { db, conversationId } = await openGuide(step);
    writeOnboardingDone(done);
    if (deleted) await db.deleteConversations({ conversationIds: [conversationId] });
    // Both calls start before either has ended, so they must share one result even where a new
    // conversation is made.
    const [id, again] = await Promise.all([
      guideConversation(db.conversations),
      guideConversation(db.conversations),
    ]);
    expect([id === conversationId, again]).toEqual([reused, id]);
    expect(readGuide()).toEqual({ conversationId: id, step: reused ? step : "start" });
  },
);

const NAMED_ACTIONS: [GuideLine, MessageActionId[]][] = [
  ["guideReply", ["reply"]],
  ["guideContinue", ["continue"]],
  ["guideMark", ["pin", "favorite"]],
  ["guideMarkOk", ["selectText"]],
  ["guideSummary", ["reply", "continue", "merge", "pin", "favorite", "selectText"]],
];

/** The titles of the entries that lead to an action. */
function wayTo(action: MessageActionId, entries: readonly MenuAction[]): string[] | null {
  // Searches depth first. A hit gives an empty rest, which is still truthy, so the title is kept;
  // a miss gives null. An action "Pin" inside a submenu "More" yields ["More", "Pin"].
  for (const { id, title, subactions = [] } of entries) {
    const rest = id === action ? [] : wayTo(action, subactions);
    if (rest) return [title, ...rest];
  }
  return null;
}

// The titles are joined with ".*", so a line must name the submenu before the entry, with any
// words between them. Entries with an empty title are left out of the pattern.
test.each(LANGUAGE_IDS)("in %s the lines name the way through a message's menu", async (language) => {
  await loadTable(language);
  const strings = stringsForLanguageTag(language);
  const menu = menuEntries(MESSAGE_ACTIONS, strings);
  for (const [line, actions] of NAMED_ACTIONS)
    for (const action of actions)
      expect(strings[line]).toMatch(new RegExp(wayTo(action, menu)?.filter(Boolean).join(".*") ?? "none"));
});
