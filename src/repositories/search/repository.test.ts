/*
 * Tests the global search and the search in a conversation against a real test database, through
 * the same calls that write messages, drafts, marks and attachments. `openNotebook` gives each
 * test a notebook with one conversation and short helpers to fill and query it. Tables of queries
 * cover how words are matched and cut into snippets in several scripts. The other tests change,
 * move, delete or archive the content and search again, or send so many messages that shortlists
 * and page limits come into play. Two of them reopen the database on the same driver, to see that
 * the index is completed.
 */
import { describe, expect, test } from "vitest";
import type { AssetKind, ConversationSearchFilter } from "@/domain";
import { findInconsistencies } from "@/testing/consistency";
import { openTestDatabase } from "@/testing/database";
import { openOrvellineDatabase } from "../open";
import type { SearchOptions, SearchResult } from "./records";

/**
 * Turns the invisible signs around a match into brackets, so that expected snippets can be read in
 * the tables below.
 */
const readable = ({ snippet }: { snippet: string }) =>
  snippet.replaceAll("\uE000", "[").replaceAll("\uE001", "]");

async function openNotebook() {
  const { db, driver, clock, ids } = await openTestDatabase();
  const begin = async (title: string | null = null) =>
    (await db.conversations.createConversation({ title })).id;
  const home = await begin();
  return {
    db,
    driver,
    ids,
    clock,
    home,
    begin,
    // The clock moves on before each message, so a later one is newer and newest-first lists have
    // a definite order. Tests that need equal times call `sendMessage` themselves.
    async send(text: string, { conversationId = home, assetIds = [] as string[] } = {}) {
      clock.advance();
      return (await db.sendMessage({ conversationId, text, assetIds })).id;
    },
    // The kind serves as the name unless one is given, so a photo is called "image"; a test below
    // relies on that.
    async asset(kind: AssetKind, displayName: string = kind) {
      const input = { kind, displayName, mimeType: "x/y", sizeBytes: 1, storageKey: ids.create() };
      return (await db.assets.registerAsset(input)).id;
    },
    find: async (query: string, options?: SearchOptions) =>
      (await db.search.searchGlobal(query, options)).map(readable),
    within: (filter: ConversationSearchFilter, query = "") =>
      db.search.searchConversation(home, query, { filter }),
    // Reads the whole result in pages of two, each starting after the last result so far. It stops
    // at an empty page: 105 results take 53 pages and one more that is empty.
    async pages(query: string, options: SearchOptions) {
      const all: SearchResult[] = [];
      for (;;) {
        const page = await db.search.searchGlobal(query, {
          ...options,
          limit: 2,
          cursor: all.at(-1)?.cursor,
        });
        if (page.length === 0) return all;
        all.push(...page);
      }
    },
  };
}

