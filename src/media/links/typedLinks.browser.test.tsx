/*
 * Checks how the end and the host of a typed link are judged, and when the two hooks hand its
 * address over. The hooks run on faked timers, so each pause is stepped through to the
 * millisecond.
 */
import { afterEach, expect, it, vi } from "vitest";
import { renderHook } from "vitest-browser-react";
import { typedLinkState, useProbingLink, useSettledLink } from "./typedLinks";

/**
 * One rerender gives both hooks the same text; the results come as probed, then settled.
 */
const useBoth = (text = "") => [useProbingLink(text), useSettledLink(text)];

afterEach(() => void vi.useRealTimers());

it.each([
  ["see example.com", false, true],
  ["(see https://example.com). Then", true, true],
  ["(see https://example.com)", false, true],
  ["http://localhost ", true, false],
  ["http://10.0.0.1", false, false],
  ["https://example.c", false, false],
  ["https://пример.xn--p1ai", false, true],
])("the link in %j: complete %s, plausible %s", (text, complete, plausible) => {
  expect(typedLinkState(text)).toMatchObject({ complete, plausible });
});

it("probes a link after a short pause, and settles it after a longer one or at its end", async () => {
  const hook = await renderHook(useBoth, { initialProps: "" });
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const wait = (ms: number) => hook.act(() => void vi.advanceTimersByTime(ms));
  const [first, second] = ["https://example.com", "https://example.com/a"];

  await hook.rerender("example.com");
  await wait(249);
  // The address is the same as before, but a changed text alone starts both pauses anew. From here
  // 249 + 1 ms reaches the probe's 250, and 350 more the 600 for settling.
  await hook.rerender("A example.com");
  await wait(249);
  expect(hook.result.current).toEqual([null, null]);
  await wait(1);
  expect(hook.result.current).toEqual([first, null]);
  await wait(350);
  expect(hook.result.current).toEqual([first, first]);

  await hook.rerender("example.com/a");
  expect(hook.result.current).toEqual([null, first]);
  // The space completes the link, so it settles without any wait, while the probe still needs its
  // pause.
  await hook.rerender("example.com/a ");
  expect(hook.result.current).toEqual([null, second]);
  await hook.rerender("no link");
  expect(hook.result.current).toEqual([null, null]);
});
