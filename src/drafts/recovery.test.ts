/*
 * Plays typing, sending, editing and texts beside the composer on a page that then dies, and
 * checks what the next page finds. Each test gets a fresh notebook, shared through `notebook` and
 * `page`, and `page.line` delays or fails single database commands. The database and the journal
 * outlive the page, so a start has to settle which of them holds the newer text and leave every
 * text in one place. The last test mixes these steps at random over many crashes.
 */
import { beforeEach, expect, test } from "vitest";
import { openTestDatabase } from "@/testing/database";
import { type DraftNotebook, type DraftPage, openDraftNotebook } from "@/testing/draftPage";
import { marksOf } from "@/testing/marks";
import { createRandom } from "@/testing/random";
import { openComposerDraftStore } from "./openDraftStore";
import { typedCaption } from "./sideText";
import type { SideText } from "./types";

let notebook: DraftNotebook;
let page: DraftPage;
beforeEach(async () => {
  notebook = await openDraftNotebook();
  page = await notebook.openReadyPage();
});

/**
 * Doesn't assign `page`, which still means the old one afterwards. A test that goes on typing has
 * to open and assign its next page itself.
 */
const afterRestart = async () => (await notebook.openReadyPage()).shown();

// At 100 ms a letter, 48 of 50 allows the journal to miss the last two letters, and 35 allows the
// database to miss fifteen. A write that waited for a pause in the typing would never happen here,
// as each letter would put it off again.
test.each([
  ["journal", "upsertDraft", 48],
  ["database", "", 35],
])("typing without a pause reaches the %s", async (place, failing, least) => {
  page.line.failing.add(failing);
  for (let length = 1; length <= 50; length++) {
    page.session.setText("x".repeat(length));
    await page.wait(100);
  }
  // Without its records the next page can only have the text from the database row.
  if (place === "database") notebook.records.clear();
  expect((await afterRestart()).text.length).toBeGreaterThanOrEqual(least);
  expect(await notebook.storedDraft()).not.toBeNull();
  expect(notebook.records.size).toBe(0);
});

// The empty text matters as much as the other: "earlier" is already stored, so a record that left
// an emptied draft out would bring it back. With the delay of 10 ms the write hasn't run when the
// page dies, and what counts is what `flushAll` did before its first wait.
test.each(["last word", ""])("a page that dies right after flushAll has lost nothing of %j", async (text) => {
  page.session.setText("earlier");
  await page.wait(350);
  page.line.runDelayMs = 10;
  page.session.setText(text);
  void page.store.flushAll();
  expect((await afterRestart()).text).toBe(text);
});

test("a write that is stamped after the journal doesn't hide the newer text in it", async () => {
  Object.assign(page.line, { runDelayMs: 400, answerDelayMs: 400 });
  page.session.setText("a");
  await page.wait(360);
  page.session.setText("ab");
  await page.wait(400);
  // The row got "a" only after "ab" had been typed, so its time is the later one although its text
  // is older. That is what `writing` in the record is for: by the times alone "ab" would lose.
  expect((await notebook.storedDraft())?.text).toBe("a");
  expect((await afterRestart()).text).toBe("ab");
});

test("text survives restarts for as long as it can't be written or replayed", async () => {
  page.line.failing.add("upsertDraft");
  page.session.setText("precious");
  await page.wait(5_000);
  // `hydrate` reads both rows with one `Promise.all`, so a failing `getEditSession` is enough to
  // make it fail as a whole. The record has to stay in the journal through this start and through
  // the next, which can read but not write.
  expect((await notebook.openReadyPage(["getEditSession"])).shown().hydration).toBe("failed");
  expect((await notebook.openReadyPage(["upsertDraft"])).shown()).toMatchObject({
    text: "precious",
    persistence: "failed",
  });
  await afterRestart();
  expect((await notebook.storedDraft())?.text).toBe("precious");
});