describe("the global search", () => {
  const long = `${"a".repeat(50)} ☕ ${"b".repeat(150)}`;

  // Only the last word may be the beginning of a longer one: "cafe wor" finds Workshop, but "#work
  // cafe" asks for the whole tag and finds nothing. Quotes, operators and control characters must
  // neither raise a syntax error nor act as query syntax. In the long text 21 of the 50 letters
  // before the cup are cut, which leaves a snippet of 29 + 3 + 88 = 120 characters.
  test.each([
    ["cafe wor", ["[Café] #[Workshop]!"]],
    ["#work", ["Café #[Workshop]!"]],
    ["#work cafe", []],
    ["hello world", ["[hello]🤣 [world]"]],
    ["🤣", ["hello[🤣] world"]],
    ["cafe🤣", []],
    ["# !", ["Café [#]Workshop[!]"]],
    ["☕", [`…${"a".repeat(29)} [☕] ${"b".repeat(88)}…`]],
    ["  ", []],
    ['hello" OR "cafe', []],
    ["NEAR(hello world) text:* -^ \u0007", []],
    ["hello\0world", ["[hello🤣 world]"]],
    ["hello ".repeat(2000), ["[hello]🤣 world"]],
    [Array.from({ length: 2000 }, (_, index) => `#t${index}`).join(" "), []],
  ])("query %#", async (query, snippets) => {
    const { send, find } = await openNotebook();
    for (const text of ["Café #Workshop!", "hello🤣 world", long]) await send(text);
    expect(await find(query)).toEqual(snippets);
  });

  // Characters of unspaced scripts match anywhere in a run, but not across punctuation, so 東京
  // misses "東、京都". Latin words and numbers beside them still match from their beginning only:
  // "phone" misses iPhone, and "2月" misses 12月. Full-width forms and a separate voicing mark count
  // as their usual characters.
  test.each([
    ["東京", ["明日は[東京]で会議があります"]],
    ["京", ["東、[京]都", "明日は東[京]で会議があります"]],
    ["会議 明日", ["[明日]は東京で[会議]があります"]],
    ["か\u3099あり", ["明日は東京で会議[があり]ます"]],
    ["iph", ["[iPhone] case", "新しい[iPhone]を12月に"]],
    ["iph case", []],
    ["phone", []],
    ["iPhoneを", ["新しい[iPhoneを]12月に"]],
    ["2月", []],
    ["12月", ["新しいiPhoneを[12月]に", "[１２月]にＵＳＢを買う"]],
    ["１２月 usb", ["[１２月]に[ＵＳＢ]を買う"]],
    ["usb", ["[ＵＳＢ] cable", "１２月に[ＵＳＢ]を買う"]],
    ["usb ｃａｂｌｅ", ["[ＵＳＢ] [cable]"]],
    ["ข้าว", ["ฉันกิน[ข้าว]เช้า"]],
    ["ข่าว", []],
    ["图书馆", [`…${"我".repeat(12)}[图书馆]${"们".repeat(65)}…`]],
  ])("finds %j in a script without spaces", async (query, snippets) => {
    const { send, find } = await openNotebook();
    const chinese = `${"我".repeat(50)}图书馆${"们".repeat(99)}`;
    const texts = [
      "明日は東京で会議があります",
      "東、京都",
      "新しいiPhoneを12月に",
      "１２月にＵＳＢを買う",
      "iPhone case",
      "ＵＳＢ cable",
      "ฉันกินข้าวเช้า",
    ];
    for (const text of [...texts, chinese]) await send(text);
    // Both sides are sorted, so these cases check which texts are found and not their order.
    expect((await find(query)).sort()).toEqual(snippets.toSorted());
  });

  // A word is found behind letters attached to its front, as with the article in "المتحف". "תא"
  // stands in the text only across a space, and so isn't found. Vowel signs, lengthening strokes
  // and presentation forms make no difference, except that signs typed in the query are shown in
  // the snippet as the text has them.
  test.each([
    ["שבת", ["ב[שבת] אצל סבא"]],
    ["סבא שבת", ["ב[שבת] אצל [סבא]"]],
    ["תא", []],
    ["ב", ["[ב]ש[ב]ת אצל ס[ב]א"]],
    ["מתנה", ["הַ[מַתָּנָה]"]],
    ["הַמתנה", ["[הַמַתָּנָה]"]],
    ["متحف", ["ال[متحف] الجديد", "[مُتْحَف]", "[متـــحف]", "[ﻣﺘﺤﻒ] ﻻ"]],
    ["مـتحف لا", ["[ﻣﺘﺤﻒ] [ﻻ]"]],
    ["خواهم", ["می\u200C[خواهم] ۱۲"]],
    ["۱۲", ["می\u200Cخواهم [۱۲]"]],
  ])("finds %j behind an article, with and without vowel signs", async (query, snippets) => {
    const { send, find } = await openNotebook();
    const arabic = ["المتحف الجديد", "مُتْحَف", "متـــحف", "ﻣﺘﺤﻒ ﻻ", "می\u200Cخواهم ۱۲"];
    for (const text of ["בשבת אצל סבא", "הַמַתָּנָה", ...arabic]) await send(text);
    expect((await find(query)).sort()).toEqual(snippets.toSorted());
  });

  // The second message is newer and shorter, but holds the letters only inside other words. The
  // first has them as a word of its own, far down, and must both come first and be cut around that
  // place.
  test("puts a word before those that only hold its letters, and shows it first in a long text", async () => {
    const { send, find } = await openNotebook();
    await send(`ילדים וספרים ${"and more ".repeat(20)}\nים כחול`);
    await send("ילדים וספרים");
    expect(await find("ים")).toEqual([expect.stringContaining("\n[ים] כחול"), "ילד[ים] וספר[ים]"]);
  });

  // The first line holds "the" as well, so a cut around the earliest match would miss "dentist".
  test("shows the line of a text with unspaced characters that holds the most words", async () => {
    const { send, find } = await openNotebook();
    await send(`the 茶 ${"and more ".repeat(20)}\nthe whole of the week: ask the dentist`);
    expect(await find("the dentist")).toEqual(["…whole of [the] week: ask [the] [dentist]"]);
  });

  test("finds such words in titles and drafts, after every kind of change, and in an older notebook", async () => {
    const { db, driver, ids, home, begin, send, find } = await openNotebook();
    const trip = await begin("来月の東京旅行");
    await db.editMessage({ messageId: await send("古い東京"), text: "古い大阪" });
    await db.deleteMessage({ messageId: await send("あの東京") });
    await db.drafts.upsertDraft({ conversationId: home, text: "私は東京へ" });
    await db.conversations.softDeleteConversation(trip);
    // Only the draft is left: one message was edited to another city, one deleted, and the titled
    // conversation is in the trash.
    expect(await find("東京")).toEqual(["私は[東京]へ"]);
    await db.restoreConversations({ conversationIds: [trip] });
    expect(await find("東京", { entityTypes: ["conversation_title"] })).toEqual(["来月の[東京]旅行"]);
    expect(await find("大阪", { conversationId: home })).toEqual(["古い[大阪]"]);

    // Opens a second database object on the same driver, which makes it check and fill the index
    // again. Each time the restored title and the draft must be found.
    const foundOnceReopened = async () =>
      (await openOrvellineDatabase(driver, { ids })).search.searchGlobal("東京");
    // A full disk leaves it in memory, and an older version of the app knows another table.
    await driver.execAsync(`
      DROP TABLE search_letters;
      CREATE TABLE filling AS SELECT zeroblob(4096 * freelist_count) FROM pragma_freelist_count;
      PRAGMA max_page_count = 1`);
    // The blob table has used up the free pages and the file can't grow, so the dropped index
    // can't be created in it again.
    expect(await foundOnceReopened()).toHaveLength(2);
    // With the temporary index gone and room to grow, the next opening has to build the index
    // anew.
    await driver.execAsync("DROP TABLE temp.search_letters; PRAGMA max_page_count = 9999");
    expect(await foundOnceReopened()).toHaveLength(2);
    // Here the index exists but is empty, beside a table that goes by another name.
    await driver.execAsync(
      "DELETE FROM search_letters; CREATE VIRTUAL TABLE search_unspaced USING fts5(text)",
    );
    expect(await foundOnceReopened()).toHaveLength(2);
  });

  test("covers what is live, within the asked kinds and conversations", async () => {
    const { db, clock, home, begin, send, find } = await openNotebook();
    const archived = await begin("plum archived");
    await db.conversations.archiveConversation(archived);
    await db.conversations.softDeleteConversation(await begin("plum trashed"));
    await db.deleteMessage({ messageId: await send("plum deleted") });
    const messageId = await send("plum sent");
    const sentAt = clock.now();
    clock.advance();
    await db.drafts.upsertDraft({ conversationId: home, text: "plum drafted" });

    expect(await db.search.searchGlobal("plum")).toMatchObject([
      { entityType: "draft_text", messageId: null, timestamp: clock.now() },
      { documentId: `message_text:${messageId}`, messageId, conversationId: home, timestamp: sentAt },
    ]);
    // The draft, the sent message and the archived title; what was deleted or trashed stays out.
    expect(await find("plum", { includeArchived: true })).toHaveLength(3);
    expect(await db.search.searchGlobal("plum", { conversationId: archived })).toMatchObject([
      { conversationTitle: "plum archived", conversationArchived: true },
    ]);
    // Naming a kind several times must not repeat its hits.
    expect(await find("plum", { entityTypes: ["message_text", "message_text", "message_text"] })).toEqual([
      "[plum] sent",
    ]);
    // An empty list allows no kind at all, whereas an absent one allows them all.
    expect(await find("plum", { entityTypes: [] })).toEqual([]);
  });

  test.each(["tea", "!", "茶"])(
    "pages through %j without gaps or repeats, also among equals",
    async (query) => {
      const { db, clock, home, pages } = await openNotebook();
      // Seven messages share each time, and the texts come in only six variants, so many results
      // tie on score, on time or on both. Only the document id can then separate them at the edge
      // of a page.
      for (let count = 0; count < 105; count++) {
        if (count % 7 === 0) clock.advance();
        await db.sendMessage({
          conversationId: home,
          text: `${count % 2 ? "お茶tea" : "茶 tea"}${" and".repeat(count % 3)}!`,
        });
      }
      const all = await pages(query, {});
      expect(new Set(all.map((result) => result.documentId)).size).toBe(105);
      // Pairs of a requested limit and the length to expect: 0 is raised to 1, an absent limit
      // means 30, and 500 is lowered to 100.
      for (const [limit, length] of [
        [0, 1],
        [undefined, 30],
        [500, 100],
      ]) {
        expect(await db.search.searchGlobal(query, { limit })).toEqual(all.slice(0, length));
      }
    },
  );

  test("takes the right hits where many are equal, and where the best ones are filtered out", async () => {
    const { db, begin, send, find } = await openNotebook();
    const conversationId = await begin();
    await send("tea and more");
    const sent: string[] = [];
    // 450 equal hits exceed the shortlist of 400, so a shortlist cut among equals could lose the
    // newest ones, which have to come first.
    for (let count = 0; count < 450; count++) sent.push(await send("tea", { conversationId }));
    expect((await db.search.searchGlobal("tea")).map((hit) => hit.messageId)).toEqual(
      sent.slice(-30).reverse(),
    );
    // Now all the better hits are filtered out, and the single weaker one must still be reached
    // beyond the shortlist.
    await db.conversations.archiveConversation(conversationId);
    expect(await find("tea")).toEqual(["[tea] and more"]);
  });

  test("a combined message's source is found, but leaves the list of marked messages", async () => {
    const { db, home, send, find, within } = await openNotebook();
    const sourceMessageIds = [await send("hidden"), await send("other")];
    // One character more than a snippet of 120 holds, so the listed text ends in the sign for a
    // cut.
    for (const messageId of [...sourceMessageIds, await send("x".repeat(121))]) {
      await db.marks.setMessageMark(messageId, "pin", true);
    }
    const { message } = await db.mergeMessages({
      conversationId: home,
      sourceMessageIds,
      text: "both",
      mode: "collapse",
    });
    // Takes the combined message itself off the list, so that of the pinned messages only the long
    // one can remain.
    await db.marks.setMessageMark(message.id, "pin", false);

    expect(await within("all", "hidden")).toMatchObject([{ messageId: sourceMessageIds[0] }]);
    expect(await find("", { marked: "pin" })).toEqual([`${"x".repeat(120)}…`]);
    expect(await within("pin")).toHaveLength(1);
    expect(await within("favorite")).toEqual([]);
  });

  test("lists marked messages without text too", async () => {
    const { db, send, asset, pages, within } = await openNotebook();
    const photos = [await asset("image"), await asset("image")];
    const sent = [await send("", { assetIds: photos }), await send("words")];
    for (let count = 0; count < 3; count++) sent.push(await send("", { assetIds: [await asset("file")] }));
    for (const messageId of sent) await db.marks.setMessageMark(messageId, "favorite", true);

    const listed = await pages("", { marked: "favorite", entityTypes: ["message_text"] });
    // Paging through the list must also work where messages have no text to rank; the newest comes
    // first.
    expect(listed.map((result) => result.messageId)).toEqual(sent.toReversed());
    expect(listed.at(-1)).toMatchObject({ snippet: "", attachments: { kind: "image", count: 2 } });
    expect((await within("favorite")).at(-1)).toMatchObject({ messageId: sent[0], assetIds: photos });
    // With a query, the mark narrows the hits instead of listing every favorite.
    expect(await db.search.searchGlobal("words", { marked: "favorite" })).toHaveLength(1);
  });

  test("finds each picture and video by itself", async () => {
    const { send, asset, find, pages } = await openNotebook();
    const [image, gif, video] = [await asset("image"), await asset("gif"), await asset("video")];
    await send("beach day", { assetIds: [image, gif, await asset("file")] });
    await send("", { assetIds: [video] });

    // The newer message comes first, and within the older one the attachments keep their order.
    // The plain file belongs to no visual kind and is missing.
    expect(
      (await pages("", { media: "visual" })).map((result) => [result.media?.assetId, result.snippet]),
    ).toEqual([
      [video, ""],
      [image, "beach day"],
      [gif, "beach day"],
    ]);
    expect(await find("beach", { media: "visual" })).toEqual(["[beach] day", "[beach] day"]);
    expect(await find("snow", { media: "visual" })).toEqual([]);
    expect(await find("", { media: "visual", marked: "pin" })).toEqual([]);
    expect(await find("", { media: "audio" })).toEqual([]);
  });

  // Five photos in pages of two make the third page end one message and begin the other, so the
  // cursor has to tell places within a message apart. The reversed order shows that the position
  // counts, not the order in which the assets were registered.
  test("lists a message's photos in their order, also those that a duplicate shares", async () => {
    const { db, home, send, asset, pages } = await openNotebook();
    const photos: string[] = [];
    for (let count = 0; count < 5; count++) photos.push(await asset("image"));
    await send("", { assetIds: photos.toReversed() });
    await db.duplicateConversation({ conversationId: home });
    const listed = await pages("", { media: "visual" });
    expect(listed.map((result) => result.media?.assetId)).toEqual([
      ...photos.toReversed(),
      ...photos.toReversed(),
    ]);
    expect(new Set(listed.map((result) => result.messageId)).size).toBe(2);
  });
});

