/*
 * Exercises the decoration features through the database object of a scene, so that calls such as
 * `editMessage` and `deleteMessage` take part as well. Each test opens its own scene and works
 * mostly on its `home` conversation. `eventsOf` runs a call and gives the types of the events it
 * emitted, which also shows when a call must stay silent. Limits and text offsets are written out
 * as plain numbers, so a changed limit has to be changed here too.
 */
import { expect, test } from "vitest";
import { AssetNotFoundError } from "@/domain";
import { openScene } from "@/testing/scenes";
import type { Tag } from "./records";

/**
 * Offsets count UTF-16 units and the end is exclusive.
 */
const heading = (start: number, end: number) => ({ marks: [{ start, end, type: "heading2" as const }] });

test("a conversation has a photo or a colour as its avatar, never both", async () => {
  const { db, home, asset, trash, eventsOf } = await openScene();
  const { plan } = db;
  const photo = await asset({ storageKey: "m-photo" });
  expect(await plan.setAvatarImage(home, await asset({ kind: "gif" }))).toBe("invalid");
  expect(await plan.setAvatarColor(home, "#AABBCC")).toBe("invalid");
  // There is no avatar yet, so no row changes and no event may follow.
  expect(await eventsOf(() => plan.clearAvatar(home))).toEqual([]);

  expect(await plan.setAvatarImage(home, photo)).toBe("ok");
  // The same asset serves as avatar and background, which lets a later step show that clearing one
  // leaves the other.
  expect(await eventsOf(() => plan.setBackground(home, photo))).toEqual(["conversation.updated"]);
  await expect(plan.setBackground(home, "gone")).rejects.toThrow(AssetNotFoundError);
  expect(await plan.chatChrome(home)).toEqual({
    backgroundStorageKey: "m-photo",
    avatar: { kind: "image", assetId: photo, storageKey: "m-photo" },
    tags: [],
    title: "Notes",
    archived: false,
    pinned: false,
  });
  // Setting the colour also empties the photo's column, so the next read can't find the photo
  // again.
  expect(await plan.setAvatarColor(home, "ink")).toBe("ok");
  expect(await plan.avatar(home)).toEqual({ kind: "color", color: "ink" });
  expect(await eventsOf(() => plan.clearAvatar(home))).toEqual(["conversation.updated"]);
  expect([await plan.avatar(home), await plan.background(home)]).toEqual([null, photo]);

  await trash(home);
  expect(await plan.setAvatarColor(home, "ink")).toBe("invalid");
  expect([await plan.chatChrome(home), await plan.background(home)]).toEqual([null, null]);
  // The file is looked up by asset id alone, so trashing the conversation doesn't hide it.
  expect(await plan.assetFile(photo)).toEqual({ storageKey: "m-photo" });
});

test("tags keep to their limits and to the order in which they were added", async () => {
  const { db, home, conversation, eventsOf } = await openScene();
  const { plan } = db;
  // Ten emoji are twenty UTF-16 units and still fit, while eleven letters are refused below: the
  // limit counts characters, after the outer spaces are trimmed.
  expect(await plan.createTag(` ${"🙂".repeat(10)} `, "ink")).toMatchObject({ name: "🙂".repeat(10) });
  expect(await eventsOf(() => plan.createTag("tag 0", "ink"))).toEqual(["tags.changed"]);
  // Two tags exist already and the loop adds 22, which makes 24, so the next one finds the app
  // full.
  for (let count = 2; count < 24; count++) await plan.createTag(`tag ${count}`, "#aabbcc");
  expect(await plan.createTag("one more", "ink")).toBe("full");
  expect([await plan.createTag("x".repeat(11), "ink"), await plan.createTag("x", "blue")]).toEqual([
    "invalid",
    "invalid",
  ]);

  const [a, b, c, d] = (await plan.listTags()) as [Tag, Tag, Tag, Tag];
  // The order c, a, b differs from the order of creation, so the test can tell the two apart.
  for (const tag of [c, a, b]) await plan.toggleTag(home, tag.id);
  expect(await plan.toggleTag(home, d.id)).toBe("limit");
  expect((await plan.chatChrome(home))?.tags).toEqual([c, a, b]);
  // The conversation is at its limit of three, yet toggling a tag that it has removes it and
  // succeeds.
  expect(await plan.toggleTag(home, a.id)).toBe("ok");
  expect(await plan.tagsByConversation()).toEqual(new Map([[home, [c, b]]]));

  // With a second carrier, deleting the tag must announce two changed conversations after the
  // changed list.
  await plan.toggleTag(await conversation(), c.id);
  expect(await plan.conversationIds(c.id)).toHaveLength(2);
  expect(await eventsOf(() => plan.deleteTag(c.id))).toEqual([
    "tags.changed",
    "conversation.updated",
    "conversation.updated",
  ]);
  expect(await plan.tagsOf(home)).toEqual([b]);
});

