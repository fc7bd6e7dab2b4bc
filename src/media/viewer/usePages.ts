import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { assetOnScreen, isStripMedia, openPages, widenPages, withoutMessage } from "./pageSet";
import type { ViewerRequest } from "./viewerSession";

function createPages({ assets, assetId, owner, host, compose }: ViewerRequest) {
  const state = createStore(openPages(assets, assetId, owner));
  const widening = createGeneration();
  return {
    state,
    widen(): () => void {
      if (compose || !isStripMedia(assetOnScreen(state.getSnapshot()))) return widening.cancel;
      const isCurrent = widening.next();
      host?.media?.().then(
        (media) => isCurrent() && state.set(widenPages(state.getSnapshot(), media)),
        // The pages that were asked for are still there.
        () => {},
      );
      return widening.cancel;
    },
    turnTo(index: number): void {
      const pages = state.getSnapshot();
      if (pages.assets[index] && index !== pages.index) state.set({ ...pages, index });
    },
    /** False when no page is left. */
    dropMessage(messageId: string): boolean {
      // A list that is still on its way would bring the message back.
      widening.cancel();
      const left = withoutMessage(state.getSnapshot(), messageId);
      if (left) state.set(left);
      return left !== null;
    },
  };
}

/** The pages of a request. A photo or video of a sent message opens among all those of its conversation. */
export function usePages(request: ViewerRequest) {
  const [{ state, widen, turnTo, dropMessage }] = useState(() => createPages(request));
  useEffect(widen, [widen]);
  return { pages: useStore(state), turnTo, dropMessage };
}