test("finds half-written answers until they are sent, wherever their message goes, also in an older notebook", async () => {
  const { db, driver, ids, home, begin, send } = await openNotebook();
  const [root, doomed, away] = [await send("root"), await send("doomed"), await begin()];
  const write = (originMessageId: string, kind: "reply" | "continue", text: string) =>
    db.focusDrafts.upsertFocusDraft({ conversationId: home, originMessageId, kind, text });
  await write(root, "reply", "plum #jam");
  await write(root, "continue", "plum pie");
  await write(doomed, "reply", "a plum");
  // The draft that answered this message loses its place, and its text moves to the conversation's
  // own draft.
  await db.deleteMessage({ messageId: doomed });
  // Empties the index of drafts while the drafts themselves stay, so the next opening has to add
  // them again.
  await driver.execAsync("DELETE FROM search_fts WHERE entity_type = 'draft_text'");
  await driver.execAsync("DELETE FROM search_documents WHERE entity_type = 'draft_text'");
  const { search } = await openOrvellineDatabase(driver, { ids });
  // Searches through the reopened object, while the changes below go through the first one; both
  // use the same driver.
  const found = async (query: string) =>
    (await search.searchGlobal(query))
      .map((hit) => [hit.conversationId, hit.messageId, hit.focusKind])
      .sort();
  const answers = (place: string) => [
    [place, root, "continue"],
    [place, root, "reply"],
  ];
  // The text of the last one waits for the conversation's own field.
  expect(await found("plum")).toEqual([[home, null, undefined], ...answers(home)].sort());

  await db.moveMessage({ messageId: root, destinationConversationId: away });
  // The answers follow their message into the other conversation, but the conversation's own draft
  // stays behind.
  expect(await found("plum")).toEqual([[home, null, undefined], ...answers(away)].sort());
  await db.conversations.softDeleteConversation(away);
  expect(await found("plum")).toEqual([[home, null, undefined]]);
  await db.restoreConversations({ conversationIds: [away] });
  expect(await found("#jam")).toEqual([[away, root, "reply"]]);

  const draft = { kind: "focus", originMessageId: root } as const;
  // Sending uses up the reply draft. The sent text is "jam" without the sign, so a search for the
  // tag finds neither the draft nor the message.
  await db.sendMessage({ conversationId: away, text: "jam", replyToMessageId: root, draft });
  expect(await found("#jam")).toEqual([]);
  expect(await findInconsistencies(driver)).toEqual([]);
});

