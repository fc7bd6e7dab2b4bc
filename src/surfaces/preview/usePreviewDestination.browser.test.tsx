/*
 * Runs the preview-token hook and its capability checks against a fake native module. The hook
 * test writes completions and window cancellations to one log, so it checks their order as well as
 * their number. The other tests vary what the module offers and expect a missing capability to
 * turn a feature off.
 */
import { expect, test, vi } from "vitest";
import { renderHook } from "vitest-browser-react";
import { fakeModules } from "@/platform/fakes/modules";
import { cancelPreviewWindow, supportsEarlyChoose, supportsNativeContextMenu } from "./messageActionsModule";
import { usePreviewDestination } from "./usePreviewDestination";

vi.mock("@/platform/modules", () => import("@/platform/fakes/modules"));

function offer(log: string[], ...contextMenuCapabilities: string[]) {
  fakeModules.set("OrvellineMessageActions", {
    contextMenuProtocol: 1,
    contextMenuCapabilities,
    // The push runs before the promise rejects, so the call is logged although it fails. The hook
    // drops this promise, so the failure has to be absorbed on the way.
    cancelPreviewWindow: (token: string) => Promise.reject(log.push(`cancel ${token}`)),
  });
}

test("each token completes once, and its window is ended when it goes", async () => {
  const log: string[] = [];
  offer(log, "preview-window-commit", "preview-destination-slot");
  const { rerender, unmount } = await renderHook<{ token: string; ready: boolean }, void>(
    ({ token, ready } = { token: "a", ready: false }) =>
      usePreviewDestination(token, ready, () => log.push(`complete ${token}`)),
  );
  // Readiness comes, goes and comes again for one token, yet "complete a" is logged once, because
  // the flag is reset only by a new token.
  for (const ready of [true, false, true]) await rerender({ token: "a", ready });
  // Effect cleanups run before the new effects, hence "cancel a" precedes "complete b".
  await rerender({ token: "b", ready: true });
  await unmount();
  expect(log).toEqual(["complete a", "cancel a", "complete b", "cancel b"]);
});

test("a module that lacks a capability isn't called", async () => {
  const log: string[] = [];
  offer(log, "preview-window-commit");
  await cancelPreviewWindow("a");
  expect(log).toEqual([]);
});

// The last row gives a string that contains every capability name. Both answers must still be
// false, so a substring match won't do.
test.each([
  [1, ["preview-commit", "tap", "explicit-slots"], true, false],
  [1, ["preview-commit", "tap", "early-choose"], false, true],
  [2, ["preview-commit", "tap", "explicit-slots", "early-choose"], false, true],
  [1, "preview-commit tap explicit-slots early-choose", false, false],
])(
  "protocol %i with %j: menu %s, early choice %s",
  (contextMenuProtocol, contextMenuCapabilities, menu, early) => {
    const module = { contextMenuProtocol, contextMenuCapabilities };
    expect([supportsNativeContextMenu(module), supportsEarlyChoose(module)]).toEqual([menu, early]);
  },
);