test.each([
  ["the database", ""],
  ["the journal", "upsertDraft"],
])(
  "what is typed before a draft could be read from %s stands behind it after a crash, whatever the clock says",
  async (_, failing) => {
    page.line.failing.add(failing);
    page.session.setText("precious");
    await page.wait(1_000);
    // Each of these pages dies without having read the draft, so its record holds only the typed
    // part and takes the earlier record along in `unread.leftOver`. That nesting keeps "new"
    // before "newer" while the clock falls back a minute for each page.
    for (const text of ["new", "newer"]) {
      notebook.clock.advance(-60_000);
      page = await notebook.openReadyPage(["getDraft"]);
      page.session.setText(text);
      await page.wait(1_000);
    }
    expect((await afterRestart()).text).toBe("precious\nnew\nnewer");
  },
);

test("so does what is typed in a reply before its draft could be read", async () => {
  page.session.enterFocus(notebook.first);
  await page.wait();
  page.session.setText("precious");
  await page.wait(1_000);
  notebook.clock.advance(-60_000);
  page = await notebook.openReadyPage(["getFocusDraft"]);
  page.session.enterFocus(notebook.first);
  page.session.setText("new");
  await page.wait(1_000);
  await afterRestart();
  expect(await notebook.storedFocusText(notebook.first)).toBe("precious\nnew");
});

// Before the commit the text has to return just as it was typed, asterisks included. After it the
// message stands in the database, though the page never got the answer, and a draft that came back
// would invite a second send.
test.each([
  ["before", { runDelayMs: 10 }, "*second*"],
  ["after", { answerDelayMs: 10 }, ""],
])("a page dies %s its send commits", async (_, delays, expected) => {
  Object.assign(page.line, delays);
  page.session.setText("*second*");
  void page.session.send(page.sendMessage);
  await page.wait();
  expect((await afterRestart()).text).toBe(expected);
});

test.each(["the composer", "a continuation"])(
  "a message of %s that waits for its files is sent without what is typed since, or is back after a crash",
  async (place) => {
    const { session, shown, wait, sendMessage } = page;
    if (place === "a continuation") session.enterContinueFocus(notebook.first);
    await wait();
    session.setText("*one*");
    session.hold();
    session.setText("two");
    await wait(1_000);
    expect(shown()).toMatchObject({ text: "two", heldText: "*one*" });
    const sent = await session.sendHeld(sendMessage, { assetIds: [] });
    // A continuation moves on to the message just sent and takes "two" with it, as in
    // `followSent`. The compose draft has no such link, so no focus is open there.
    const continued = place === "a continuation" ? sent.id : null;
    expect(await notebook.db.messages.getMessage(sent.id)).toMatchObject({ text: "one" });
    expect(shown()).toMatchObject({ text: "two", heldText: null, continueFocusMessageId: continued });
    session.exitFocus();
    session.setText("two");
    session.hold();
    session.setText("three");
    await wait(1_000);
    // This time the held message was never sent. It comes back in front of what was typed after
    // it, joined by a line break.
    expect((await afterRestart()).text).toBe("two\nthree");
  },
);

test.each([
  ["a message", "precious"],
  ["a message that waits for its files", "precious\nmore"],
  ["a reply", "precious"],
  ["an edit", "precious"],
])(
  "the text of %s is stored anew once its command has failed, which may have deleted it",
  async (kind, expected) => {
    const { session, wait } = page;
    const { db, conversationId, first } = notebook;
    if (kind === "a reply") session.enterFocus(first);
    if (kind === "an edit") session.beginEdit({ id: first, text: "first" });
    await wait();
    session.setText("precious");
    if (kind === "a message that waits for its files") {
      session.hold();
      session.setText("more");
    }
    await wait(1_000);
    // The deletes go straight to the database and then the command fails, so the session isn't
    // told that its rows have gone. Its text hasn't changed since it was last stored, yet it has
    // to be written again, or the restart finds nothing.
    const failAfterAll = async () => {
      await db.drafts.deleteDraft(conversationId);
      await db.focusDrafts.deleteFocusDraft(conversationId, first);
      await db.editSessions.deleteEditSession(conversationId);
      throw new Error("disk");
    };
    const { heldText } = page.shown();
    const send = heldText === null ? session.send : session.sendHeld;
    const failing = kind === "an edit" ? session.saveEdit(failAfterAll) : send(failAfterAll);
    await expect(failing).rejects.toThrow("disk");
    const { text } = await afterRestart();
    expect(kind === "a reply" ? await notebook.storedFocusText(first) : text).toBe(expected);
  },
);

