import { useEffect, useLayoutEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import type { LoadViewerMessage } from "./host";
import {
  assetOnScreen,
  isStripMedia,
  openPages,
  widenPages,
  withoutMessage,
  withReplacements,
} from "./pageSet";
import type { ViewerRequest } from "./viewerSession";

function createPages(request: ViewerRequest, loadMessage: LoadViewerMessage) {
  const { assets, assetId, host, compose } = request;
  const state = createStore(openPages(assets, assetId));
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
    /** Shows what an edit or its undo has put in an attachment's place. */
    readAgain(messageId: string): void {
      loadMessage(messageId).then(
        (message) => message && state.set(withReplacements(state.getSnapshot(), message.assets)),
        // The pages stay as they were.
        () => {},
      );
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
export function usePages(request: ViewerRequest, loadMessage: LoadViewerMessage) {
  const [{ state, widen, turnTo, readAgain, dropMessage }] = useState(() =>
    createPages(request, loadMessage),
  );
  const events = useOptionalDatabase()?.events;
  useEffect(widen, [widen]);
  useLayoutEffect(
    () =>
      events?.subscribe((event) => {
        if (event.type === "message.updated") readAgain(event.messageId);
        // It may be the one that a video on its way back from the tray was sent with.
        if (event.type === "message.created" && !assetOnScreen(state.getSnapshot()).messageId) widen();
      }),
    [events, state, readAgain, widen],
  );
  return { pages: useStore(state), turnTo, dropMessage };
}
