/*
 * Drives the composer in a browser with keystrokes, clicks and direct calls on its session, and
 * checks what is drawn, stored, sent and announced. `renderComposer` gives a test its field and
 * session together with the database and the mocked calls of the host, so a failure can be set up
 * before the action that meets it. Sends, stores and redraws finish later, so expectations about
 * them retry through `expect.element` or `expect.poll`, while a plain `expect` reads once. The
 * platform's announcements and keyboard are fakes with state at module level, which is reset
 * before each test.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { fakeAnnounce } from "@/platform/fakes/announce";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { writeControlStylePreference } from "@/strings/preferences";
import { renderComposer } from "@/testing/composer";
import { marksOf } from "@/testing/marks";

// Vitest hoists these calls above the imports, so the composer gets the fakes too. The factory
// loads the same module that is imported above, which is why the tests can read what the composer
// announced.
vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));
vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

beforeEach(() => {
  // Emptied in place: the fake goes on writing to this very array.
  fakeAnnounce.texts.length = 0;
  fakeKeyboard.reset({ tracked: false });
});

/**
 * The exact match matters, since a name would otherwise also match as a part of a longer label.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
/**
 * A locator looks for its element when it is used, so these can be shared before anything is
 * rendered.
 */
const errorLine = page.getByTestId("composer-error");
const bar = page.getByRole("note");
/**
 * `lines(3)` is "line\nline\nline": three rows, two breaks and none at the end.
 */
const lines = (count: number) => Array(count).fill("line").join("\n");

it("draws its text, placeholder and caret legibly on a tinted plate", async () => {
  writeControlStylePreference("tinted");
  // Runs after a failed assertion as well, so the tinted style can't leak into the next tests.
  onTestFinished(() => writeControlStylePreference("glass"));
  const { field } = await renderComposer();
  const white = "rgb(255, 255, 255)";
  await expect.element(field).toHaveStyle({ color: white, caretColor: white });
  await expect.element(page.getByTestId("composer-placeholder")).toHaveStyle({ color: white });
});

