/*
 * Records what the code under test does to its ownership in `state`, and lets the test answer
 * through `grant` and `requestFromElsewhere`.
 */
import type { Ownership } from "../worker/owner";

/** An ownership that a test grants and requests by hand. */
export function createFakeOwnership() {
  const state = { asking: false, released: false, queued: true };
  let grant = () => {};
  let requestListener = () => {};
  const ownership: Ownership = {
    granted: new Promise((resolve) => {
      grant = resolve;
    }),
    isQueued: async () => state.queued,
    request() {
      state.asking = true;
    },
    onRequest(listener) {
      requestListener = listener;
    },
    release() {
      state.released = true;
    },
  };
  // The promise ran its executor at once, so `grant` is already the resolver; `requestListener`
  // may still be replaced, hence the wrapper.
  return { ownership, state, grant, requestFromElsewhere: () => requestListener() };
}
