/*
 * Drives the conversation screen in a browser through its visible controls, and checks the outcome
 * in the page, the session, the route and the database. Each test gets a scene from openScene, and
 * what it stores before show is what the screen opens with; later changes through the database
 * reach the screen from outside. Checks that retry, such as expect.element and expect.poll, come
 * before plain ones like query, which look once and would otherwise run too early.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { showBanner } from "@/design/banner/banners";
import { renderCounts } from "@/diagnostics/performanceProbes";
import { DAY_MS } from "@/domain";
import { pressBack } from "@/platform/routing/back";
import { readFirstChatId, writeFirstChatId } from "@/shell/firstLaunch/preferences";
import {
  button,
  chooseAction,
  chooseOption,
  combineTwo,
  field,
  header,
  menuItem,
  openScene,
  write,
} from "@/testing/conversationScreen";
import { fingersOn } from "@/testing/fingers";
import { holdLongTimers } from "@/testing/longTimers";

// Clearing the storage keeps one test's settings, such as the choice of the plain field, out of
// the next. The size is set again because a test below changes it.
beforeEach(async () => {
  localStorage.clear();
  await page.viewport(390, 844);
});

// The id is written before show, so the screen already opens as the first conversation. The
// missing header is checked once, after the prompt has appeared, since a check before the first
// draw would pass for nothing.
test("the first conversation gets its header with its first message, and Back leads home", async () => {
  const { id, show } = await openScene();
  writeFirstChatId(id);
  await show();
  await expect.element(field).toHaveFocus();
  await expect.element(page.getByText("Write your first thought")).toBeVisible();
  expect(header.query()).toBeNull();

  await write("Hello");
  await button("Back").click();
  await expect.element(page.getByText("Home")).toBeVisible();
  // Having got a message, the conversation no longer counts as the first, so the stored id must be
  // gone.
  expect(readFirstChatId()).toBeNull();
});

// No message is sent here: leaving alone must be enough to clear the stored id.
test("Escape leads home from the first conversation while it is still empty", async () => {
  const { id, show } = await openScene();
  writeFirstChatId(id);
  await show();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByText("Home")).toBeVisible();
  expect(readFirstChatId()).toBeNull();
});

// The conversation is deleted while its id is still stored as the first. The first conversation
// otherwise opens without a header, and here that would leave no Back button.
test("a conversation that is gone says so under a header, also when it was the first", async () => {
  const { db, id, show } = await openScene();
  writeFirstChatId(id);
  await db.deleteConversations({ conversationIds: [id] });
  await show();
  await expect.element(page.getByText("This conversation is no longer available.")).toBeVisible();
  await expect.element(button("Back")).toBeVisible();
  expect(field.query()).toBeNull();
});

// The first letter is typed before the counts are taken, so a draw caused by the field ceasing to
// be empty doesn't matter. The letters after it must add none.
test("typing draws neither the screen nor the timeline again", async () => {
  const { send, show, session } = await openScene();
  await send("Tram 28");
  await show();
  await expect.element(page.getByText("Tram 28", { exact: true })).toBeVisible();
  await userEvent.type(field, "a");
  const draws = () => ["conversation_screen", "timeline"].map((name) => renderCounts.get(name));
  const before = draws();
  await userEvent.keyboard("nd a few more");
  // Flushing before the comparison brings the session's outstanding work into the count as well.
  await session.flush();
  expect(draws()).toEqual(before);
});

// The count starts from the message that is continued: One and Two make 2, and Three makes 3.
// Waiting for each count also makes sure that the focus has moved on before the next message is
// written.
test("each message sent in a continue focus continues the one before", async () => {
  const { db, id, send, show } = await openScene();
  const first = await send("One");
  await show();
  await chooseAction("One", "Write", "Continue");
  await expect.element(field).toHaveFocus();
  await write("Two");
  await expect.element(page.getByTestId("focus-count")).toHaveTextContent("2 messages");
  await write("Three");
  await expect.element(page.getByTestId("focus-count")).toHaveTextContent("3 messages");

  const [last] = await db.messages.getLatestMessages(id, 1);
  // The lineage is read backwards from the newest message. Had Three continued One instead of Two,
  // the list would be One, Three.
  const lineage = await db.relations.getContinuationLineage(last?.id ?? "", { before: 5, after: 0 });
  expect(lineage?.nodes.map((node) => node.message?.text)).toEqual(["One", "Two", "Three"]);
  expect(lineage?.nodes[0]?.messageId).toBe(first);
});

// One has two continuations, Two and Aside. With Two deleted, the thought must fall back to One
// and not jump to Aside, and the letters typed so far must stay.
test("a thought goes on from the last step that is left, with what was typed, and closes when it is moved", async () => {
  const { db, id, send, show, session } = await openScene();
  const first = await send("One");
  const second = await send("Two", { continueFromMessageId: first });
  await send("Aside", { continueFromMessageId: first });
  await show();
  await chooseAction("Two", "Write", "Continue");
  await expect.element(field).toHaveFocus();
  await userEvent.type(field, "Thr");
  await db.deleteMessage({ messageId: second });
  // The wait comes before the rest is written, or the message could still be sent towards the
  // deleted step. "Thr" and "ee" then arrive as one text, "Three".
  await expect.poll(() => session.getSnapshot().continueFocusMessageId).toBe(first);
  await write("ee");
  const [third] = await db.messages.getLatestMessages(id, 1);
  expect(third).toMatchObject({ text: "Three", continuation: { targetMessageId: first } });

  const { id: destinationConversationId } = await db.conversations.createConversation();
  // Now the last step of the thought itself leaves for another conversation, which leaves the open
  // focus nothing to go on from here.
  await db.moveMessage({ messageId: third?.id ?? "", destinationConversationId });
  await expect.element(page.getByTestId("continue-focus")).not.toBeInTheDocument();
});

// The chain is One, Two, Three, but Three has gone into the combination "Both". Continuing Two
// therefore starts at Two, until the undoing gives Three back as a later step.
test("a thought goes on from a step that an undone combination gives back, but not from one after a chosen step", async () => {
  const { db, id, send, show, session } = await openScene();
  const first = await send("One");
  const second = await send("Two", { continueFromMessageId: first });
  const third = await send("Three", { continueFromMessageId: second });
  const sourceMessageIds = [third, await send("Other")];
  const { mergeId } = await db.mergeMessages({ conversationId: id, sourceMessageIds, text: "Both" });
  const router = await show();
  await chooseAction("Two", "Write", "Continue");
  await expect.element(field).toHaveFocus();
  await userEvent.type(field, "Fo");
  // The combination is undone while another screen covers this one, so the focus has to catch up
  // with a change made out of its sight.
  router.push(`/conversation-favorites/${id}`);
  await expect.element(field).not.toBeVisible();
  await db.undoMerge({ mergeId });
  // By this answer the thought has its own.
  await db.navigation.resolveConversationTarget(second);
  router.back();
  await expect.poll(() => session.getSnapshot().continueFocusMessageId).toBe(third);
  await write("ur");
  const latest = async () => (await db.messages.getLatestMessages(id, 1))[0];
  // "Fo" was typed when Two was the last step, yet "Four" continues Three, the step that came
  // back.
  expect(await latest()).toMatchObject({ text: "Four", continuation: { targetMessageId: third } });

  // Two is chosen by hand this time, although Three and Four follow it. A chosen step is kept, so
  // Aside branches off from Two.
  await chooseAction("Two", "Write", "Continue");
  await write("Aside");
  expect(await latest()).toMatchObject({ text: "Aside", continuation: { targetMessageId: second } });
});

// The plain field is chosen in the storage before the screen is drawn. Merging takes the composer
// away, and the open panel must not stay behind without it.
test("the plain field's format panel goes with the composer", async () => {
  localStorage.setItem("orvelline.development.field", "plain");
  const { send, show } = await openScene();
  await send("One");
  await show();
  await userEvent.type(field, "half a thought");
  await button("Formatting").click();
  await expect.element(page.getByTestId("text-tools-panel")).toBeVisible();
  await chooseAction("One", "Organize", "Merge");
  await expect.element(page.getByTestId("text-tools-panel")).not.toBeInTheDocument();
});

// The words are typed into the conversation's own field before the replies open, so they have to
// outlast the opening, the move and its undoing. The second conversation is there to give the move
// a destination.
test("what one was writing stays when a message whose replies are open is moved, and when that is undone", async () => {
  const { db, send, show } = await openScene();
  holdLongTimers();
  const root = await send("Root");
  await send("Reply", { replyToMessageId: root });
  await db.conversations.createConversation({ title: "Elsewhere" });
  await show();
  await userEvent.type(field, "Half a thought");
  await page.getByRole("button", { name: /1 reply/ }).click();
  await chooseAction("Reply", "Organize", "Move");
  await page.getByTestId("destination-row").click();
  await button("Undo move").click();
  await expect.element(page.getByText("Root", { exact: true })).toBeVisible();
  await expect.element(field).toHaveTextContent("Half a thought");
});

// The replies nest as Root, Reply, Deep. A target opens the replies of its parent, so Deep gives
// Reply as the origin; Back then goes to Root and after that to no focus.
test("a target deep in a thread opens its focus, and Back climbs it level by level", async () => {
  const { send, show, session } = await openScene();
  const root = await send("Root");
  const reply = await send("Reply", { replyToMessageId: root });
  const deep = await send("Deep", { replyToMessageId: reply });
  await show(`?focusMessage=${deep}`);
  const origin = () => session.getSnapshot().focusOriginMessageId;
  await expect.poll(origin).toBe(reply);
  await expect.element(button("Back to previous replies")).toBeVisible();

  pressBack();
  await expect.poll(origin).toBe(root);
  pressBack();
  await expect.poll(origin).toBeNull();
  await expect.element(header).toBeVisible();
});

// Both changes are made through the scene and not by the composer, so the screen has to notice
// them while it is open.
test.for(["has a message", "is archived"])(
  "the first conversation gets its header when it %s",
  async (how) => {
    const { db, id, send, show } = await openScene();
    writeFirstChatId(id);
    await show();
    await expect.element(field).toHaveFocus();
    await (how === "is archived" ? db.conversations.archiveConversation(id) : send("From elsewhere"));
    await expect.element(button("Back")).toBeVisible();
    expect(readFirstChatId()).toBeNull();
  },
);

// Opacity is polled because the backdrop fades in; the scrim's colour is read once that has ended.
test("no word of the conversation shows through a focus", async () => {
  const { send, show } = await openScene();
  await send("Tram 28");
  await show();
  await chooseAction("Tram 28", "Write", "Reply");
  const backdrop = page.getByTestId("thought-focus-backdrop");
  await expect.poll(() => getComputedStyle(backdrop.element()).opacity).toBe("1");
  const scrim = getComputedStyle(backdrop.element().firstElementChild as Element);
  // Browsers report an opaque colour as rgb( and a translucent one as rgba(, so the pattern fails
  // as soon as the scrim lets anything through.
  expect([scrim.opacity, scrim.backgroundColor]).toEqual(["1", expect.stringMatching(/^rgb\(/)]);
});

// Sixty replies are more than one page holds. The list counts from 0 and the texts from 1, so
// replies[54] is "Answer 55" and replies[1] is "Answer 2".
test("a target lands on its reply beyond the first page, also in a focus that is open already", async () => {
  const { send, show } = await openScene();
  const root = await send("Root");
  const replies = [];
  for (let number = 1; number <= 60; number += 1)
    replies.push(await send(`Answer ${number}`, { replyToMessageId: root }));
  // The exact match matters: without it "Answer 2" would also find "Answer 20" and its neighbours.
  const answer = (number: number) =>
    page.getByTestId("relation-focus").getByText(`Answer ${number}`, { exact: true });
  const router = await show(`?focusMessage=${replies[54]}`);
  await expect.element(answer(55)).toBeInViewport();

  // Only the route's parameter changes here. The focus stays open and has to move from near the
  // end of its list to the beginning.
  router.setParams({ focusMessage: replies[1] });
  await expect.element(answer(2)).toBeInViewport();
});

// Each row is a way to leave the replies. The two mentions differ in where they lead: Tower is a
// note in the timeline, while Bridge is itself a reply and opens the replies of Tower.
test.for<[string, () => unknown]>([
  ["Done", () => page.getByTestId("thought-focus-close").click()],
  ["Back", pressBack],
  ["a mention of a note", () => page.getByRole("link", { name: "@Tower" }).click()],
  ["a mention of another reply", () => page.getByRole("link", { name: "@Bridge" }).click()],
])(
  "a restart opens the replies that a target led to, but not after they were left by %s",
  async ([, leave]) => {
    const { db, send, show, session } = await openScene();
    const tower = await send("Tower");
    const bridge = await send("Bridge", { replyToMessageId: tower });
    const root = await send("Root");
    const reply = await send("See @Tower, @Bridge", { replyToMessageId: root });
    await db.plan.saveMentions(reply, [
      { start: 4, end: 10, targetMessageId: tower, label: "Tower" },
      { start: 12, end: 19, targetMessageId: bridge, label: "Bridge" },
    ]);
    const router = await show(`?focusMessage=${reply}`);
    // The route's parameter stands for what a restart would open. It must survive the opening of
    // the replies and be gone once they are left.
    const target = () => router.state.getSnapshot().top.params.focusMessage;
    await expect.poll(() => session.getSnapshot().focusOriginMessageId).toBe(root);
    expect(target()).toBe(reply);
    await leave();
    await expect.poll(target).toBeUndefined();
    // The origin isn't compared with null, because the mention of Bridge leaves Root's replies for
    // those of another message.
    expect(session.getSnapshot().focusOriginMessageId).not.toBe(root);
  },
);

// A target alone would open its parent's replies, here those of Root. With draft=reply the view of
// Reply itself opens, since the draft belongs to that message.
test("the draft of an answer opens in its view, and isn't in the conversation's own field", async () => {
  const { db, id, send, show, session } = await openScene();
  const root = await send("Root");
  const reply = await send("Reply", { replyToMessageId: root });
  const draft = { conversationId: id, originMessageId: reply };
  await db.focusDrafts.upsertFocusDraft({ ...draft, text: "Half an answer" });
  const router = await show(`?focusMessage=${reply}&draft=reply`);
  await expect.element(page.getByTestId("relation-focus")).toBeVisible();
  await expect.element(field).toHaveTextContent("Half an answer");
  expect(session.getSnapshot().focusOriginMessageId).toBe(reply);
  // Back climbs from Reply to Root, as with nested replies, and drops the target from the route on
  // the way.
  pressBack();
  await expect.poll(() => session.getSnapshot().focusOriginMessageId).toBe(root);
  // A restart doesn't open the view that was left.
  await expect.poll(() => router.state.getSnapshot().top.params.focusMessage).toBeUndefined();
  await page.getByTestId("thought-focus-close").click();
  // The anchored pattern asks for a field with no text at all. The draft is still stored under its
  // own message, as the next check shows.
  await expect.element(field).toHaveTextContent(/^$/);
  expect(await db.focusDrafts.getFocusDraft(id, reply)).toMatchObject({ text: "Half an answer" });
});

// The newest message is an answer to Note 1, so it belongs to that note's replies. The button has
// to end at Note 60 and must not open the replies to reach the answer.
test("the way to the latest leads to the timeline's end, also when the newest message is a reply", async () => {
  const { send, show } = await openScene();
  const first = await send("Note 1");
  for (let number = 2; number <= 60; number += 1) await send(`Note ${number}`);
  await send("Answer", { replyToMessageId: first });
  await show(`?focusMessage=${first}`);
  await button("Go to the latest message").click();
  await expect.element(page.getByText("Note 60", { exact: true })).toBeInViewport();
  expect(page.getByTestId("relation-focus").query()).toBeNull();
});

// By date alone, the new messages would sort above the sixty that are dated a year ahead, and so
// far out of view.
test("what is sent is in view, also above pages of messages that a wrong clock has dated a year ahead", async () => {
  const { send, show } = await openScene();
  await send("Before");
  // The mocked clock answers with one fixed moment, 365 days of 86,400,000 ms from now. It is
  // restored before the screen opens, so the messages written there get the real time.
  const clock = vi.spyOn(Date, "now").mockReturnValue(Date.now() + 365 * 86_400_000);
  for (let number = 1; number <= 60; number += 1) await send(`Ahead ${number}`);
  clock.mockRestore();
  await show();
  await expect.element(page.getByText("Ahead 60", { exact: true })).toBeInViewport();
  for (const text of ["One", "Two", "Three"]) {
    await write(text);
    await expect.element(page.getByText(text, { exact: true })).toBeInViewport();
  }
});

// In each row the second value is the text in the composer beforehand and the third is what it
// must hold at the end. Returned words come first, so "my words" goes on the line above "carried".
test.for([
  ["alone", "", "my words"],
  ["before those carried into the focus above", "carried", "my words\ncarried"],
])("words written to a message that is then deleted return to the composer, %s", async ([, first, all]) => {
  const { db, send, show, session } = await openScene();
  const root = await send("Root");
  const messageId = await send("Green", { replyToMessageId: root });
  await session.ready();
  // This text is set before the screen opens, and the poll below checks that the focus on Root has
  // taken it over.
  session.setText(first ?? "");
  await show(`?focusMessage=${messageId}`);
  await expect.element(page.getByTestId("relation-focus-list")).toBeVisible();
  await expect.poll(() => session.getSnapshot()).toMatchObject({ focusOriginMessageId: root, text: first });
  // Green is sought inside the focus and its menu is opened by a right click. The loop then goes
  // through the submenu: Write first, then Continue.
  await page.getByTestId("relation-focus").getByText("Green", { exact: true }).click({ button: "right" });
  for (const entry of ["Write", "Continue"]) await menuItem(entry).click();
  await expect.poll(() => session.getSnapshot().continueFocusMessageId).toBe(messageId);
  await userEvent.type(field, "my words");
  // The deletion closes the inner focus while its words are unsent. Closing the outer one as well
  // must bring both texts together in the plain composer.
  await db.deleteMessage({ messageId });
  await expect.element(page.getByTestId("continue-focus")).not.toBeInTheDocument();
  await page.getByTestId("thought-focus-close").click();
  await expect.poll(() => session.getSnapshot()).toMatchObject({ mode: "compose", text: all });
});

// The layers lie over one another, so each Back is followed by a check of what it has uncovered.
// Closing two at once would fail at the check between them.
test("Back takes one layer at a time: the question, the large editor, the edit", async () => {
  const { send, show, session } = await openScene();
  await send("Tram 28");
  await show();
  await chooseAction("Tram 28", "Delete");
  await expect.element(page.getByText("Delete Message?")).toBeVisible();
  pressBack();
  await expect.element(page.getByText("Delete Message?")).not.toBeInTheDocument();

  await chooseAction("Tram 28", "Write", "Edit");
  // The line breaks make the field several lines tall before the large editor is opened. They
  // bring no question on leaving, unlike the changed words in the next test.
  await userEvent.type(field, "{Enter}{Enter}{Enter}{Enter}");
  await button("Expand composer").click();
  pressBack();
  await expect.element(page.getByTestId("edit-message-bubble")).toBeVisible();
  pressBack();
  await expect.element(header).toBeVisible();
  expect(session.getSnapshot()).toMatchObject({ mode: "compose", text: "" });
});

// Back on the question itself means no: the question closes and the edit keeps its words. A
// further Back asks again, and only Discard ends the edit.
test("Back asks before it drops changed words", async () => {
  const { send, show, session } = await openScene();
  const question = page.getByText("Discard your edits?");
  await send("Tram 28");
  await send("Night train");
  await show();
  await chooseAction("Tram 28", "Write", "Edit");
  await userEvent.type(field, " at noon");
  pressBack();
  await expect.element(question).toBeVisible();
  pressBack();
  await expect.element(question).not.toBeInTheDocument();
  expect(session.getSnapshot()).toMatchObject({ mode: "edit", text: "Tram 28 at noon" });
  pressBack();
  await button("Discard").click();
  await expect.poll(() => session.getSnapshot().mode).toBe("compose");

  // The same rule holds for a combined text that was changed in its preview. Discarding it also
  // ends the selection of messages.
  await chooseAction("Tram 28", "Organize", "Merge");
  await page.getByRole("checkbox", { name: /Night train/ }).click();
  await combineTwo();
  await button("Edit").click();
  await userEvent.type(page.getByRole("textbox", { name: "Combined message" }), " and on foot");
  pressBack();
  await button("Discard").click();
  await expect.element(page.getByTestId("merge-selection-bar")).not.toBeInTheDocument();
});

// The combination is kept in the session before the screen opens, as if left from an earlier
// visit. The poll asks only whether the bar exists, not whether it can be seen, to press Back as
// early as possible.
test("Back asks before it drops a restored combination, also before its preview shows", async () => {
  const { send, show, session } = await openScene();
  const sourceIds = [await send("Tram 28"), await send("Night train")];
  session.keepSideText({ kind: "combination", sourceIds, text: "By rail", marks: [] });
  await show();
  await expect.poll(() => page.getByTestId("merge-selection-bar").query()).not.toBeNull();
  pressBack();
  await expect.element(page.getByText("Discard your edits?")).toBeVisible();
  // While the question is open the words are still kept. They go only after Discard.
  expect(session.sideText()).toMatchObject({ text: "By rail" });
  await button("Discard").click();
  await expect.poll(session.sideText).toBeNull();
});

// The undoing happens while the replies to the combined message are open. The preview must wait,
// since showing at once would put it over that focus.
test("the words of a combination that was undone from a focus return once that has closed", async () => {
  const { send, show, session } = await openScene();
  holdLongTimers();
  const sourceIds = [await send("Tram 28"), await send("Night train")];
  session.keepSideText({ kind: "combination", sourceIds, text: "By rail", marks: [] });
  await show();
  await expect.element(button("Combine messages")).toBeEnabled();
  // Not by touch, because the card covers the button until it has risen.
  (button("Combine messages").element() as HTMLElement).click();
  const preview = page.getByTestId("merge-result-body");
  await expect.element(preview).not.toBeInTheDocument();
  await chooseAction("By rail", "Write", "Reply");
  await page.getByTestId("undo-feedback").getByText("Undo").click();
  await expect.element(page.getByText("Combination undone").first()).toBeInTheDocument();
  // This is looked up once, after the undoing has been announced, so it catches a preview that
  // came too early. Closing the focus is what lets it appear.
  expect(preview.query()).toBeNull();
  await page.getByTestId("thought-focus-close").click();
  await expect.element(preview).toHaveTextContent("By rail");
});

// The edit is begun in the session directly, because an archived conversation has no composer to
// begin it from. Nothing shows until the unarchiving brings the composer back.
test("archiving puts a notice in the composer's place, and a stored edit waits for the unarchiving", async () => {
  const { send, show, session } = await openScene();
  const messageId = await send("Tram 28");
  await show();
  await chooseOption("Archive");
  await expect.element(page.getByText("Archived conversation")).toBeVisible();
  expect(field.query()).toBeNull();

  session.beginEdit({ id: messageId, text: "Tram 28" });
  await chooseOption("Unarchive");
  await expect.element(page.getByTestId("edit-message-bubble")).toBeVisible();
});

// The read of the conversation never settles, which holds the screen in its loading state for the
// whole test. Field and menu have to work regardless.
test("a message can be answered before all is known of the conversation", async () => {
  const { db, send, show } = await openScene();
  await send("One");
  await show("", { conversations: { ...db.conversations, getConversation: () => new Promise(() => {}) } });
  await expect.element(field).toBeVisible();
  await chooseAction("One", "Write", "Reply");
  await expect.element(page.getByTestId("relation-focus")).toBeVisible();
});

// The screen reads marks through a wrapper that can be made to fail, while the test reads them
// from the database itself. So the pin can be seen to be stored although the screen couldn't read
// it.
test("another press shows a pin that couldn't be read after the first", async () => {
  const { db, id, send, show } = await openScene();
  await send("One");
  const getConversationMarks = vi.fn(db.marks.getConversationMarks);
  await show("", { marks: { ...db.marks, getConversationMarks } });
  await expect.element(field).toBeVisible();
  getConversationMarks.mockRejectedValue(new Error("disk"));
  await chooseAction("One", "Organize", "Pin");
  await expect.poll(async () => (await db.marks.getConversationMarks(id)).pins.length).toBe(1);
  getConversationMarks.mockImplementation(db.marks.getConversationMarks);
  // The menu still offers Pin, as the screen hasn't learned of the first one. This press reads the
  // marks again, now with success, and the banner appears.
  await chooseAction("One", "Organize", "Pin");
  await expect.element(page.getByTestId("pinned-banner")).toBeVisible();
});

// The banner lives for a day and outlives its screen, so it can't simply run out before the pin or
// the edit comes.
test("a banner that stays all day lies neither over a new pin nor over an edit", async () => {
  const { send, show } = await openScene();
  await send("One");
  await show();
  await expect.element(field).toBeVisible();
  showBanner({ topic: "update", text: "New version", lifetimeMs: DAY_MS, outlivesScreen: true });
  const banner = page.getByTestId("undo-feedback");
  await expect.element(banner).toBeVisible();

  await chooseAction("One", "Organize", "Pin");
  const pin = page.getByTestId("pinned-banner");
  await expect.element(pin).toBeVisible();
  const topOf = (element: Element) => element.getBoundingClientRect().top;
  // The distance is polled because the banner has to move down once the pin appears: its top must
  // end up more than 40 pixels below the pin's.
  await expect.poll(() => topOf(banner.element()) - topOf(pin.element())).toBeGreaterThan(40);

  await chooseAction("One", "Write", "Edit");
  await expect.element(button("Save edit")).toBeVisible();
  await expect.element(banner).not.toBeVisible();
});

// The three options build on each other: the renamed conversation is duplicated, and the duplicate
// is what gets thrown away.
test("the options rename, duplicate and throw away", async () => {
  const { db, id, show } = await openScene();
  const router = await show();
  await chooseOption("Customize");
  await page.getByLabelText("Conversation title").fill("Porto");
  await button("Save").click();
  await expect.element(header).toHaveTextContent("Porto");

  await chooseOption("Duplicate");
  await button("Duplicate").click();
  await expect.element(page.getByTestId("header-duplicated-tag")).toBeVisible();
  // The duplicate takes the place of the original in the route, so there is nothing to go back to.
  expect(router.canGoBack()).toBe(false);

  // Both screens may be drawn for a moment during the change. Waiting for a single header keeps
  // the next option from opening on the wrong one.
  await expect.poll(() => header.all().length).toBe(1);
  await chooseOption("Move to Recycle Bin");
  await button("Move to Recycle Bin").click();
  await expect.element(page.getByText("Home")).toBeVisible();
  // Only the original is left in the list, which proves that the duplicate went to the bin.
  expect((await db.conversations.listConversations()).map((conversation) => conversation.id)).toEqual([id]);
});

// The menu is opened again after the failure: had the screen taken the pin as done, the entry
// would no longer read Pin.
test("an option that fails says so and changes nothing", async () => {
  const { db, show } = await openScene();
  const pinConversation = vi.fn().mockRejectedValue(new Error("disk full"));
  await show("", { conversations: { ...db.conversations, pinConversation } });
  await chooseOption("Pin");
  await expect.element(page.getByText("Couldn’t change the conversation")).toBeVisible();
  await button("OK").click();
  await button("Conversation options").click();
  await expect.element(menuItem("Pin")).toBeVisible();
});

test("opened from a preview, it takes touches once it is ready", async () => {
  const { send, show } = await openScene();
  await send("Tram 28");
  await show("?nativePreviewToken=1");
  // A click waits for the screen to take touches; typing doesn't, and would be lost.
  await field.click();
  await write("Ready");
  await expect.element(page.getByText("Ready", { exact: true })).toBeVisible();
});

// At 320 pixels of height both strips fit, at 280 the favourites have gone, and at 240 the pins as
// well. The rows run from tall to low, so each step removes at most one strip.
test("pins and favourites leave the header one by one where no note would stay in sight", async () => {
  const { db, send, show } = await openScene();
  for (const kind of ["pin", "favorite"] as const)
    await db.marks.setMessageMark(await send(kind), kind, true);
  await show();
  const strips = () => ["pinned-banner", "favorite-chips"].map((id) => page.getByTestId(id).query() !== null);
  const { innerWidth, innerHeight } = window;
  for (const [height, shown] of [
    [320, [true, true]],
    [280, [true, false]],
    [240, [false, false]],
  ] as const) {
    await page.viewport(667, height);
    await expect.poll(strips).toEqual(shown);
  }
  await page.viewport(innerWidth, innerHeight);
});

// The messages have several lines each, so together they are taller than the screen and a pull can
// scroll them back. Two pins are needed for a pull to turn from one to the other.
test("a pull opens the info panel, unless it scrolls the messages back or turns the pins", async () => {
  const { db, send, show } = await openScene();
  for (let day = 1; day <= 12; day++) await send(`Day ${day}\n\n\nA long way`);
  for (const pin of ["Bread", "Wine"]) await db.marks.setMessageMark(await send(pin), "pin", true);
  await show();
  const pins = page.getByTestId("pinned-banner-main");
  await expect.element(pins).toHaveTextContent("Bread");
  // The pins may be there before the messages.
  await expect.element(page.getByTestId("message-canvas").last()).toBeInViewport();
  // One finger goes down at the given height, moves 30 pixels and then on to 200 in all, and
  // lifts. A frame is awaited before looking for the panel's title, so that its drawing has a
  // chance to happen.
  const pull = async (testId: string, from: number) => {
    const element = page.getByTestId(testId).first().element();
    fingersOn(element)
      .put(1, 200, from)
      .move(1, 200, from + 30)
      .move(1, 200, from + 200)
      .lift(1);
    await new Promise(requestAnimationFrame);
    return page.getByTestId("temporal-card-title").query() !== null;
  };
  expect(await pull("message-canvas", 125)).toBe(false);
  expect(await pull("pinned-banner-main", 80)).toBe(false);
  await expect.element(pins).toHaveTextContent("Wine");
  // The header comes last because this pull does open the panel, and an open panel would make the
  // other two answers true.
  expect(await pull("conversation-header", 30)).toBe(true);
});