describe("sending", () => {
  it("sends what was typed, empties the field and keeps its focus", async () => {
    const { field, sent } = await renderComposer();
    // The second bullet isn't typed: Enter carries the list on, so "b" is sent as "• b".
    await userEvent.type(field, "- a{Enter}b");
    await button("Send message").click();
    await expect.poll(sent).toMatchObject([{ text: "• a\n• b" }]);
    await expect.element(page.getByText("Message… (@ to mention)")).toBeVisible();
    await expect.element(field).toHaveFocus();
  });

  it("keeps the text of a failed send, and says so until the next change", async () => {
    const { field, sendMessage } = await renderComposer();
    sendMessage.mockRejectedValueOnce(new Error("disk full"));
    await userEvent.type(field, "Hello{Control>}{Enter}{/Control}");
    await expect.element(errorLine).toHaveTextContent("Message wasn’t sent. Try again.");
    // Typed without a click first, so this also needs the failed send to have left the focus and
    // the caret at the end of the text.
    await userEvent.keyboard("!");
    await expect.element(field).toHaveTextContent("Hello!");
    await expect.element(errorLine).toBeEmptyDOMElement();
  });

  it("shows a slow send as busy, sends once, and keeps only what is typed meanwhile", async () => {
    const { db, field, sendMessage, sent } = await renderComposer();
    // Holds the send open until `resolve()`, so that everything typed before it falls into the
    // time of sending.
    const disk = Promise.withResolvers<void>();
    sendMessage.mockImplementation((input) => disk.promise.then(() => db.sendMessage(input)));
    // The second Enter comes while the first send still runs and must do nothing; "Two" is typed
    // meanwhile.
    await userEvent.type(field, "One{Control>}{Enter}{Enter}{/Control}Two");
    await expect.element(button("Send message")).toHaveAttribute("aria-busy", "true");
    disk.resolve();
    // An array must match in length too, so a second message would fail here.
    await expect.poll(sent).toMatchObject([{ text: "One" }]);
    // The anchors are needed because a plain string matches a part of the content, and "OneTwo"
    // would pass.
    await expect.element(field).toHaveTextContent(/^Two$/);
  });

  it("sends attachments without a text, and reports to the host which", async () => {
    const onAttachmentsSent = vi.fn();
    const attachments = [{ id: "photo", kind: "image", storageKey: "media-photo", caption: "Sea" } as never];
    const { sendMessage, seed } = await renderComposer({ attachments, onAttachmentsSent });
    // The mock answers with a seeded message, so the photo needn't exist in the database.
    sendMessage.mockResolvedValue(await seed("stands for it"));
    await button("Send message").click();
    // One call with one argument, the list of ids: calls, arguments and ids make the three
    // brackets.
    await expect.poll(() => onAttachmentsSent.mock.calls).toEqual([[["photo"]]]);
    expect(sendMessage.mock.lastCall?.[0]).toMatchObject({ assetCaptions: { photo: "Sea" } });
  });

  it("counts near the limit and says when something didn't fit", async () => {
    const { field, session } = await renderComposer();
    const counter = page.getByTestId("message-length-counter");
    // One character below the 9,000 at which the counter appears; the "b" typed next reaches it
    // exactly.
    session.setText("a".repeat(8_999));
    await field.click();
    expect(counter.query()).toBeNull();
    await userEvent.keyboard("b");
    await expect.element(counter).toHaveTextContent("9,000 / 10,000");
    // The text is full now, so the next "b" is dropped and the error line says so, while the
    // 10,000 characters stay as they were.
    session.setText("a".repeat(10_000));
    await userEvent.keyboard("b");
    await expect.element(errorLine).toHaveTextContent("cut at the 10,000-character limit");
    expect(session.getSnapshot().text).toBe("a".repeat(10_000));
  });

  it("says that a draft couldn't be stored, until a retry has stored it", async () => {
    const { field, session, upsertDraft } = await renderComposer();
    // Rejects every write and not just one, as typing may lead to several.
    upsertDraft.mockRejectedValue(new Error("disk full"));
    await userEvent.type(field, "Keep me");
    await expect.element(errorLine).toHaveTextContent("Couldn’t save your draft.");
    upsertDraft.mockReset();
    // Stores again without a keystroke, so the error must go because of the successful write and
    // not because the text changed.
    await session.flush();
    await expect.element(errorLine).toBeEmptyDOMElement();
  });
});

describe("replying and continuing", () => {
  it("follows its target's changes, and keeps the text when cancelled by keys", async () => {
    const { db, field, session, seed } = await renderComposer();
    // Tab, breaks and double spaces must come out as single spaces in the bar's name, with none at
    // the end.
    const { id } = await seed("First \t line\n\n  second ");
    session.beginContinue(id);
    await expect.element(bar).toHaveAccessibleName("Continuing from: First line second");
    expect(fakeAnnounce.texts).toEqual(["Continuing from message"]);
    // The change is made in the database and not through the session, so the bar has to hear of it
    // from there.
    await db.editMessage({ messageId: id, text: "Changed" });
    await expect.element(bar).toHaveTextContent("Changed");

    // Two steps back with Shift+Tab lead from the field to the bar's cancel button, which Enter
    // then presses.
    await userEvent.keyboard("Mine{Shift>}{Tab}{Tab}{/Shift}{Enter}");
    await expect.element(bar).not.toBeInTheDocument();
    await expect.element(field).toHaveFocus();
    expect(session.getSnapshot()).toMatchObject({ mode: "compose", text: "Mine" });
  });

  // The first column is the session's method to call; `as const` keeps its literal type, so that
  // `session[begin]` type-checks.
  it.each([
    ["beginReply", "is deleted", "Send without reply"],
    ["beginContinue", "is deleted", "Send as a new thought"],
    ["beginReply", "moves", "Send without reply"],
  ] as const)("after %s on a message that %s, offers %j", async (begin, how, action) => {
    const { db, field, session, seed, sent, sendMessage } = await renderComposer();
    const { id } = await seed("Soon gone");
    session[begin](id);
    await userEvent.type(field, "Mine");
    const { id: destinationConversationId } = await db.conversations.createConversation();
    if (how === "moves") await db.moveMessage({ messageId: id, destinationConversationId });
    else await db.deleteMessage({ messageId: id });
    await expect.element(bar).toHaveTextContent("Original message unavailable");
    // This press sends nothing, because the target is gone. It brings up the offer that the next
    // line takes.
    await button("Send message").click();
    await button(action).click();
    await expect.poll(sent).toMatchObject([{ text: "Mine" }]);
    // `toEqual` and not `toMatchObject`: a link to the lost message that was still sent along
    // would fail here.
    expect(sendMessage.mock.lastCall?.[0]).toEqual({
      id: expect.any(String),
      conversationId: session.conversationId,
      text: "Mine",
    });
  });

  it("leaves the error of a reply with that reply", async () => {
    const { field, session, seed, sendMessage } = await renderComposer();
    // The failing send belongs to this focus, so leaving it must take the error away although the
    // text was never sent.
    session.enterFocus((await seed("One")).id);
    sendMessage.mockRejectedValueOnce(new Error("disk full"));
    await userEvent.type(field, "Mine{Control>}{Enter}{/Control}");
    await expect.element(errorLine).toHaveTextContent("Message wasn’t sent. Try again.");
    session.exitFocus();
    await expect.element(errorLine).toBeEmptyDOMElement();
  });
});

