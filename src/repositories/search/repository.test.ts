import { describe, expect, test } from "vitest";
import type { AssetKind, ConversationSearchFilter } from "@/domain";
import { openTestDatabase } from "@/testing/database";
import type { SearchOptions, SearchResult } from "./records";

const readable = ({ snippet }: { snippet: string }) =>
  snippet.replaceAll("\uE000", "[").replaceAll("\uE001", "]");

async function openNotebook() {
  const { db, clock, ids } = await openTestDatabase();
  const begin = async (title: string | null = null) =>
    (await db.conversations.createConversation({ title })).id;
  const home = await begin();
  return {
    db,
    clock,
    home,
    begin,
    async send(text: string, { conversationId = home, assetIds = [] as string[] } = {}) {
      clock.advance();
      return (await db.sendMessage({ conversationId, text, assetIds })).id;
    },
    async asset(kind: AssetKind, displayName: string = kind) {
      const input = { kind, displayName, mimeType: "x/y", sizeBytes: 1, storageKey: ids.create() };
      return (await db.assets.registerAsset(input)).id;
    },
    find: async (query: string, options?: SearchOptions) =>
      (await db.search.searchGlobal(query, options)).map(readable),
    within: (filter: ConversationSearchFilter, query = "") =>
      db.search.searchConversation(home, query, { filter }),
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
    expect(await find("plum", { includeArchived: true })).toHaveLength(3);
    expect(await db.search.searchGlobal("plum", { conversationId: archived })).toMatchObject([
      { conversationTitle: "plum archived", conversationArchived: true },
    ]);
    expect(await find("plum", { entityTypes: ["message_text", "message_text", "message_text"] })).toEqual([
      "[plum] sent",
    ]);
    expect(await find("plum", { entityTypes: [] })).toEqual([]);
  });

  test.each(["tea", "!"])("pages through %j without gaps or repeats, also among equals", async (query) => {
    const { db, clock, home, pages } = await openNotebook();
    for (let count = 0; count < 105; count++) {
      if (count % 7 === 0) clock.advance();
      await db.sendMessage({ conversationId: home, text: `tea${" and".repeat(count % 3)}!` });
    }
    const all = await pages(query, {});
    expect(new Set(all.map((result) => result.documentId)).size).toBe(105);
    for (const [limit, length] of [
      [0, 1],
      [undefined, 30],
      [500, 100],
    ]) {
      expect(await db.search.searchGlobal(query, { limit })).toEqual(all.slice(0, length));
    }
  });

  test("a combined message's source leads to it, and leaves the list of marked messages", async () => {
    const { db, home, send, find, within } = await openNotebook();
    const sourceMessageIds = [await send("hidden"), await send("other")];
    for (const messageId of [...sourceMessageIds, await send("x".repeat(121))]) {
      await db.marks.setMessageMark(messageId, "pin", true);
    }
    const { message } = await db.mergeMessages({
      conversationId: home,
      sourceMessageIds,
      text: "both",
      mode: "collapse",
    });
    await db.marks.setMessageMark(message.id, "pin", false);

    expect(await within("all", "hidden")).toMatchObject([{ collapsedIntoMessageId: message.id }]);
    expect(await find("", { marked: "pin" })).toEqual([`${"x".repeat(120)}…`]);
    expect(await within("pin")).toHaveLength(1);
    expect(await within("favorite")).toEqual([]);
  });

  test("finds each picture and video by itself", async () => {
    const { send, asset, find, pages } = await openNotebook();
    const [image, gif, video] = [await asset("image"), await asset("gif"), await asset("video")];
    await send("beach day", { assetIds: [image, gif, await asset("file")] });
    await send("", { assetIds: [video] });

    expect(
      (await pages("", { media: "visual" })).map((result) => [result.media?.assetId, result.snippet]),
    ).toEqual([
      [video, ""],
      [gif, "beach day"],
      [image, "beach day"],
    ]);
    expect(await find("beach", { media: "visual" })).toEqual(["[beach] day", "[beach] day"]);
    expect(await find("snow", { media: "visual" })).toEqual([]);
    expect(await find("", { media: "visual", marked: "pin" })).toEqual([]);
    expect(await find("", { media: "audio" })).toEqual([]);
  });
});

describe("the search in a conversation", () => {
  test("finds attachments by their message, and documents by their name as well", async () => {
    const { begin, send, asset, within } = await openNotebook();
    const [image, gif] = [await asset("image"), await asset("gif")];
    const [report, other] = [await asset("file", "100% Done.pdf"), await asset("file", "100 done.pdf")];
    await send("beach", { assetIds: [image, report, gif] });
    await send("", { assetIds: [other] });
    await send("beach", { conversationId: await begin(), assetIds: [await asset("image")] });
    const found = async (filter: ConversationSearchFilter, query?: string) =>
      (await within(filter, query)).map((item) => item.assetIds);

    expect(await found("photos")).toEqual([[image], [gif]]);
    expect(await found("photos", "image")).toEqual([]);
    expect(await found("videos")).toEqual([]);
    expect(await found("docs", " 0% d ")).toEqual([[report]]);
    expect(await found("docs", "beach")).toEqual([[report]]);
    expect(await found("all", "beach")).toEqual([[image, report, gif]]);
    expect(await found("all")).toEqual([]);
  });

  test("lists web addresses, and with a query bare ones too", async () => {
    const { send, within } = await openNotebook();
    const messageId = await send("read https://example.org/a and https://example.org/b");
    await send("read https:// slowly");
    await send("read example.com");

    expect(await within("links")).toMatchObject([
      { id: `message_text:${messageId}`, link: "https://example.org/a" },
    ]);
    expect((await within("links", "read")).map((item) => item.link)).toEqual([
      "https://example.com",
      "https://example.org/a",
    ]);
  });
});