test("a mention shows its target's heading of today, while there is a target", async () => {
  const { db, home, send, eventsOf } = await openScene();
  // The emoji takes two units and the space one, so "Plan" runs from 3 to 7.
  const target = await send("🙂 Plan", heading(3, 7));
  const messageId = await send("see @Plan");
  const mention = { start: 4, end: 9, targetMessageId: target, label: "Plan" };
  // Both mentions start at 4, so the second replaces the first and only the label "Plan" remains.
  const saving = () => db.plan.saveMentions(messageId, [{ ...mention, label: "replaced" }, mention]);
  expect(await eventsOf(saving)).toEqual(["message.updated"]);
  // The stored label stays "Plan"; only `currentLabel` follows the heading, now "Route" from 3 to
  // 8.
  await db.editMessage({ messageId: target, text: "🙂 Route\nmore", ...heading(3, 8) });
  expect(await db.plan.mentionsOf(messageId)).toEqual([
    { ...mention, conversationId: home, currentLabel: "Route", available: true },
  ]);
  await db.deleteMessage({ messageId: target });
  expect(await db.plan.mentionsOf(messageId)).toMatchObject([{ currentLabel: null, available: false }]);
});

test.each([
  ["see @Plan now", "see @Plan tomorrow", [4]],
  ["see @Plan now", "please see @Plan now", [11]],
  ["see @Plan now", "see @Pia, @Plan now", [10]],
  ["see @Plan now", "see @Plot now", []],
  ["see @Plan now", "see now", []],
])("editing %j into %j leaves mentions at %j", async (before, text, starts) => {
  const { db, send } = await openScene();
  const messageId = await send(before);
  await db.plan.saveMentions(messageId, [{ start: 4, end: 9, targetMessageId: messageId, label: "Plan" }]);
  await db.editMessage({ messageId, text });
  expect(await db.plan.mentionsOf(messageId)).toMatchObject(
    starts.map((start) => ({ start, end: start + 5 })),
  );
});

test("all headings of live messages are searched", async () => {
  const { db, home, send } = await openScene();
  // The text is "Old plan", a line of four letters and "Old days", so the second heading starts at
  // 8 + 1 + 4 + 1 = 14.
  const marks = [heading(0, 8), heading(14, 22)].flatMap((each) => each.marks);
  const messageId = await send("Old plan\nmore\nOld days", { marks });
  for (let count = 1; count < 40; count++) await send("Filler", heading(0, 6));
  await db.deleteMessage({ messageId: await send("Old, deleted", heading(0, 12)) });
  // A blank query trims to nothing and matches every label: 2 headings and 39 fillers make 41,
  // without the deleted message.
  expect(await db.plan.searchHeadings(" ")).toHaveLength(41);
  const place = { messageId, conversationId: home, conversationTitle: "Notes" };
  expect(await db.plan.searchHeadings(" OLD")).toEqual([
    { ...place, label: "Old plan" },
    { ...place, label: "Old days" },
  ]);
});
