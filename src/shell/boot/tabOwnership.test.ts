/*
 * Drives both halves of tab ownership with a fake lock: waiting for it, and giving it up when
 * another tab asks or the worker dies. The order of effects matters as much as the effects:
 * storage is sealed before the lock goes, and typed text is saved before a caller hears of a
 * failure.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { createFakeOwnership } from "@/platform/fakes/owner";
import { Storage } from "@/platform/storage/keyValue";
import { connectDataWorker, type DataWorker } from "@/platform/worker/dataWorker";
import { waitForOwnership, watchOwnership } from "./tabOwnership";
import { setUnsentTextStore } from "./unsentText";

beforeEach(() => {
  for (const name of ["document", "window"]) vi.stubGlobal(name, new EventTarget());
});
afterEach(() => void vi.unstubAllGlobals());

it.each([false, true])("doesn't take a slow browser for another tab (asked for: %s)", async (wanted) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { ownership, state, grant } = createFakeOwnership();
  const show = vi.fn();
  // With no request in the queue, running out of time isn't read as a refusal: the wait falls back
  // to the grant itself.
  state.queued = false;

  const owned = waitForOwnership(ownership, wanted, show);
  // Passes the 400 ms of a quiet wait or the 3000 ms of a request, while the lock is still not
  // granted.
  await vi.runAllTimersAsync();
  grant();
  expect(await owned).toBe(true);
  expect(show).not.toHaveBeenCalled();
});

it("writes no preference once another tab has the notebook", async () => {
  const setItem = vi.fn();
  vi.stubGlobal("localStorage", { setItem, getItem: () => null });
  const { ownership, state, requestFromElsewhere } = createFakeOwnership();
  // `died` never settles, so the request alone can end the ownership, and `call` resolves at once,
  // so the handover needn't sit out its limit of 3000 ms.
  const worker = { call: async () => {}, stop() {}, died: new Promise(() => {}) } as unknown as DataWorker;
  watchOwnership(ownership, worker, () => {});
  Storage.setItemSync("theme", "dark");

  requestFromElsewhere();
  // The release is the last step of letting go, so the storage is already sealed when this turns
  // true.
  await expect.poll(() => state.released).toBe(true);
  expect(() => Storage.setItemSync("theme", "light")).toThrow();
  expect(setItem.mock.calls).toEqual([["theme", "dark"]]);
});

it("saves unsent text before a send fails because the worker has died, which may have stored the message", async () => {
  const thread = Object.assign(new EventTarget(), { postMessage() {}, terminate() {} });
  const worker = connectDataWorker(thread as unknown as Worker);
  const events: string[] = [];
  setUnsentTextStore({ flushAll: async () => void events.push("saved") });
  watchOwnership(createFakeOwnership().ownership, worker, () => {});
  const sending = worker.call(["send"]).catch(() => events.push("failed"));
  // The death of the worker both starts the flush and rejects the pending call. "saved" must come
  // first, as whoever sent the text may react to the failure.
  thread.dispatchEvent(new Event("error"));
  await sending;
  expect(events).toEqual(["saved", "failed"]);
});
