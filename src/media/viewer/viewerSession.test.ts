/*
 * Drives a session through its controls and dispatched actions, then reads its two stores: the
 * open request and the floating video. The cases cover how a video passes between the viewer and
 * the floating window, and what an already open request keeps.
 */
import { expect, test } from "vitest";
import { testAsset } from "@/testing/viewer";
import { type PipAction, pipAssetId } from "./pip/pipState";
import { createViewerSession } from "./viewerSession";

const video = testAsset("clip", "video");
const photo = testAsset("photo");

/**
 * The clip is handed over at 7 s but not yet started. `floating` takes a new snapshot at each
 * call, so it can be asked again after every action.
 */
function handedOver() {
  const session = createViewerSession();
  session.controls.handOverPip({
    asset: video,
    uri: "file:///clip",
    time: 7,
    rate: 1,
    muted: false,
  });
  return { ...session, floating: () => pipAssetId(session.pip.getSnapshot()) };
}

test("a request keeps the host that it was made with, and needs its asset in the list", () => {
  const { controls, request } = createViewerSession();
  const host = { openMessage() {} };
  controls.registerHost(host);
  controls.open([photo], "other");
  expect(request.getSnapshot()).toBeNull();
  controls.open([video, photo], "photo");
  // Unregistering comes after the open on purpose: the request must still hold the host it took
  // then.
  controls.registerHost(null);
  expect(request.getSnapshot()).toMatchObject({ assetId: "photo", host, compose: false });
});

const started = { type: "started" } as const;

// Each row ends with the id that still floats and the time at which the viewer reopens. A failure
// after the start changes neither. One before it reopens the viewer at the failure's own time, 11,
// or without one at the 7 of the handover.
test.for<[string, PipAction[], string | null, number | undefined]>([
  ["it floats", [started, { type: "failed" }, { type: "restored" }], "clip", undefined],
  ["it comes back playing", [started, { type: "stopped", playing: true, time: 42 }], null, 42],
  ["it is closed", [started, { type: "stopped", playing: false, time: 42 }, started], null, undefined],
  ["it never starts", [{ type: "failed", time: 11 }], null, 11],
  ["its file is gone", [{ type: "failed" }], null, 7],
])("a video is handed over and %s", ([, actions, floats, resumeAt]) => {
  const { dispatch, floating, request } = handedOver();
  for (const action of actions) dispatch(action);
  expect([floating(), request.getSnapshot()?.resumeAt]).toEqual([floats, resumeAt]);
});

test("only opening the floating video itself ends it, and its return leaves an open viewer alone", () => {
  const first = handedOver();
  first.controls.open([video, photo], "photo");
  expect(first.floating()).toBe("clip");
  first.dispatch({ type: "stopped", playing: true, time: 42 });
  expect(first.request.getSnapshot()?.assetId).toBe("photo");

  const second = handedOver();
  second.controls.open([video, photo], "clip");
  expect(second.floating()).toBeNull();
});
