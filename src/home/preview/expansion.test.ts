/*
 * Checks who finishes an expansion's token: `rest` when `onOpen` throws, the conversation when it
 * succeeds.
 */
import { expect, test, vi } from "vitest";
import { conversationRow } from "@/testing/conversationRows";
import { createExpansion } from "./expansion";

const entry = { conversation: conversationRow("a"), localUserId: "me", items: null, failed: false };

test("only a token that was handed over outlives the preview", () => {
  const host = { spatial: { begin: () => "token", finish: vi.fn() }, onOpen: vi.fn(), onFailure: vi.fn() };
  // Throws on the first call only, so the next growth can hand its token over.
  host.onOpen.mockImplementationOnce(() => {
    throw new Error("no route");
  });
  const expansion = createExpansion(() => host);
  expansion.expand(entry, 0);
  expect([host.onFailure.mock.calls, host.spatial.finish.mock.calls]).toEqual([[[]], [["token"]]]);

  expansion.expand(entry, 0);
  // Ignored, because `expanding` is already true; `onOpen` is thus called twice in all.
  expansion.expand(entry, 0);
  expansion.dispose();
  expect(host.onOpen.mock.calls).toEqual([["token"], ["token"]]);
  expect(host.spatial.finish).toHaveBeenCalledOnce();
});