test.each([false, true])(
  "what is typed in a thought for its next step is found there when the page dies as the last one is sent (held: %s)",
  async (held) => {
    const { session, wait, line, sendMessage } = page;
    session.enterContinueFocus(notebook.first);
    await wait();
    session.setText("one");
    if (held) {
      session.hold();
      session.setText("two");
      await wait(1_000);
    }
    line.answerDelayMs = 1_000;
    void (held ? session.sendHeld(sendMessage) : session.send(sendMessage));
    // During a send the shown text still begins with the part that is being sent. Typing on
    // therefore gives "onetwo", of which only "two" belongs to the next step.
    if (!held) session.setText("onetwo");
    await wait(500);
    const [sent] = await notebook.db.messages.getLatestMessages(notebook.conversationId, 1);
    expect(sent?.text).toBe("one");
    // The commit is done but its answer is still 500 ms away, so the dead page never learned the
    // new message's id. The next start has to file "two" under that id by itself, and not in the
    // compose draft.
    expect((await afterRestart()).text).toBe("");
    expect(await notebook.storedFocusText(sent?.id ?? "", "continue")).toBe("two");
  },
);

test.each<[string, (page: DraftPage) => unknown]>([
  ["closes at once", ({ session }) => session.exitFocus()],
  ["closes later", ({ session, wait }) => wait(1_000).then(session.exitFocus)],
  ["is covered at once", ({ session }) => session.enterFocus(notebook.first)],
  ["dies with its page", ({ line }) => Object.assign(line, { runDelayMs: 2_000 })],
])("a thought that went back to a step with a stored draft and then %s leaves that there", async (_, act) => {
  const { session, wait } = page;
  const { first, second } = notebook;
  session.enterContinueFocus(second);
  await wait();
  session.setText("stored");
  await wait(1_000);
  session.exitFocus();
  session.setText("carried");
  session.enterContinueFocus(first);
  await wait(1_000);
  // Moving the carried text here joins it to the waiting draft as "stored\ncarried", with "stored"
  // as the carry's prefix. When the carry is returned, the cut falls after 7 characters, the
  // prefix and its line break: "stored" stays with the step and "carried" goes to the composer.
  // The four cases differ in whether the stored draft has been read by the time the focus is left.
  session.continueFrom(second);
  await act(page);
  await wait(1_000);
  expect((await afterRestart()).text).toBe("carried");
  expect(await notebook.storedFocusText(second, "continue")).toBe("stored");
});

test.each(["getDraft", "getFocusDraft"])(
  "typing goes on behind a stored draft as soon as a second %s has read it",
  async (read) => {
    const open = async (failing: string[]) => {
      page = await notebook.openReadyPage(failing);
      if (read === "getFocusDraft") page.session.enterFocus(notebook.first);
      await page.wait();
    };
    await open([]);
    page.session.setText("precious");
    await page.wait(350);
    await open([read]);
    page.session.setText("new");
    Object.assign(page.line, { failing: new Set(), answerDelayMs: 50 });
    // The draft has been read by then, and its write hasn't answered.
    await page.wait(425);
    // The shown text is "precious\nnew" here and gets two more letters. The answer still to come
    // belongs to the write without them, and must neither undo them nor keep them from being
    // written.
    page.session.setText(`${page.shown().text}er`);
    await page.wait(1_000);
    expect(page.shown().text).toBe("precious\nnewer");
  },
);

