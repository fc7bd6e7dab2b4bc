/*
 * Runs the tray intake against the shared arrivals and tray stores, with only the entrance, the
 * key-value storage and the asset repository replaced. Photos go through `takeMedia`, which shows
 * them as arrivals, stores them and moves them to the tray of their conversation. Those stores
 * outlive a test, so each case works in a conversation of its own.
 */
import { expect, it, vi } from "vitest";
import type { ImportAdapter, ImportCandidate } from "@/media/import/importOutcome";
import type { ChosenMedia } from "@/media/import/mediaImport";
import { arrivals } from "@/media/tray/arrivals";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { answerAlert, currentAlert } from "@/platform/alert";
import type { Asset } from "@/repositories/client";
import { takeMedia } from "./trayIntake";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("./entrances", () => ({
  mediaEntrance: {
    source: "media",
    adapter: (): ImportAdapter<ChosenMedia> => ({
      recover: async () => ({ candidates: [], interrupted: false }),
      // The error code is what `takeMedia` gets back as the outcome of that file, and from it the
      // text of the alert is made.
      importFile: async ({ name }) =>
        name === "!"
          ? { status: "error", code: "too_large" }
          : { status: "ready", candidate: { displayName: name, mimeType: "image/png" } as ImportCandidate },
    }),
  },
}));

/** Each letter is a photo; "!" is too large. */
const photos = (names: string) => [...names].map((name) => ({ name }) as ChosenMedia);
/**
 * The asset's id is the photo's letter, so a tray reads as a string, and the same letter chosen
 * twice gives the same id.
 */
const registerAsset = vi.fn(async ({ displayName: id }: { displayName: string }) => ({ id }) as Asset);
const target = (conversationId: string) => ({
  assets: { registerAsset, getAsset: async () => null },
  conversationId,
});
const held = (conversationId: string) => attachmentTray.get(conversationId).map(({ id }) => id);

// The title doubles as the conversation's id. In the third row nine of ten places are filled, so
// `a` gets the last one and `b` is only named.
it.each([
  ["keeps the order of the choice", "", "cab", "cab", /^$/],
  ["goes on after a file that fails, and names it", "", "a!b!", "ab", /“!”, “!”.*50 MiB/],
  ["names a file that finds no room", "012345678", "ab", "012345678a", /“b”.*already has 10/],
  ["takes a file once", "a", "ba", "ab", /^$/],
])("%s", async (conversationId, before, picked, after, message) => {
  await takeMedia(target(conversationId), photos(before));
  const taken = takeMedia(target(conversationId), photos(picked));
  // Each has a tile from the moment of choosing.
  expect(arrivals.get(conversationId)).toHaveLength(Math.min(picked.length, 10 - before.length));
  await taken;
  // Answered here because an alert left open would still be the current one in the next case.
  const alert = currentAlert.getSnapshot();
  if (alert) answerAlert(alert);
  expect(held(conversationId)).toEqual([...after]);
  expect(arrivals.get(conversationId)).toEqual([]);
  expect(alert?.message ?? "").toMatch(message);
});

it("lets a file go while it is copied, and has what was stored of it collected", async () => {
  const taken = takeMedia(target("letting go"), photos("xy"));
  // The arrivals are there without waiting, since `takeMedia` adds them before its first `await`.
  const [first] = arrivals.get("letting go");
  // Letting go inside the registration comes after the last `isWanted` check, so the file is
  // already being stored when its tile goes.
  registerAsset.mockImplementationOnce(async ({ displayName }) => {
    arrivals.letGo("letting go", first?.id ?? "");
    return { id: displayName } as Asset;
  });
  await taken;
  expect(held("letting go")).toEqual(["y"]);
  expect(registerAsset).toHaveBeenCalledWith(expect.objectContaining({ displayName: "x" }));
});

it("brings a file in while another conversation waits for a slow one", async () => {
  // This registration never ends, so its `takeMedia` must not be awaited.
  registerAsset.mockImplementationOnce(() => new Promise(() => {}));
  void takeMedia(target("slow"), photos("x"));
  await takeMedia(target("quick"), photos("a"));
  expect([held("quick"), arrivals.get("slow").length]).toEqual([["a"], 1]);
});

it("keeps the order also when a file is let go before an earlier one has arrived", async () => {
  // Takes over the `resolve` of the first registration, so the test decides when `x` arrives.
  let store = (_: Asset) => {};
  registerAsset.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        store = resolve;
      }),
  );
  const taken = takeMedia(target("order"), photos("xyz"));
  arrivals.letGo("order", arrivals.get("order")[1]?.id ?? "");
  // Waits until `z` is being registered while `x` is still held back; only then does the order
  // depend on the places and not on the speed.
  await expect.poll(() => registerAsset).toHaveBeenCalledWith(expect.objectContaining({ displayName: "z" }));
  store({ id: "x" } as Asset);
  await taken;
  expect(held("order")).toEqual(["x", "z"]);
});
