/*
 * Drives the conversation screen in a browser while page and picture reads are mocked, so each
 * test decides what a link's site answers and when. The first test covers when reads happen and
 * how often; the second measures row positions while cards change height. Both depend on the setup
 * before each test, because the preview cache and the integration setting are shared by them.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { clearLinkPreviewCache } from "@/media/links/linkPreviewCache";
import { writeIntegrationEnabled } from "@/message/integrations";
import { readWebPage, readWebPicture } from "@/platform/webPages";
import { field, openScene } from "@/testing/conversationScreen";
import { drawPhoto } from "@/testing/mediaFiles";

vi.mock("@/platform/webPages", () => ({ readWebPage: vi.fn(), readWebPicture: vi.fn() }));

const cards = page.getByTestId("link-preview");

beforeEach(() => {
  clearLinkPreviewCache();
  writeIntegrationEnabled("linkPreviews", true);
  // This drops the mocks' implementations as well as their recorded calls, so each test has to
  // supply its own answers.
  vi.resetAllMocks();
});

it("asks nothing while switched off, then once for all who show a link, and drops a tiny icon", async () => {
  const text = "<title>Trains</title><link rel=icon href=tiny.jpg>";
  vi.mocked(readWebPage).mockImplementation(async (url) => ({ url, text }));
  vi.mocked(readWebPicture).mockImplementation(() => drawPhoto({ width: 32, height: 32, hue: 0 }));
  writeIntegrationEnabled("linkPreviews", false);
  const { send, show } = await openScene();
  await send("rail.example.org");
  await send("Again: rail.example.org");
  await show();
  await userEvent.type(field, "rail.example.org and");
  // With both frames in place the rows have had their chance to ask. Without this wait the next
  // check could pass merely because nothing was drawn yet.
  await expect.element(page.getByTestId("link-preview-frame").nth(1)).toBeInTheDocument();
  expect(readWebPage).not.toHaveBeenCalled();

  writeIntegrationEnabled("linkPreviews", true);
  await expect.element(cards.nth(1)).toHaveAccessibleName("rail.example.org. Trains");
  await expect.element(page.getByTestId("composer-link-preview")).toBeVisible();
  await expect.poll(() => page.getByTestId("link-preview-icon").elements()).toEqual([]);
  // Two messages and the composer show the same address, so three places share one read.
  expect(readWebPage).toHaveBeenCalledOnce();
  expect(readWebPicture).toHaveBeenCalledOnce();
});

it("holds the rows still when a card settles above them, and the newest when one settles in view", async () => {
  // Holds a read open until the test calls its entry, so the two cards can settle one at a time
  // and in a known order.
  const answers = new Map<string, () => void>();
  vi.mocked(readWebPage).mockImplementation(
    (url) => new Promise((answer) => answers.set(url, () => answer({ url, text: "<title>Trains</title>" }))),
  );
  const { send, show } = await openScene();
  await send("above.example.org");
  // Enough rows to push the first link above the visible area while the second stays in it, as the
  // two frame checks below confirm.
  for (let number = 0; number < 14; number++) await send(`Note ${number}`);
  await send("inside.example.org");
  await send("Newest");
  await show();
  await expect.poll(() => answers.size).toBe(2);
  const list = page.getByTestId("timeline-list").element() as HTMLElement;
  const newestTop = () => page.getByText("Newest").element().getBoundingClientRect().top;
  // The dock may come after the rows, and lifts them.
  const room = () => {
    const newest = page.getByText("Newest").element().closest("[data-key]") as HTMLElement;
    const dock = page.getByTestId("composer-dock").element();
    return Math.round(dock.getBoundingClientRect().top - newest.getBoundingClientRect().bottom);
  };
  // Waits until the dock has lifted the rows to their resting gap of 8 pixels; a position taken
  // earlier would change without any card settling.
  await expect.poll(room).toBe(8);
  await expect
    .poll(() => list.getAnimations({ subtree: true }).filter(({ playState }) => playState === "running"))
    .toEqual([]);
  await expect.element(page.getByText("Newest")).toBeInViewport();
  const before = newestTop();
  const [above, inside] = page.getByTestId("link-preview-frame").elements() as [HTMLElement, HTMLElement];
  expect(above.getBoundingClientRect().bottom).toBeLessThan(0);
  expect(inside.getBoundingClientRect().top).toBeGreaterThan(0);

  // An observer made after the list's own sees what is about to be painted.
  const painted: number[] = [];
  const observer = new ResizeObserver(() => painted.push(newestTop()));
  observer.observe(above);
  observer.observe(inside);
  // Observing two elements delivers one first callback for both, hence 1. Each settled card then
  // resizes its frame and adds one more: 2 after "above", 3 after "inside".
  await expect.poll(() => painted.length).toBe(1);
  for (const [index, host] of ["above", "inside"].entries()) {
    answers.get(`https://${host}.example.org`)?.();
    await expect.poll(() => painted.length).toBe(index + 2);
  }
  observer.disconnect();
  // Keeps only positions more than one pixel off, so a failure lists the offending values.
  expect([...painted, newestTop()].filter((top) => Math.abs(top - before) > 1)).toEqual([]);
});
