/*
 * Checks that the guide can write repeatedly under its own author id, and that archiving the
 * conversation makes it refuse further messages while the earlier ones stay.
 */
import { expect, test } from "vitest";
import { GUIDE_AUTHOR_ID } from "@/domain";
import { openScene } from "@/testing/scenes";

test("the guide writes as its own author, but not into an archived conversation", async () => {
  const { db, home, texts } = await openScene();
  const say = (text: string) => db.guide.say({ conversationId: home, text });
  expect(await say("Hello")).toMatchObject({ authorId: GUIDE_AUTHOR_ID });
  await say("Again");
  await db.conversations.archiveConversation(home);
  await expect(say("Too late")).rejects.toMatchObject({ name: "ConversationNotFoundError" });
  expect(await texts()).toEqual(["Hello", "Again"]);
});