test.each([
  ["only after Send was pressed", []],
  ["not at all", ["getDraft"]],
])("a stored draft that is read %s outlives the send and the page", async (_, failing) => {
  page.session.setText("precious");
  await page.wait(350);
  // `openPage` doesn't wait for the stored drafts, so Send is pressed before "precious" is known.
  // `joinTyped` then puts the stored text behind the one being sent, giving "new\nprecious", and
  // the end of the send takes "new" off the front.
  page = await notebook.openPage(failing);
  page.line.answerDelayMs = 10;
  page.session.setText("new");
  void page.session.send(page.sendMessage);
  // The reads before the send take two delays, and its own answer is still on its way then.
  await page.wait(25);
  expect(await notebook.db.messages.getLatestMessages(notebook.conversationId, 1)).toMatchObject([
    { text: "new" },
  ]);
  expect((await afterRestart()).text).toBe("precious");
});

// An edit whose save has committed is over only if nothing was typed after it. In the last row
// "better" is saved and "better still" was typed meanwhile, so the edit is open again with the
// longer text.
test.each([
  ["before", { runDelayMs: 10 }, "better", { mode: "edit", text: "better" }],
  ["after", { answerDelayMs: 10 }, "better", { mode: "compose", text: "" }],
  ["after", { answerDelayMs: 10 }, "better still", { mode: "edit", text: "better still" }],
])("a page dies %s its edit commits, whatever the clock says", async (_, delays, typed, expected) => {
  await notebook.db.editMessage({ messageId: notebook.first, text: "good" });
  // From here on the page's clock is a minute behind the edit that made the text "good", so
  // comparing times would make the unsaved edit look older than the message.
  notebook.clock.advance(-60_000);
  page.session.beginEdit({ id: notebook.first, text: "good" });
  await page.wait();
  Object.assign(page.line, delays);
  page.session.setText("better");
  void page.session.saveEdit(page.editMessage);
  page.session.setText(typed);
  void page.session.flush();
  await page.wait();
  expect(await afterRestart()).toMatchObject(expected);
});

test("text that was carried into a focus is in the composer again", async () => {
  page.session.setText("carried", new Set(["bold"]));
  page.session.beginReply(notebook.second);
  page.session.enterFocus(notebook.first);
  await page.wait(60_000);
  // The carry keeps the compose draft's link beside the text, which is why the reply to the second
  // message returns too, although the text was shown under the first. The row of the focus must be
  // gone, or the words would stand twice.
  expect(await afterRestart()).toMatchObject({
    text: "carried",
    marks: marksOf("bold 0-7"),
    replyToMessageId: notebook.second,
  });
  expect(await notebook.storedFocusText(notebook.first)).toBeNull();
});

test.each([
  ["carried into a focus", true],
  ["typed in a focus", false],
])(
  "with the clock set back, a text %s isn't doubled by a page that dies as it moves it",
  async (_, carried) => {
    if (carried) page.session.setText("once");
    page.session.enterFocus(notebook.first);
    await page.wait();
    page.session.setText("once");
    await page.wait(350);
    notebook.clock.advance(-60_000);
    // While `deleteFocusDraft` fails, this page can't remove a focus row whose text it has moved.
    // The next start may meet that row beside the compose draft that took the text in, and must
    // not add it again. `takeOrphanedDrafts` notes the time of every row it reads, which keeps the
    // record's `at` from falling behind them when the clock was set back.
    page = await notebook.openReadyPage(["deleteFocusDraft"]);
    await notebook.db.deleteMessage({ messageId: notebook.first });
    await page.wait();
    expect((await afterRestart()).text).toBe("once");
  },
);

type SideTexts = Record<string, () => SideText>;
/**
 * Functions, because the ids exist only once `beforeEach` has opened the notebook, while the
 * tables of `test.each` are built when the module loads.
 */
const sideTexts: SideTexts = {
  edit: () => ({ kind: "edit", messageId: notebook.first, storedText: "first", text: "*new*", marks: [] }),
  reply: () => ({ kind: "reply", messageId: notebook.first, sentId: "sent", text: "new", marks: [] }),
  combination: () => ({
    kind: "combination",
    sourceIds: [notebook.first, notebook.second],
    text: "new",
    marks: [],
  }),
};

