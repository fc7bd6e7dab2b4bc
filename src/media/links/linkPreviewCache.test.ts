import { beforeEach, expect, it, vi } from "vitest";
import type { PageReader } from "@/platform/webPages";

const stored = vi.hoisted(() => new Map<string, string>());
// Not the shared fake, whose values wouldn't outlive a restart of the modules.
vi.mock("@/platform/storage/keyValue", () => ({
  Storage: {
    getItemSync: (key: string) => stored.get(key) ?? null,
    setItemSync: (key: string, value: string) => stored.set(key, value),
    removeItemSync: (key: string) => stored.delete(key),
  },
}));

const LINK = "https://site.org/";
const HOUR = 3_600_000;
const titled: PageReader = async (url) => ({ url, text: "<title>A</title>" });

function restart() {
  vi.resetModules();
  return import("./linkPreviewCache");
}

beforeEach(() => stored.clear());

it("shares one request, and keeps its preview for 14 days over a restart", async () => {
  const { loadLinkPreview } = await restart();
  const read = vi.fn(titled);
  const [first, second] = await Promise.all([loadLinkPreview(LINK, read, 0), loadLinkPreview(LINK, read, 0)]);
  expect([first?.title, second, read.mock.calls.length]).toEqual(["A", first, 1]);
  const { cachedLinkPreview } = await restart();
  expect(cachedLinkPreview(LINK, 14 * 24 * HOUR)).toEqual(first);
  expect(cachedLinkPreview(LINK, 14 * 24 * HOUR + 1)).toBeUndefined();
});

it("remembers a page without a preview for six hours in memory, and no answer not at all", async () => {
  const { loadLinkPreview, cachedLinkPreview } = await restart();
  expect(await loadLinkPreview(LINK, async () => "unanswered", 0)).toBeNull();
  expect(cachedLinkPreview(LINK, 0)).toBeUndefined();
  await loadLinkPreview(LINK, async () => null, 0);
  expect([cachedLinkPreview(LINK, 6 * HOUR), cachedLinkPreview(LINK, 6 * HOUR + 1)]).toEqual([
    null,
    undefined,
  ]);
  expect(stored.size).toBe(0);
});

it("asks nobody about a private host, and stores no endless address", async () => {
  const { loadLinkPreview } = await restart();
  const text = `<meta name=og:image content=${"a".repeat(100_000)}>`;
  const read = vi.fn(async (url: string) => ({ url, text }));
  expect(await loadLinkPreview("http://printer.local/", read)).toBeNull();
  expect(await loadLinkPreview(LINK, read)).not.toBeNull();
  expect([read.mock.calls.length, stored.size]).toEqual([1, 0]);
});

it("tells the server neither a password nor what follows the #", async () => {
  const { loadLinkPreview } = await restart();
  const read = vi.fn(titled);
  const file = `${LINK}file?id=1#key`;
  expect(await loadLinkPreview(file, read)).toMatchObject({ url: file, title: "A" });
  for (const login of ["https://me:secret@site.org/", "https://me@site.org/", "https://my.name:secret"])
    expect(await loadLinkPreview(login, read)).toBeNull();
  expect(read.mock.calls).toEqual([[`${LINK}file?id=1`]]);
});

it("stores the last 300, drops the earlier format, and clears all that it measures", async () => {
  stored.set("orvelline.linkpreview.v2.index", '["old"]').set("orvelline.linkpreview.v2.old", "{}");
  const { loadLinkPreview } = await restart();
  for (let number = 0; number <= 300; number++) await loadLinkPreview(LINK + number, titled);
  const { cachedLinkPreview, measureLinkPreviewCache, clearLinkPreviewCache } = await restart();
  expect([0, 1, 300].map((number) => cachedLinkPreview(LINK + number)?.title)).toEqual([undefined, "A", "A"]);
  expect(measureLinkPreviewCache()).toBe([...stored.values()].join("").length);
  clearLinkPreviewCache();
  expect([stored.size, measureLinkPreviewCache(), cachedLinkPreview(`${LINK}1`)]).toEqual([0, 0, undefined]);
});
