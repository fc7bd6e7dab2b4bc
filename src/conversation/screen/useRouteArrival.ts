/*
 * Holds back input on a conversation that is reached through a transition, and reports that
 * transition's steps to the probes. For a preview, `onPresentationReady` sets `ready`, two frames
 * later `painted` follows, and the finished destination stores its token, which ends the wait. A
 * spatial entry waits instead for the pending entry in the shared navigation state.
 */
import { useEffect, useState } from "react";
import { endTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { nextFrame } from "@/platform/idle";
import { systemTimers } from "@/platform/timers";
import { useSpatialNavigation } from "@/shell/SpatialNavigation";
import { usePreviewDestination } from "@/surfaces/preview/usePreviewDestination";

/** A transition's record stays open this long after the arrival, to count the frames that follow it. */
const AFTERMATH_MS = 900;

const endLater = (transition: string) =>
  void systemTimers.after(AFTERMATH_MS, () => endTransition(transition));

interface Arrival {
  conversationId: string;
  focused: boolean;
  spatialEntry: string | undefined;
  nativePreviewToken: string | undefined;
}

/** A conversation opened from a picture of itself takes no touches until it looks like that picture. */
export function useRouteArrival({ conversationId, focused, spatialEntry, nativePreviewToken }: Arrival) {
  const spatial = useSpatialNavigation();
  const [ready, setReady] = useState(false);
  const [painted, setPainted] = useState(false);
  const [completedToken, setCompletedToken] = useState<string>();
  // The token is compared, not a mere flag, so another token on the same mounted screen waits
  // anew.
  const awaitsPreview = nativePreviewToken !== undefined && nativePreviewToken !== completedToken;
  const finish = spatial?.finish;

  useEffect(() => stepTransition("route_mounted"), []);

  useEffect(() => {
    if (spatialEntry) return () => finish?.(spatialEntry);
  }, [spatialEntry, finish]);

  useEffect(() => {
    if (!(awaitsPreview && ready)) return;
    // The second frame is asked for inside the first, and `cancel` then points to it, so the
    // cleanup stops whichever is outstanding.
    let cancel = nextFrame(() => {
      cancel = nextFrame(() => setPainted(true));
    });
    return () => cancel();
  }, [awaitsPreview, ready]);

  usePreviewDestination(nativePreviewToken, painted && focused, () => {
    stepTransition("preview_complete", "preview_to_chat");
    stepTransition("composer_enabled", "preview_to_chat");
    endLater("preview_to_chat");
    setCompletedToken(nativePreviewToken);
  });

  function onPresentationReady() {
    stepTransition("timeline_ready");
    setReady(true);
    if (spatialEntry) endLater("spatial_to_chat");
  }

  // With no entry at all both tokens are undefined and equal; the comparison of ids then keeps
  // `waiting` false.
  const pending = spatial?.pending;
  return {
    ready,
    waiting:
      awaitsPreview || (pending?.token === spatialEntry && pending?.conversation.id === conversationId),
    composerEnabled: !awaitsPreview,
    onPresentationReady: spatialEntry || nativePreviewToken ? onPresentationReady : undefined,
  };
}