/** Where a start has put the text. */
async function places() {
  const { session, shown } = await notebook.openReadyPage();
  const { mode, text } = shown();
  // The mode is the key, so a result has either `compose` or `edit`, never both. `toEqual` ignores
  // `beside` while it is undefined.
  return {
    [mode]: text,
    reply: await notebook.storedFocusText(notebook.first),
    beside: session.waitingText("combination")?.text,
  };
}

test.each<[string, keyof typeof sideTexts, object]>([
  ["edit of a message", "edit", { edit: "*new*", reply: "begun" }],
  ["reply", "reply", { compose: "", reply: "begun\nnew" }],
  ["combination", "combination", { compose: "", reply: "begun", beside: "new" }],
])("a text beside the composer is there again as %s, unless it was given up", async (_, kind, expected) => {
  page.session.enterFocus(notebook.first);
  await page.wait();
  page.session.setText("begun");
  page.session.exitFocus();
  await page.wait(350);
  const sideText = sideTexts[kind]?.() ?? null;
  page.session.keepSideText(sideText);
  await page.wait(1_250);
  notebook.killBrowser();
  expect(await places()).toEqual(expected);
  // A second start must change nothing. A reply that was joined to its draft once more would give
  // "begun\nnew\nnew", and a combination has to wait until its field takes it or gives it up.
  expect(await places()).toEqual(expected);

  page = await notebook.openReadyPage();
  page.session.cancelEdit();
  // Giving a text up takes two calls, one that keeps it and one with null. A null that follows
  // some other text leaves the waiting one alone, as the next test checks.
  page.session.keepSideText(page.session.waitingText("combination") ?? sideText);
  await page.wait(350);
  page.session.keepSideText(null);
  notebook.killBrowser();
  expect(await places()).toMatchObject({ compose: "", beside: undefined });
});

test("what waits for its field stays when another text beside the composer is kept and given up", async () => {
  page.session.keepSideText(sideTexts.combination?.() ?? null);
  await page.wait(300);
  page = await notebook.openReadyPage();
  for (const other of [sideTexts.reply?.() ?? null, null]) {
    page.session.keepSideText(other);
    await page.wait(300);
    page = await notebook.openReadyPage();
    expect(page.session.waitingText("combination")?.text).toBe("new");
  }
  // The restart after the first round had already put the reply into its focus draft, so the null
  // of the second round no longer reaches it.
  expect((await places()).reply).toBe("new");
});

// Each save can be matched with its text in a different way: the edit is "*new*" with the
// asterisks turned into bold 0-3, the reply has the id that `sentId` names, and the combination
// has the same two sources.
test.each<[keyof typeof sideTexts, () => Promise<unknown>]>([
  [
    "edit",
    () => notebook.db.editMessage({ messageId: notebook.first, text: "new", marks: marksOf("bold 0-3") }),
  ],
  // The journal may lack the last letters.
  ["edit", () => notebook.db.editMessage({ messageId: notebook.first, text: "newer" })],
  [
    "reply",
    () => notebook.db.sendMessage({ id: "sent", conversationId: notebook.conversationId, text: "new" }),
  ],
  [
    "combination",
    () =>
      notebook.db.mergeMessages({
        conversationId: notebook.conversationId,
        sourceMessageIds: [notebook.first, notebook.second],
        text: "new",
      }),
  ],
])(
  "a page that dies just after it has saved the %s beside the composer leaves nothing of it",
  async (kind, save) => {
    page.session.keepSideText(sideTexts[kind]?.() ?? null);
    await page.wait(300);
    await save();
    expect(await places()).toEqual({ compose: "", reply: null });
  },
);