describe("editing", () => {
  it("keeps a failed edit open, and its error ends with it", async () => {
    const { field, session, seed, editMessage } = await renderComposer({
      editBubble: true,
      editContextInFocus: true,
    });
    // The draft steps aside for the edit and must be back in the field once the edit is cancelled.
    session.setText("Draft");
    session.beginEdit(await seed("Old"));
    editMessage.mockRejectedValueOnce(new Error("disk full"));
    await button("Save edit").click();
    await expect.element(errorLine).toHaveTextContent("Edit wasn’t saved. Try again.");
    await button("Cancel editing").click();
    await expect.element(field).toHaveTextContent("Draft");
    await expect.element(errorLine).toBeEmptyDOMElement();
  });

  // The columns after the title are the text of the edit, the keys pressed once the message is
  // gone, and the text left in the composer. Unchanged words are dropped, so "Draft" stays alone;
  // new ones follow the draft on a line of their own, as in "Draft\nOld!". In the last row the "!"
  // alone ends the edit, without a save.
  it.each([
    ["saved unchanged", "Old", "{Control>}{Enter}{/Control}", "Draft"],
    ["saved", "Old!", "{Control>}{Enter}{/Control}", "Draft\nOld!"],
    ["only typed into", "Old", "!", "Draft\nOld!"],
  ])(
    "ends the edit of a message that is gone when it is %s, and keeps new words",
    async (_, edited, keys, text) => {
      const { db, field, session, seed } = await renderComposer();
      const message = await seed("Old");
      session.setText("Draft");
      session.beginEdit(message);
      session.setText(edited);
      await session.flush();
      await db.deleteMessage({ messageId: message.id });
      // The keys go to whatever has the focus, so the field must have it first.
      await expect.element(field).toHaveFocus();
      await userEvent.keyboard(keys);
      await expect.element(errorLine).toHaveTextContent("This message is no longer available.");
      expect(session.getSnapshot()).toMatchObject({ mode: "compose", text });
    },
  );

  it("takes no picture that is pasted meanwhile", async () => {
    const onPasteImages = vi.fn();
    const { field, session, seed } = await renderComposer({ onPasteImages });
    const paste = () => {
      const clipboardData = new DataTransfer();
      clipboardData.items.add(new File(["picture"], "photo.png", { type: "image/png" }));
      field.element().dispatchEvent(new ClipboardEvent("paste", { clipboardData, cancelable: true }));
    };
    // Shows that a paste does arrive outside an edit; without it, the single call expected at the
    // end would prove nothing.
    paste();
    session.beginEdit(await seed("Old"));
    // The composer withdraws its paste handler when it draws the edit, so the second paste has to
    // wait for that.
    await expect.element(button("Save edit")).toBeVisible();
    paste();
    expect(onPasteImages).toHaveBeenCalledOnce();
  });

  it("puts away a keyboard that came for the edit alone", async () => {
    // Replaces the untracked keyboard that `beforeEach` sets up, as this test needs one that is
    // followed.
    fakeKeyboard.reset();
    const { field, session, seed } = await renderComposer();
    session.beginEdit(await seed("Old"));
    await expect.element(field).toHaveFocus();
    // The keyboard appears after the edit has begun, so it counts as brought by the edit, and
    // cancelling has to take the focus away again.
    fakeKeyboard.show(300);
    await button("Cancel editing").click();
    await expect.element(field).not.toHaveFocus();
  });
});

