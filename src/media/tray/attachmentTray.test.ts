/*
 * Tests the tray of each conversation, and how it is stored and restored. A fake key-value storage
 * stands in for the platform's, and the tests fill and read its map directly. The first group
 * works on a tray in memory and on what it writes. The second mostly begins with a stored value,
 * restores it against a small fake notebook, and compares the ids held with the text stored.
 */
import { describe, expect, it, vi } from "vitest";
import { storedValues } from "@/platform/fakes/keyValue";
import type { Asset, MessageWithRelation } from "@/repositories/client";
import { assetKeeping } from "../assetKeeping";
import { attachmentTray as tray } from "./attachmentTray";
import { restoreStoredTray, type TraySource } from "./persistedTray";

// Vitest lifts this above the imports, so the factory loads the fake itself and can't use the
// `storedValues` imported above. Both are the same map.
vi.mock("@/platform/storage/keyValue", async () => {
  const { Storage, storedValues } = await import("@/platform/fakes/keyValue");
  return { Storage, storageKeys: () => [...storedValues.keys()] };
});

/**
 * Each character becomes the id of one asset, so "aab" gives three assets, two of them with the id
 * "a".
 */
const assets = (ids: string) => [...ids].map((id) => ({ id, kind: "image" }) as Asset);

/** A notebook with these assets and the message "sent". */
const finding = (ids: string): TraySource => ({
  assets: { getAsset: async (wanted) => assets(ids).find(({ id }) => id === wanted) ?? null },
  messages: { getMessage: async (id) => (id === "sent" ? ({ id } as MessageWithRelation) : null) },
});
/**
 * The screen is still there, for as long as a restore asks.
 */
const always = () => true;

/** A conversation that is new to the tray. */
function conversation(storedValue?: string) {
  // A fresh id keeps the tests apart, although they share one tray and one storage.
  const id = crypto.randomUUID();
  const key = `composer-tray:${id}`;
  // Written before the tray is first asked for this id, like a value left from an earlier run.
  if (storedValue !== undefined) storedValues.set(key, storedValue);
  // The ids in the order of the tray, joined into one string such as "abc".
  const held = () => tray.get(id).reduce((ids, item) => ids + item.id, "");
  return { id, held, stored: () => storedValues.get(key) };
}

describe("the tray", () => {
  it("takes each asset once, and ten at most", () => {
    const { id, held } = conversation();
    expect(tray.add(id, assets("aab"))).toBe(2);
    // "b" is there already, and "c" to "j" fill the eight free places, so "k" and "l" stay out.
    expect(tray.add(id, assets("bcdefghijkl"))).toBe(8);
    expect(held()).toBe("abcdefghij");
  });

  it("keeps its list when nothing changes", () => {
    const { id } = conversation();
    tray.add(id, assets("ab"));
    const list = tray.get(id);
    tray.add(id, assets("a"));
    tray.remove(id, "x");
    tray.clearSent(id, ["x"]);
    tray.setCaption(id, "x", "nobody's");
    // `toBe` asks for the very same array. A new one with equal items would fail.
    expect(tray.get(id)).toBe(list);
  });

  it("shrinks when an item is replaced by one that it holds", () => {
    const { id, held } = conversation();
    tray.add(id, assets("abc"));
    // "c" takes the place of "a", and its old place goes, so "abc" becomes "cb" and no id stands
    // twice.
    tray.replace(id, "a", { id: "c" } as Asset);
    expect(held()).toBe("cb");
  });

  it("stores ids and captions, and nothing once all are gone", () => {
    const { id, stored } = conversation();
    tray.add(id, assets("abc"));
    tray.setCaption(id, "b", "Sea");
    tray.setCaption(id, "c", "");
    tray.clearSent(id, ["a"]);
    // An empty caption is left out, and so are other fields such as `kind`.
    expect(stored()).toBe('[{"id":"b","caption":"Sea"},{"id":"c"}]');
    tray.remove(id, "b");
    tray.remove(id, "c");
    // The key itself goes, and no empty list stays behind.
    expect(stored()).toBeUndefined();
  });

  it("holds a pending edit beside its items", () => {
    const { id, held, stored } = conversation();
    tray.requestEdit(id, { id: "a", messageId: "sent" } as Asset);
    tray.setCaption(id, "a", "Sea");
    expect(tray.pendingEdit(id)?.item.caption).toBe("Sea");
    // The caption reached the pending item, yet that item is neither in the list nor in storage.
    expect([held(), stored()]).toEqual(["", undefined]);
    tray.clearEdit(id);
    expect(tray.pendingEdit(id)).toBeNull();
  });
});