// `savedTexts` names what the session itself was saving. When the message reads "new" instead of
// "first", that is its own save having arrived, and the longer text goes on as an edit. Without
// this a changed message would pass for the finished save, as "newer" does in the test above, and
// the added words would be lost. While it still reads "first" the save never arrived.
test.each([
  ["first", { savedTexts: ["new"] }],
  ["new", { savedTexts: ["new"] }],
  // As an earlier build has written it.
  ["new", { savedText: "new" }],
])(
  "an edit beside the composer that went on while it was saved is there again over %j, with %j",
  async (text, saved) => {
    const typed = { text: "*new* and more", marks: [] };
    page.session.keepSideText({
      kind: "edit",
      messageId: notebook.first,
      storedText: "first",
      ...saved,
      ...typed,
    });
    await page.wait(300);
    await notebook.db.editMessage({ messageId: notebook.first, text });
    expect(await places()).toMatchObject({ edit: typed.text });
  },
);

test.each(["edit", "reply", "combination"])(
  "the words of a %s whose message has gone are in the composer",
  async (kind) => {
    page.session.keepSideText(sideTexts[kind]?.() ?? null);
    await page.wait(300);
    await notebook.db.deleteMessage({ messageId: notebook.first });
    // Matches a part only, because the kept text of the edit has asterisks around the word.
    expect((await places()).compose).toMatch("new");
  },
);

test("so are those of a combination whose messages were combined with another one", async () => {
  const { db, conversationId, first, second } = notebook;
  page.session.keepSideText(sideTexts.combination?.() ?? null);
  await page.wait(300);
  const third = await db.sendMessage({ conversationId, text: "third", draft: { kind: "none" } });
  // Both sources are gone, just as after saving the kept combination, but this one has a third
  // source and another text. Missing sources alone therefore don't prove that the words were
  // saved.
  await db.mergeMessages({ conversationId, sourceMessageIds: [first, second, third.id], text: "all" });
  expect((await places()).compose).toBe("new");
});

test("so are those of an edit in the composer when the page dies before it has handed them on", async () => {
  // With this write failing the edit is only in the journal, so the next start has to notice by
  // itself that the message has gone.
  page.line.failing.add("upsertEditSession");
  page.session.beginEdit({ id: notebook.first, text: "first" });
  page.session.setText("new");
  await page.wait(300);
  await notebook.db.deleteMessage({ messageId: notebook.first });
  expect((await places()).compose).toBe("new");
});

// `undefined` deletes the message, while null and "new" replace the clip by its copy with that
// caption. The words were typed for the old clip, so in the first two cases only the composer is
// left for them. In the last they already stand in the message.
test.each<[string, string | null | undefined, string]>([
  ["was deleted", undefined, "new"],
  ["was trimmed", null, "new"],
  ["was edited together with them", "new", ""],
])("the words of a caption stand in one place once its video %s", async (_, caption, compose) => {
  const { db, conversationId } = notebook;
  const facts = { kind: "video", mimeType: "video/webm", displayName: "Clip", sizeBytes: 1 } as const;
  const clip = await db.assets.registerAsset({ ...facts, storageKey: "m-clip" });
  const copy = await db.assets.registerAsset({ ...facts, storageKey: "m-copy" });
  const { id: messageId } = await db.sendMessage({ conversationId, text: "", assetIds: [clip.id] });
  page.session.keepSideText(typedCaption(messageId, clip, "new"));
  await page.wait(300);
  if (caption === undefined) await db.deleteMessage({ messageId });
  else await db.replaceMessageAsset({ messageId, assetId: clip.id, replacementId: copy.id, caption });
  expect((await places()).compose).toBe(compose);
});

test("words from beside the composer come behind a draft that is newer than the journal", async () => {
  page.session.keepSideText(sideTexts.combination?.() ?? null);
  await notebook.db.deleteMessage({ messageId: notebook.first });
  page.line.runDelayMs = 10;
  page.session.setText("later");
  await page.wait(400);
  notebook.killBrowser();
  // The row may win over the compose text of an older record, but the side text in that record
  // stands nowhere else. It is put behind the newer draft instead of being dropped with the rest.
  expect((await places()).compose).toBe("later\nnew");
});

