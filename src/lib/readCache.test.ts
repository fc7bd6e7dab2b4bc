/*
 * Exercises the read cache with a string signal as its event source and a clock fixed at 0, so
 * that an entry's age depends only on the time given to peek. The event "all" outdates everything,
 * another string just the key it names.
 */
import { expect, test, vi } from "vitest";
import { createSignal } from "./listen";
import { createReadCache } from "./readCache";

function setUp() {
  const changes = createSignal<string>();
  const cache = createReadCache<string, string>({
    outdatedBy: (changed) => (changed === "all" ? "all" : [changed]),
    clock: () => 0,
  });
  const load = (key: string, loader = async () => key) => cache.load(changes, loader, key);
  return { cache, changes, load, change: changes.emit };
}

test("callers share one read, whose value is held for five minutes", async () => {
  const { cache, load } = setUp();
  const loader = vi.fn(async () => "value");
  expect(await Promise.all([load("a", loader), load("a", loader)])).toEqual(["value", "value"]);
  await load("a", loader);
  expect(loader).toHaveBeenCalledOnce();
  // Stored at 0, the value is still held at 300,000 and too old at 300,001. That second peek also
  // deletes the entry, so even time 0 finds nothing afterwards.
  expect([300_000, 300_001, 0].map((now) => cache.peek("a", now))).toEqual(["value", undefined, undefined]);
});

test("the 65th entry evicts the one stored first, however lately it was read", async () => {
  const { cache, load } = setUp();
  // Fills the default limit of 64 with the keys 0 to 63, so that storing one more must evict.
  for (let index = 0; index < 64; index++) await load(`${index}`);
  await load("0");
  await load("64");
  expect([cache.peek("0"), cache.peek("1")]).toEqual([undefined, "1"]);
});

test.each(["a", "all"])(
  "a read that a change of %s overtakes answers its callers and doesn't replace a newer one",
  async (changed) => {
    const { cache, load, change } = setUp();
    let answer = (_: string) => {};
    // This read stays pending until answer is called, after the newer read has been stored.
    const overtaken = load("a", () => new Promise((resolve) => (answer = resolve)));
    change(changed);
    await load("a", async () => "new");
    answer("old");
    expect(await overtaken).toBe("old");
    expect(cache.peek("a")).toBe("new");
  },
);

test("a failed read is tried again, and events still drop entries after a reset", async () => {
  const { cache, load, change } = setUp();
  await expect(load("a", () => Promise.reject(new Error("no")))).rejects.toThrow("no");
  expect(await load("a")).toBe("a");
  cache.reset();
  expect(cache.peek("a")).toBeUndefined();
  await load("a");
  change("a");
  expect(cache.peek("a")).toBeUndefined();
});