test.each(["tea", "茶", "#tea"])(
  "finds attachments and links that better or newer matches of %j outnumber",
  async (query) => {
    const { db, home, send, asset, find, within } = await openNotebook();
    const assetIds = [await asset("image"), await asset("file")];
    const messageId = await send(`${query} and much more about it on https://example.org`, { assetIds });
    // The 101 plain messages are newer and shorter, and one more than the largest page. A search
    // that filtered the first page of text hits would never reach the message with the
    // attachments.
    for (let count = 0; count < 101; count++) await send(query);

    expect(await find(query, { media: "visual" })).toHaveLength(1);
    // Both words have to be in the text, so the matching first word alone isn't enough.
    expect(await find(`${query} milk`, { media: "visual" })).toEqual([]);
    for (const filter of ["photos", "docs", "links"] as const) {
      expect(await within(filter, query)).toMatchObject([{ messageId }]);
    }
    await db.conversations.archiveConversation(home);
    expect(await find(query, { media: "visual" })).toEqual([]);
    expect(await find(query, { media: "visual", includeArchived: true })).toHaveLength(1);
  },
);

describe("the search in a conversation", () => {
  test("finds attachments by their message, and documents by their name as well", async () => {
    const { begin, send, asset, within } = await openNotebook();
    const [image, gif] = [await asset("image"), await asset("gif")];
    // The names differ in the percent sign. If it acted as a wildcard, "0% d" would match both
    // files.
    const [report, other] = [await asset("file", "100% Done.pdf"), await asset("file", "100 done.pdf")];
    await send("beach", { assetIds: [image, report, gif] });
    await send("", { assetIds: [other] });
    // The same text in another conversation, whose photo must not appear in any list below.
    await send("beach", { conversationId: await begin(), assetIds: [await asset("image")] });
    const found = async (filter: ConversationSearchFilter, query?: string) =>
      (await within(filter, query)).map((item) => item.assetIds);

    expect(await found("photos")).toEqual([[image], [gif]]);
    // "image" is the photo's name, but names count only for documents.
    expect(await found("photos", "image")).toEqual([]);
    expect(await found("videos")).toEqual([]);
    // The query is trimmed and its case ignored, so "0% d" is found in "100% Done.pdf".
    expect(await found("docs", " 0% d ")).toEqual([[report]]);
    expect(await found("docs", "beach")).toEqual([[report]]);
    expect(await found("all", "beach")).toEqual([[image, report, gif]]);
    // Without a query, "all" finds nothing, while the other filters list what they cover.
    expect(await found("all")).toEqual([]);
  });

  test("lists web addresses, and with a query bare ones too", async () => {
    const { send, within } = await openNotebook();
    const messageId = await send("read https://example.org/a and https://example.org/b");
    // Holds the beginning of an address but no address, so it must not be listed.
    await send("read https:// slowly");
    await send("read example.com");

    expect(await within("links")).toMatchObject([
      { id: `message_text:${messageId}`, link: "https://example.org/a" },
    ]);
    // With a query the bare address counts and is given its scheme; the message with two addresses
    // yields only its first.
    expect((await within("links", "read")).map((item) => item.link)).toEqual([
      "https://example.com",
      "https://example.org/a",
    ]);
  });
});
