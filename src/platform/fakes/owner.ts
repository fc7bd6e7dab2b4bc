import type { Ownership } from "../worker/owner";

/** An ownership that a test grants and asks for by hand. */
export function createFakeOwnership() {
  const state = { asking: false, released: false, queued: true };
  let grant = () => {};
  let askedListener = () => {};
  const ownership: Ownership = {
    granted: new Promise((resolve) => {
      grant = resolve;
    }),
    isQueued: async () => state.queued,
    askForIt() {
      state.asking = true;
    },
    onAsked(listener) {
      askedListener = listener;
    },
    release() {
      state.released = true;
    },
  };
  return { ownership, state, grant, askFromElsewhere: () => askedListener() };
}
