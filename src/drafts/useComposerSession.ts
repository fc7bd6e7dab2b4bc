import { useEffect } from "react";
import { useStore } from "@/lib/useStore";
import type { ComposerDraftStore } from "./store";
import type { ComposerSession, ComposerSnapshot } from "./types";

/** A conversation's session with its live snapshot. Writes its drafts on becoming inactive and on leaving. */
export function useComposerSession(
  store: ComposerDraftStore,
  conversationId: string,
  active = true,
): { snapshot: ComposerSnapshot; session: ComposerSession } {
  const session = store.session(conversationId);
  const snapshot = useStore(session);
  useEffect(() => {
    if (!active) void session.flush();
  }, [session, active]);
  useEffect(() => () => void session.flush(), [session]);
  return { snapshot, session };
}
