/*
 * Wraps fakes that log each step, so the order of the array shows what ran before what.
 */
import { expect, test } from "vitest";
import { withListFirst } from "./listFirst";

test("nothing but the list runs unprepared, also after a failure", async () => {
  const steps: string[] = [];
  const members = withListFirst(
    {
      conversationList: {
        listConversations: async () => {
          steps.push("list");
          return [];
        },
      },
      drafts: { save: async () => void steps.push("save") },
    },
    async () => {
      // `push` returns the new length: this first prepare is step two and fails, the next is step
      // three and succeeds.
      if (steps.push("prepare") === 2) throw new Error("no memory");
    },
  );
  await members.conversationList.listConversations();
  await expect(members.drafts.save()).rejects.toThrow("no memory");
  await Promise.all([members.drafts.save(), members.conversationList.listConversations()]);
  expect(steps).toEqual(["list", "prepare", "prepare", "save", "list"]);
});