describe("a stored tray", () => {
  // Each row holds a name, the stored text, the ids held after the restore, and the text stored
  // then. Text that isn't a list stays as it was, while a list whose assets are all gone loses its
  // key. In the last row "a" is dropped because the notebook has the message "sent".
  it.each([
    ["bare ids", '["a","gone","b"]', "ab", '[{"id":"a"},{"id":"b"}]'],
    ["odd elements", '[null,7,{"id":7},{"id":"a","caption":""}]', "a", '[{"id":"a"}]'],
    ["a caption", '[{"id":"b","caption":"Sea"}]', "b", '[{"id":"b","caption":"Sea"}]'],
    ["only assets that are gone", '["gone"]', "", undefined],
    ["no list", "{}", "", "{}"],
    ["no JSON", "[a", "", "[a"],
    ["a send that committed", '[{"id":"a","sentWith":"sent"},{"id":"b"}]', "b", '[{"id":"b"}]'],
  ])("with %s", async (_, before, items, after) => {
    const { id, held, stored } = conversation(before);
    await restoreStoredTray(id, finding("ab"), always);
    expect([held(), stored()]).toEqual([items, after]);
  });

  it("waits for the next visit when a lookup fails or the screen has gone", async () => {
    const { id, held } = conversation('["a"]');
    const closed = { getAsset: () => Promise.reject(new Error("closed")) };
    // A failed lookup isn't taken for a missing asset: the restore answers false, and "a" stays
    // stored for the last restore below.
    expect(await restoreStoredTray(id, { ...finding("a"), assets: closed }, always)).toBe(false);
    await restoreStoredTray(id, finding("a"), () => false);
    expect(held()).toBe("");
    tray.add(id, assets("n"));
    await restoreStoredTray(id, finding("a"), always);
    // What was added meanwhile stands first, and the restored item follows it.
    expect(held()).toBe("na");
  });

  it("stays stored behind what is added before it has been looked up", async () => {
    const { id, held, stored } = conversation('["a","gone"]');
    // Only the first lookup fails, and later ones reach the fake notebook. By the end of this one
    // restore "a" must still be held.
    const getAsset = vi.fn(finding("a").assets.getAsset).mockRejectedValueOnce(new Error("busy"));
    const restored = restoreStoredTray(id, { ...finding("a"), assets: { getAsset } }, always);
    tray.add(id, assets("n"));
    // The restore isn't awaited yet, so "a" and "gone" are still unchecked. The write for "n" must
    // carry them along, or they would be lost.
    expect(stored()).toBe('[{"id":"n"},{"id":"a"},{"id":"gone"}]');
    await restored;
    expect([held(), stored()]).toEqual(["na", '[{"id":"n"},{"id":"a"}]']);
  });

  it("doesn't bring back what was added again and sent meanwhile", async () => {
    const { id, held, stored } = conversation('["a","b"]');
    const restored = restoreStoredTray(id, finding("ab"), always);
    tray.add(id, assets("a"));
    // "a" is added and sent while its lookup is still under way. The late answer must not put it
    // into the next message.
    tray.clearSent(id, ["a"]);
    expect(stored()).toBe('[{"id":"b"}]');
    await restored;
    expect(held()).toBe("b");
  });

  it("fills a message, and keeps the rest for the next", async () => {
    const { id, held, stored } = conversation(JSON.stringify([..."abcdefghijkl"]));
    await restoreStoredTray(id, finding("abcdefghijkl"), always);
    expect(held()).toBe("abcdefghij");
    tray.clearSent(id, [..."abcdefghij"]);
    // "k" and "l" found no room among the ten, but they stayed in storage, so a second restore can
    // bring them in.
    expect(stored()).toBe('[{"id":"k"},{"id":"l"}]');
    await restoreStoredTray(id, finding("abcdefghijkl"), always);
    expect(held()).toBe("kl");
  });

  it("keeps its assets from being collected until its conversation is erased, and as long as it may be a lost one", async () => {
    // The ids in use are gathered from all stored trays, so those left by earlier tests would
    // spoil the exact lists below.
    storedValues.clear();
    conversation('["a",{"id":"b"}]');
    conversation('["c"]');
    const erased = conversation('["d"]');
    const entries = [{ conversationId: erased.id, invalidReason: "not_found" }];
    const selection = { getConversationSelection: async () => ({ entries }) };
    const idsInUse = (lost: string[]) =>
      assetKeeping.assetIdsInUse({ selection, portable: { lostConversations: async () => lost } } as never);
    // "d" counts while its conversation is listed as lost, although the selection says that it
    // wasn't found. Without that listing, its asset is no longer kept.
    expect(await idsInUse([erased.id])).toEqual(["a", "b", "c", "d"]);
    expect(await idsInUse([])).toEqual(["a", "b", "c"]);
  });
});
