/*
 * Drives a composer session against a notebook with a database, a clock and journal records, and
 * checks both what the page shows and what is stored. Many tests start a command without awaiting
 * it, change the text or the focus, and only then let it finish, because the rules at stake
 * concern words typed while a write is under way. The order of those calls and the places of the
 * waits are therefore part of each such case. Opening a second page on the same notebook plays a
 * reload, and `page.line` delays database work or makes it fail.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { EmptyMessageError } from "@/domain";
import { type DraftNotebook, type DraftPage, openDraftNotebook } from "@/testing/draftPage";
import { marksOf } from "@/testing/marks";
import { SendInProgressError } from "./errors";

let notebook: DraftNotebook;
let page: DraftPage;
// A new notebook for each test keeps drafts and journal records from leaking into the next one.
// Tests that play a reload open their second page on this same notebook.
beforeEach(async () => {
  notebook = await openDraftNotebook();
  page = await notebook.openReadyPage();
});

describe("sending", () => {
  test("resolves syntax, links the message and leaves nothing behind", async () => {
    const { session, shown, wait } = page;
    session.setText("*hi* café");
    session.beginReply(notebook.first);
    const send = vi.fn(page.sendMessage);
    const sending = session.send(send, { assetIds: [] });
    // Typed while the send is pending. The message keeps the text from the press, and the composer
    // still ends up empty.
    session.setText("*hi* cafe");
    await sending;
    await wait(1_000);
    // Strict equality also rejects keys that are present but undefined, so this proves that the
    // empty `assetIds` was dropped and that a send outside a focus names no focus draft.
    expect(send.mock.calls).toStrictEqual([
      [
        {
          id: expect.any(String),
          conversationId: notebook.conversationId,
          text: "hi café",
          marks: marksOf("bold 0-2"),
          replyToMessageId: notebook.first,
        },
      ],
    ]);
    expect(shown()).toMatchObject({ text: "", mode: "compose", sending: false, persistence: "saved" });
    // The stored draft and the journal record must both be gone, or a reload could bring back
    // words that were already sent.
    expect([await notebook.storedDraft(), notebook.records.size]).toEqual([null, 0]);
  });

  test("keeps text typed meanwhile, without the link", async () => {
    const { session, wait } = page;
    session.setText("one");
    session.beginReply(notebook.first);
    const sending = session.send(page.sendMessage);
    // `two` doesn't begin with the sent `one`, so it stays whole. The reply link belonged to the
    // sent message and goes with it.
    session.setText("two");
    await sending;
    await wait(350);
    expect(await notebook.storedDraft()).toMatchObject({ text: "two", targetMessageId: null });
  });

  test("keeps text typed meanwhile in a focus that closes, also if an earlier write stores it first", async () => {
    const { session, store, wait } = page;
    session.enterFocus(notebook.first);
    await wait();
    page.line.runDelayMs = 10;
    session.setText("one");
    // Both flushes are queued before the send, so they run ahead of it and are slowed by the
    // delay. The sent `one` must still come off `onetwo` afterwards, although the focus is closed
    // by then.
    for (let writes = 0; writes < 2; writes++) void store.flushAll();
    void session.send(page.sendMessage);
    session.setText("onetwo");
    session.exitFocus();
    await wait(1_000);
    expect(await notebook.storedFocusText(notebook.first)).toBe("two");
  });

  // The sent text is `one`, three characters long. From `onetwo` it leaves `two`, and bold 2-5 is
  // cut at the front and moved back by three to 0-2. The space left of `one ` is dropped. `once`
  // doesn't start with `one`, so nothing is taken out of it.
  test.each([
    ["onetwo", "bold 2-5", { text: "two", marks: marksOf("bold 0-2") }],
    ["one ", "", { text: "", marks: [] }],
    ["once", "", { text: "once", marks: [] }],
  ])("takes only what it sent out of a text that became %j", async (typed, marks, left) => {
    const { session } = page;
    session.setText("one");
    const sending = session.send(page.sendMessage);
    session.setText(typed);
    session.setMarks(marksOf(marks));
    await sending;
    expect(session.getSnapshot()).toMatchObject(left);
  });

  test("keeps text and link when it fails", async () => {
    const { session, wait, line } = page;
    // The failure must reach the caller, and the draft must then be stored again with its link,
    // since after a failed write the session no longer relies on what it had saved.
    line.failing.add("sendMessage");
    session.beginContinue(notebook.first);
    await wait();
    session.setText("one");
    await expect(session.send(page.sendMessage)).rejects.toThrow("sendMessage failed");
    await wait(350);
    expect(await notebook.storedDraft()).toMatchObject({ text: "one", mode: "continue" });
  });

  test("is refused for a blank text, during an edit, and holds off other commands while it runs", async () => {
    const { session, sendMessage, editMessage } = page;
    // Not blank as typed, but blank once the quote syntax is resolved, and that is the text the
    // check looks at.
    session.setText("> ");
    await expect(session.send(sendMessage)).rejects.toThrow(EmptyMessageError);
    await expect(session.saveEdit(editMessage)).rejects.toThrow("composer is not in edit mode");

    // An asset makes the blank text acceptable.
    const sending = session.send(async () => ({ id: "photo" }), { assetIds: ["asset"] });
    // `send` sets the lock before its first await, so a second call right behind it is already
    // refused. As an async function it rejects, whereas the commands below throw at once.
    const second = session.send(sendMessage);
    expect(() => session.beginReply("m")).toThrow(SendInProgressError);
    expect(() => session.enterFocus("m")).toThrow(SendInProgressError);
    expect(() => session.beginEdit({ id: "m", text: "" })).toThrow(SendInProgressError);
    await expect(second).rejects.toThrow(SendInProgressError);
    await sending;

    // A message without text can be edited, but saving it while still empty is refused just like
    // an empty send.
    session.beginEdit({ id: notebook.first, text: null });
    expect(() => session.beginReply("m")).toThrow("composer is not in compose mode");
    await expect(session.send(sendMessage)).rejects.toThrow("composer is not in compose mode");
    await expect(session.saveEdit(editMessage)).rejects.toThrow(EmptyMessageError);
  });

  test("lets a listener open a focus from the publish that ends it", async () => {
    const { session, shown } = page;
    session.setText("one");
    const sending = session.send(page.sendMessage);
    // Does nothing while `sending` is true. Opening a focus throws during a send, so this passes
    // only if the lock is released before the publish that reports the end.
    session.subscribe(() => shown().sending || session.enterFocus(notebook.first));
    await sending;
    await page.wait();
    expect(shown()).toMatchObject({
      focusOriginMessageId: notebook.first,
      focusHydration: "hydrated",
      text: "",
    });
  });
});

test("a saved edit leaves code alone and uncovers the draft beneath it", async () => {
  const { session, shown, editMessage } = page;
  session.setText("draft");
  session.beginEdit({ id: notebook.first, text: "#include", marks: marksOf("codeblock 0-8") });
  // The code block covers the eight characters of `#include` and its text must not be read as
  // syntax. The new line is: `_note_` loses its underscores and becomes italic at 9-13, after
  // eight characters and the line break.
  session.setText("#include\n_note_");
  expect(await session.saveEdit(editMessage)).toMatchObject({
    text: "#include\nnote",
    marks: marksOf("codeblock 0-8, italic 9-13"),
  });
  await page.wait();
  expect(shown()).toMatchObject({ mode: "compose", text: "draft", persistence: "saved" });
});

test("an edit resolves only what was typed into it, also after a reload", async () => {
  const { db, conversationId } = notebook;
  // Stored directly through the database, so the underscores are literal text of the message and
  // not syntax waiting to be resolved.
  page.session.beginEdit(await db.sendMessage({ conversationId, text: "_init_.py" }));
  page.session.setText("*see* _init_.pyc");
  await page.wait(1_000);
  const { session, shown, editMessage } = await notebook.openReadyPage();
  // The restored edit needs the message's stored text. Without it, saving would take `_init_` for
  // italics, while only `*see*` was typed in the edit.
  expect(shown().storedText).toBe("_init_.py");
  expect(await session.saveEdit(editMessage)).toMatchObject({
    text: "see _init_.pyc",
    marks: marksOf("bold 0-3"),
  });
  // Once the edit has ended there is no stored text to compare with, so the next send resolves
  // everything in the composer.
  expect(shown().storedText).toBe("");
});

test("an edit is changed by its words or their formatting, also after a reload", async () => {
  const { db, conversationId } = notebook;
  const marks = marksOf("bold 0-3");
  page.session.beginEdit(await db.sendMessage({ conversationId, text: "sea air", marks }));
  const { session } = page;
  // A space at the end doesn't count as a change, but taking the bold away does, even with the
  // same words.
  session.setText("sea air ");
  expect(session.isEditChanged()).toBe(false);
  session.setMarks([]);
  expect(session.isEditChanged()).toBe(true);
  await page.wait(1_000);
  const { session: restored } = await notebook.openReadyPage();
  // The comparison is with the message and not with the last stored state of the edit. That is why
  // the edit still counts as changed after a reload, and no longer does once the bold is back.
  expect(restored.isEditChanged()).toBe(true);
  restored.setMarks(marks);
  expect(restored.isEditChanged()).toBe(false);
});

// The save was pressed on `better`. `betterNext` only adds to it, so the edit closes and `Next`
// goes behind the draft on a new line. `best` changes the saved words themselves, so the edit
// stays open with all of it.
test.each([
  ["betterNext", { mode: "compose", text: "draft\nNext" }],
  ["best", { mode: "edit", text: "best" }],
])("an edit that becomes %j while it is saved loses no word", async (typed, expected) => {
  const { session, shown, editMessage } = page;
  session.setText("draft");
  session.beginEdit({ id: notebook.first, text: "better" });
  const saving = session.saveEdit(editMessage);
  session.setText(typed);
  expect(await saving).toMatchObject({ text: "better" });
  await page.wait();
  expect(shown()).toMatchObject({ ...expected, persistence: "saved" });
});

test("what was changed in an edit goes to the draft at once when its message is deleted", async () => {
  page.session.setText("draft");
  page.session.beginEdit({ id: notebook.first, text: "first" });
  page.session.setText("precious");
  await page.wait(350);
  // Deleted through the database and not through the session, which has to notice by itself that
  // its edit has lost its message and move the words to the draft.
  await notebook.db.deleteMessage({ messageId: notebook.first });
  await page.wait();
  expect((await notebook.storedDraft())?.text).toBe("draft\nprecious");
  expect(page.shown()).toMatchObject({ mode: "compose", text: "draft\nprecious", persistence: "saved" });
});

describe("a focus", () => {
  /** A reply focus with a stored draft "own", into which "carried" and its link have gone. */
  async function carry() {
    const { conversationId, first, second, db } = notebook;
    await db.focusDrafts.upsertFocusDraft({ conversationId, originMessageId: first, text: "own" });
    // The second argument makes the typed characters bold, which lets the tests follow the marks
    // into the focus and back.
    page.session.setText("carried", new Set(["bold"]));
    page.session.beginContinue(second);
    page.session.enterFocus(first);
    await page.wait();
  }
  // The stored compose text first, then the reply focus text of the first message; null stands for
  // no stored draft.
  const drafts = async () => [
    (await notebook.storedDraft())?.text ?? null,
    await notebook.storedFocusText(notebook.first),
  ];

  test("takes the compose text in, and gives it back with its marks and link", async () => {
    await carry();
    // `own` and the line break take up four characters, so the bold of `carried` moves from 0-7 to
    // 4-11, and back again on leaving.
    expect(page.shown()).toMatchObject({
      text: "own\ncarried",
      marks: marksOf("bold 4-11"),
      focusKind: "reply",
    });
    // While the focus is open its draft holds both texts and the compose draft is gone, so the
    // carried words are stored in one place only.
    expect(await drafts()).toEqual([null, "own\ncarried"]);
    page.session.exitFocus();
    await page.wait();
    expect(page.shown()).toMatchObject({
      marks: marksOf("bold 0-7"),
      continueFromMessageId: notebook.second,
    });
    expect(await drafts()).toEqual(["carried", "own"]);
  });

  // Each case lists the compose draft and the focus draft expected after closing. If the focus's
  // own part was changed, the two texts can no longer be told apart and all of it stays in the
  // focus. Carried text that was erased or sent must not come back.
  test.each<[string, (page: DraftPage) => unknown, (string | null)[]]>([
    ["its own text was changed", ({ session }) => session.setText("Own\ncarried"), ["Own\ncarried", null]],
    ["the carried text was erased", ({ session }) => session.setText("own"), [null, "own"]],
    ["it was sent", ({ session, sendMessage }) => session.send(sendMessage), [null, null]],
    [
      "another focus took its place",
      ({ session }) => session.enterContinueFocus(notebook.first),
      ["carried", "own"],
    ],
    [
      "it was left and has only just been opened again",
      ({ session }) => {
        // No waits in between, so the first focus is closed again before its draft can have been
        // taken up anew. The carried text still has to reach the composer.
        session.enterFocus(notebook.second);
        session.enterFocus(notebook.first);
        session.exitFocus();
      },
      ["carried", "own"],
    ],
  ])("closes after %s", async (_, act, expected) => {
    await carry();
    await act(page);
    page.session.exitFocus();
    await page.wait();
    expect(await drafts()).toEqual(expected);
  });

  test.each([
    ["succeeds", [], [null, null]],
    ["fails", ["sendMessage"], ["carried", "own"]],
  ])("that is closed during its send settles the carry when that %s", async (_, failing, expected) => {
    await carry();
    page.line.failing = new Set(failing);
    // The catch lets the failing case run through the same steps as the other; otherwise its
    // rejection would end the test.
    const sending = page.session.send(page.sendMessage).catch(() => {});
    page.session.exitFocus();
    // Closing shows an empty composer at once. The carried text is held back until the send has
    // ended: success uses it up, failure splits it from `own` again.
    expect(page.shown()).toMatchObject({ text: "", focusKind: null });
    await sending;
    await page.wait(350);
    expect(await drafts()).toEqual(expected);
  });

  test.each<[string, (notebook: DraftNotebook) => Promise<unknown>]>([
    ["deleted", ({ db, first }) => db.deleteMessage({ messageId: first })],
    [
      "deleted with others",
      ({ db, conversationId, first, second }) =>
        db.deleteMessages({ conversationId, messageIds: [first, second] }),
    ],
    [
      "combined, which is then undone",
      async ({ db, conversationId, first, second }) => {
        // Undoing the merge brings the messages back, but the answer has already gone to the
        // composer and must be neither added a second time nor returned to the focus.
        const sources = { sourceMessageIds: [first, second], text: "both" };
        const { mergeId } = await db.mergeMessages({ conversationId, ...sources });
        await page.wait();
        await db.undoMerge({ mergeId });
      },
    ],
  ])("that was left gives its text to the composer, once, when its message is %s", async (_, act) => {
    page.session.enterFocus(notebook.first);
    // Typed before `draft` and yet expected behind it: the text of the lost focus is added to
    // whatever the composer holds, whichever is older.
    page.session.setText("answer");
    page.session.exitFocus();
    page.session.setText("draft");
    await page.wait(350);
    notebook.clock.advance(1_000);
    await act(notebook);
    await page.wait();
    expect(page.shown().text).toBe("draft\nanswer");
    expect(await drafts()).toEqual(["draft\nanswer", null]);
  });

  test("gives the text back before its message moves away, also while its draft is still being read", async () => {
    const { db, first } = notebook;
    const { session, shown, line, wait } = page;
    const { id: destinationConversationId } = await db.conversations.createConversation();
    await carry();
    // When the move is refused, the focus must show both texts again, as if nothing had been
    // tried.
    const refused = session.moveAway(() => Promise.reject(new Error("refused")));
    await expect(refused).rejects.toThrow("refused");
    expect(shown().text).toBe("own\ncarried");

    session.exitFocus();
    await wait();
    // With slow answers the focus draft is still being read when the move begins. The carried text
    // must stay behind in this conversation, and only `own` may go along with the message.
    line.answerDelayMs = 100;
    session.enterFocus(first);
    const move = () => db.moveMessages({ messageIds: [first], destinationConversationId });
    await Promise.all([session.moveAway(move), wait(1_000)]);
    session.exitFocus();
    await wait(1_000);
    expect(shown().text).toBe("carried");
    expect((await db.focusDrafts.getFocusDraft(destinationConversationId, first))?.text).toBe("own");
  });

  test("that continues moves on to each sent message, with what was typed meanwhile", async () => {
    const { session, shown, sendMessage, wait } = page;
    session.enterContinueFocus(notebook.first);
    session.setText("one");
    const sending = session.send(sendMessage);
    // Replaces the sent text while the send runs. After it the focus continues from the new
    // message, so `two` is stored under that message's id and nothing is left under the first.
    session.setText("two");
    const one = await sending;
    await wait(350);
    expect([
      await notebook.storedFocusText(notebook.first, "continue"),
      await notebook.storedFocusText(one.id, "continue"),
    ]).toEqual([null, "two"]);
    const send = vi.fn(sendMessage);
    const two = await session.send(send);
    // The next send has to name the message just sent, both as the one it continues and as the
    // owner of the focus draft to be consumed.
    expect(send.mock.lastCall?.[0]).toMatchObject({
      continueFromMessageId: one.id,
      draft: { kind: "continue-focus", targetMessageId: one.id },
    });
    expect(shown()).toMatchObject({ text: "", continueFocusMessageId: two.id });
  });

  test.each<[string, (page: DraftPage) => Promise<{ id: string }>]>([
    [
      "is on its way",
      async ({ session, sendMessage }) => {
        const sending = session.send(sendMessage);
        session.setText("onetwo");
        session.exitFocus();
        return sending;
      },
    ],
    [
      "waits for its files",
      async ({ session, sendMessage, wait }) => {
        // Puts `one` aside, so that `two` is the only text in the focus when it closes.
        session.hold();
        session.setText("two");
        session.exitFocus();
        await wait(1_000);
        return session.sendHeld(sendMessage);
      },
    ],
    [
      "was given back to the composer",
      async ({ session, sendMessage, wait }) => {
        session.hold();
        session.setText("two");
        session.exitFocus();
        // Now `one` is in the composer with its link, while `two` is a stored focus draft. This
        // send and the held one count as sent from the composer, so `dispatch` has to take up that
        // focus draft before it can follow the new message.
        session.returnHeld();
        await wait(1_000);
        return session.send(sendMessage);
      },
    ],
  ])(
    "that continues and closes while its message %s keeps what was typed for the next step",
    async (_, act) => {
      const { session, wait } = page;
      session.enterContinueFocus(notebook.first);
      await wait();
      session.setText("one");
      const sent = await act(page);
      await wait(1_000);
      expect(await notebook.db.messages.getMessage(sent.id)).toMatchObject({
        text: "one",
        continuation: { targetMessageId: notebook.first },
      });
      // The draft moves from the continued message to the sent one. The empty composer shows that
      // `two` wasn't put there as well.
      expect([
        await notebook.storedFocusText(notebook.first, "continue"),
        await notebook.storedFocusText(sent.id, "continue"),
        page.shown().text,
      ]).toEqual([null, "two", ""]);
    },
  );

  test("that continues goes on from another step once a send has failed, with its stored draft or a held message", async () => {
    const { session, shown, sendMessage, wait } = page;
    session.enterContinueFocus(notebook.first);
    session.setText("one");
    const failing = session.send(() => Promise.reject(new Error("disk")));
    // Called while the send is still running. Once that has failed, the unsent text has to be
    // found at the new step.
    session.continueFrom(notebook.second);
    await expect(failing).rejects.toThrow("disk");
    await wait();
    expect(shown()).toMatchObject({ text: "one", continueFocusMessageId: notebook.second });

    session.exitFocus();
    await wait(1_000);
    session.enterContinueFocus(notebook.second);
    // Moves on right after opening, with no wait for the stored draft, whose text must follow to
    // the other step.
    session.continueFrom(notebook.first);
    await wait();
    expect(shown()).toMatchObject({ text: "one", continueFocusMessageId: notebook.first });

    session.hold();
    // The held message follows the focus to its new step, although it was put aside before the
    // move.
    session.continueFrom(notebook.second);
    const sent = await session.sendHeld(sendMessage);
    expect(sent.continuation?.targetMessageId).toBe(notebook.second);
    expect(shown()).toMatchObject({ text: "", continueFocusMessageId: sent.id });
  });

  test("that continues and goes back to a step with carried text has it at once", async () => {
    const { session, shown, wait } = page;
    session.setText("carried");
    session.enterContinueFocus(notebook.second);
    await wait(350);
    session.enterContinueFocus(notebook.first);
    await wait();
    // `carried` was taken into the second message's focus first. Returning there and closing
    // without a wait must still give it back to the composer.
    session.continueFrom(notebook.second);
    session.exitFocus();
    await wait();
    expect(shown().text).toBe("carried");
  });

  test("takes an undone reply back on a new line", async () => {
    const { session, shown } = page;
    // Refused outside a focus, and below for a blank text. The result tells the caller whether the
    // text was taken.
    expect(session.restoreIntoFocus({ text: "back" })).toBe(false);
    await carry();
    expect(session.restoreIntoFocus({ text: " " })).toBe(false);
    expect(session.restoreIntoFocus({ text: "back", marks: marksOf("italic 0-4") })).toBe(true);
    // `own`, `carried` and their two line breaks make twelve characters, so the italic 0-4 of
    // `back` lands at 12-16 and the bold stays in place.
    expect(shown()).toMatchObject({ text: "own\ncarried\nback", marks: marksOf("bold 4-11, italic 12-16") });
  });
});
