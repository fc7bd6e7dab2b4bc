/*
 * Exercises the callout host through its hook, as a caller would: the hook is rendered inside the
 * host, and its controls show callouts that are then clicked in a real browser. Choices and closes
 * go into one shared list, so that the tests can check their order and not just that they
 * happened.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { renderHook } from "vitest-browser-react";
import { ThemeProvider } from "@/design/theme/ThemeProvider";
import { offerBack } from "@/platform/routing/back";
import { CalloutHost } from "./CalloutHost";
import { type CalloutSpec, measureAnchor, NoCallout, useCallout } from "./useCallout";

async function openHost() {
  const { result } = await renderHook(useCallout, {
    wrapper: ({ children }) => (
      <ThemeProvider>
        <CalloutHost>{children}</CalloutHost>
      </ThemeProvider>
    ),
  });
  const calls: string[] = [];
  // `more` is spread last, so a test can replace any default, the logging callbacks included.
  const show = (title: string, more?: Partial<CalloutSpec>) =>
    result.current?.show({
      anchor: { x: 100, y: 780, width: 44, height: 44 },
      title,
      actions: [{ id: "unpin", title: "Unpin" }],
      onSelect: (id) => calls.push(id),
      onClose: () => calls.push(`${title} closed`),
      ...more,
    });
  return { show, calls };
}

test("near the bottom it stands above its anchor; a choice comes before the close", async () => {
  const { show, calls } = await openHost();
  show("Pinned", { message: "Garden" });
  const box = page.getByRole("alert", { name: "Pinned. Garden" });
  // The anchor's top at 780 less the gap of 9.6 gives 770.4. Polled, because the surface loads
  // lazily and the card is placed below its anchor until its height is known.
  await expect.poll(() => box.query()?.getBoundingClientRect().bottom).toBeCloseTo(770.4, 0);
  await page.getByTestId("callout-action-unpin").click();
  expect(calls).toEqual(["unpin", "Pinned closed"]);
});

test("a callout shown from a choice stays until Back", async () => {
  const { show, calls } = await openHost();
  // This `onSelect` replaces the logging one, so no “unpin” is expected. Showing the second
  // callout closes the first; the dismissal that follows the choice must then leave the second
  // alone.
  show("First", { onSelect: () => show("Second") });
  await page.getByTestId("callout-action-unpin").click();
  await expect.element(page.getByText("Second")).toBeVisible();
  expect(offerBack()).toBe(true);
  expect(calls).toEqual(["First closed", "Second closed"]);
});

test("there is no host inside NoCallout, and no anchor for an element that isn't laid out", async () => {
  const { result } = await renderHook(useCallout, {
    wrapper: ({ children }) => (
      <CalloutHost>
        <NoCallout>{children}</NoCallout>
      </CalloutHost>
    ),
  });
  expect([result.current, await measureAnchor({ current: document.createElement("div") })]).toEqual([
    null,
    null,
  ]);
});

test("a compact title wraps where one line would cut its end", async () => {
  const { show } = await openHost();
  const title = 'Delete "What we said about the house by the lake"?';
  show(title, { compact: true });
  // The parent of the words is the box whose width decides whether they fit. Once its content is
  // no wider than itself, nothing is cut off sideways.
  const line = () => page.getByText(title).element().parentElement as HTMLElement;
  await expect.poll(() => line().scrollWidth <= line().clientWidth).toBe(true);
});