describe("mentions", () => {
  it("stores those picked for a message, and those picked while editing it", async () => {
    const { db, field, session, seed, sent } = await renderComposer();
    // The marks make the whole text a heading (8 characters here, 7 below), which is what a
    // mention can point to.
    const sea = await seed("Sea trip", marksOf("heading 0-8"));
    const sun = await seed("Sun hat", marksOf("heading 0-7"));

    await userEvent.type(field, "*On* @s");
    await button("@Sea trip").click();
    await button("Send message").click();
    await expect.poll(() => sent().length).toBe(1);
    const [message] = sent();
    await expect
      .poll(() => db.plan.mentionsOf(message.id))
      .toMatchObject([{ start: 3, end: 12, targetMessageId: sea.id }]);

    session.beginEdit(message);
    await expect.element(button("Save edit")).toBeVisible();
    await userEvent.keyboard("{Home}Go {End} @hat");
    await button("@Sun hat").click();
    await button("Save edit").click();
    await expect
      .poll(() => db.plan.mentionsOf(message.id))
      .toMatchObject([
        { start: 6, targetMessageId: sea.id },
        { start: 16, targetMessageId: sun.id },
      ]);
  });
});

describe("room", () => {
  // One row is 44 high and each further one adds 22, up to 110 for four rows; a fifth scrolls and
  // brings the offer to expand. The empty row after a final break counts, hence 66 for "a\n". A
  // lone emoji has a height of its own.
  it.each([
    ["a", 44, false],
    ["a\n", 66, false],
    [lines(3), 88, false],
    [lines(4), 110, false],
    [lines(5), 110, true],
    ["🙂", 100, false],
  ])("gives %j a field of %i; offers to expand: %s", async (text, height, offers) => {
    const { field, session } = await renderComposer();
    session.setText(text);
    await expect.element(page.getByTestId("composer-placeholder")).not.toBeInTheDocument();
    await expect.poll(() => field.element().clientHeight).toBe(height);
    expect(button("Expand composer").query() !== null).toBe(offers);
  });

  it("expands with the focus, also when empty, and collapses after a send", async () => {
    const { field } = await renderComposer({ contextual: true });
    await button("Expand editor").click();
    // Typed without a click, so the words arrive only if expanding has given the field the focus.
    await userEvent.keyboard("Long thought");
    expect(field.element().clientHeight).toBeGreaterThan(600);
    await button("Send message").click();
    await expect.poll(() => field.element().clientHeight).toBe(44);
    await expect.element(field).toHaveFocus();
  });

  it("keeps the caret of a long text in view when it collapses", async () => {
    const { field, session } = await renderComposer({ contextual: true });
    await button("Expand editor").click();
    session.setText(lines(20));
    await page.getByTestId("composer-collapse").click();
    // Twenty rows are 44 + 19 × 22 = 462 high and 110 of that shows, so the end is in view at 352.
    // The bound of 330 leaves a row's tolerance.
    await expect.poll(() => field.element().scrollTop).toBeGreaterThan(15 * 22);
  });

  it("shrinks to one line and stores its draft when put away, and comes back with the focus", async () => {
    const { db, field, session } = await renderComposer();
    session.setText(lines(6));
    await field.click();
    // A click from a script moves no focus by itself, so the composer must be what takes it from
    // the field.
    (button("Collapse composer").element() as HTMLElement).click();
    await expect.poll(() => field.element().clientHeight).toBe(44);
    await expect.element(field).not.toHaveFocus();
    await expect.poll(() => db.drafts.getDraft(session.conversationId)).toMatchObject({ text: lines(6) });
    await field.click();
    await expect.poll(() => field.element().clientHeight).toBe(110);
  });
});