test.each(["the composer", "a reply"])("an outdated journal yields to a newer row of %s", async (place) => {
  if (place === "a reply") page.session.enterFocus(notebook.first);
  await page.wait();
  page.session.setText("half");
  await page.wait(300);
  const outdated = notebook.records.get(notebook.conversationId) ?? "";
  page.session.setText("half done");
  await page.wait(350);
  // Puts the record with "half" back after "half done" has reached its row, as if the journal's
  // last changes had been lost.
  notebook.records.set(notebook.conversationId, outdated);
  const { text } = await afterRestart();
  expect(place === "a reply" ? await notebook.storedFocusText(notebook.first) : text).toBe("half done");
});

test.each([
  ["in the trash is kept", false, "unsent"],
  ["that was erased is dropped", true, undefined],
])("the record of a conversation %s", async (_, erase, expected) => {
  const { db, conversationId } = notebook;
  page.session.setText("unsent");
  await page.wait(300);
  await db.conversations.softDeleteConversation(conversationId);
  if (erase) await db.purgeConversations({ conversationIds: [conversationId] });
  // A page that is left writes what it still holds.
  void page.store.flushAll();
  await afterRestart();
  // No record may be left in either case: the text has gone into its row, or its conversation no
  // longer exists. One that stayed would be taken up again at every start.
  expect([(await notebook.storedDraft())?.text, notebook.records.size]).toEqual([expected, 0]);
});

test("the records of a notebook that was lost wait for its restore", async () => {
  const { db } = await openTestDatabase();
  const records = new Map([["lost", '{"format":1,"at":1,"compose":{"text":"precious"},"focusDrafts":[]}']]);
  const journal = {
    conversationIds: () => [...records.keys()],
    read: (id: string) => records.get(id) ?? null,
    write: (id: string, record: string) => void records.set(id, record),
    remove: (id: string) => void records.delete(id),
    copyNow() {},
  };
  // One full start and close. `withoutLost` looks up the lost ids once, before the store opens,
  // and hides them: `read` gives null and `remove` does nothing. A message written later therefore
  // counts only from the next start.
  const start = async () => {
    const store = await openComposerDraftStore(db, { journal });
    // The browser may open the very address of that conversation.
    await store.session("lost").ready;
    await store.dispose();
    return records.size;
  };
  expect(await start()).toBe(1);
  // As a restore that was cut off leaves it, and a first note that was erased again.
  const file = { kind: "file", mimeType: "text/plain", displayName: "a.txt", sizeBytes: 1 } as const;
  await db.assets.registerAsset({ ...file, storageKey: "d-a" });
  const conversationIds = [(await db.conversations.createConversation()).id];
  await db.deleteConversations({ conversationIds });
  await db.purgeConversations({ conversationIds });
  expect(await start()).toBe(1);
  const { id: conversationId } = await db.conversations.createConversation();
  expect(await start()).toBe(1);
  await db.sendMessage({ conversationId, text: "written" });
  // The registered file, the erased conversation and the empty one each left the record alone.
  // Only the written message shows that the notebook is in use again, and then the record is
  // dropped.
  expect(await start()).toBe(0);
});

test("a damaged record is dropped", async () => {
  // This is cut off in the middle, so `JSON.parse` throws and `parseJournalRecord` gives null. The
  // session then starts from its rows as if there had been no record.
  notebook.records.set(notebook.conversationId, '{"at":');
  expect(await afterRestart()).toMatchObject({ hydration: "hydrated" });
  expect(notebook.records.size).toBe(0);
});

async function storedWords(): Promise<string[]> {
  // The lists of the repositories are limited, and a long run stores more.
  const rows = await notebook.driver.getAllAsync<{ text: string | null }>(
    `SELECT text FROM drafts UNION ALL SELECT text FROM focus_drafts
     UNION ALL SELECT text FROM messages WHERE deleted_at_ms IS NULL`,
  );
  // Words that stand twice are returned twice, which is how the caller counts doubles. The dot
  // ends a word, so a "w1" left of a cut "w12." counts as missing and not as another word.
  return rows.flatMap(({ text }) => text?.match(/w\d+\./g) ?? []);
}

test("over 300 crashes of the page or the browser, each word older than their limit stands in exactly one place", async () => {
  const random = createRandom(4);
  const { db, conversationId } = notebook;
  const targets = [notebook.first, notebook.second];
  let count = 0;
  // What was found after the last crash. These words must all be there after the next one too,
  // whatever is sent, moved or deleted in between.
  let kept: string[] = [];
  for (let crash = 0; crash < 300; crash++) {
    const { session, shown, line, wait } = page;
    const typed: { word: string; age: number }[] = [];
    const type = () => {
      typed.push({ word: `w${++count}.`, age: 0 });
      session.setText(`${shown().text} w${count}.`);
    };
    const target = () => random.pick(targets);
    const replaceTarget = async () => {
      const messageId = targets.shift() ?? "";
      targets.push((await db.sendMessage({ conversationId, text: "target", draft: { kind: "none" } })).id);
      await db.deleteMessage({ messageId });
    };
    const whileIdle = [
      type,
      type,
      type,
      () => session.enterFocus(target()),
      () => session.enterContinueFocus(target()),
      () => session.continueFrom(target()),
      session.exitFocus,
      () => shown().heldText === null && session.hold(),
      () => {
        const send = shown().heldText === null ? session.send : session.sendHeld;
        // Not awaited, so the following steps or the crash fall into the middle of the send. The
        // command may be set to fail, and then its text has to come back.
        void send(page.sendMessage).catch(() => {});
      },
      replaceTarget,
    ];
    for (let steps = random.below(20); steps > 0; steps--) {
      line.runDelayMs = random.pick([0, 5, 200]);
      line.answerDelayMs = random.pick([0, 5, 200]);
      line.failing = new Set([
        random.pick([
          "",
          "",
          "sendMessage",
          "upsertDraft",
          "deleteDraft",
          "upsertFocusDraft",
          "deleteFocusDraft",
        ]),
      ]);
      // While a send is under way, only steps that can be mixed with it are drawn: typing, closing
      // the focus, flushing, or deleting a target. `type` stands three times in the other list to
      // be drawn more often.
      await random.pick(
        shown().sending ? [type, session.exitFocus, () => void session.flush(), replaceTarget] : whileIdle,
      )();
      // 349 is one short of the limit for a page that dies: a word followed by that pause alone
      // may be lost, while with another pause of 1 its age is 350 and it must be there.
      const pause = random.pick([0, 1, 100, 349, 500]);
      await wait(pause);
      for (const entry of typed) entry.age += pause;
    }
    const killsBrowser = random.below(2) === 0;
    if (killsBrowser) notebook.killBrowser();
    const limit = killsBrowser ? 1_350 : 350;
    notebook.clock.advance(random.pick([0, 0, -60_000]));
    // A start may die as well, between two of its writes.
    await notebook.openReadyPage([random.pick(["", "upsertDraft", "upsertFocusDraft", "deleteFocusDraft"])]);
    page = await notebook.openReadyPage();
    const words = await storedWords();
    const stored = new Set(words);
    const expected = [...kept, ...typed.filter(({ age }) => age >= limit).map(({ word }) => word)];
    // Younger words may be lost or kept, but not doubled: "w1.", "w2.", "w1." give 3 - 2 = 1. The
    // number of the crash is compared along so that a failure names its round.
    expect({
      crash,
      lost: expected.filter((word) => !stored.has(word)),
      doubled: words.length - stored.size,
    }).toEqual({ crash, lost: [], doubled: 0 });
    expect(notebook.records.size).toBe(0);
    expect(await db.focusDrafts.listOrphans(conversationId)).toEqual([]);
    kept = words;
    // Somebody may type before the stored drafts have been read.
    if (random.below(2) === 0) page = await notebook.openPage();
  }
});
