import { useSyncExternalStore } from "react";
import type { ComposerSession, ComposerSnapshot } from "./types";

/** A session's mode and the messages that it is about; nothing that changes with a key press. */
export type ComposerContextSnapshot = Pick<
  ComposerSnapshot,
  | "mode"
  | "editingMessageId"
  | "continueFromMessageId"
  | "focusOriginMessageId"
  | "focusKind"
  | "continueFocusMessageId"
>;

const WITHOUT_SESSION: ComposerContextSnapshot = {
  mode: "compose",
  editingMessageId: null,
  continueFromMessageId: null,
  focusOriginMessageId: null,
  focusKind: null,
  continueFocusMessageId: null,
};
const FIELDS = Object.keys(WITHOUT_SESSION) as (keyof ComposerContextSnapshot)[];

const contexts = new WeakMap<ComposerSession, ComposerContextSnapshot>();

function contextOf(session: ComposerSession): ComposerContextSnapshot {
  const snapshot = session.getSnapshot();
  const known = contexts.get(session) ?? WITHOUT_SESSION;
  if (FIELDS.every((field) => known[field] === snapshot[field])) return known;
  const context = { ...known, ...Object.fromEntries(FIELDS.map((field) => [field, snapshot[field]])) };
  contexts.set(session, context);
  return context;
}

const subscribeToNothing = () => () => {};

/** The same record, and no redraw, until the mode or one of its messages changes. */
export function useComposerContext(session: ComposerSession | null): ComposerContextSnapshot {
  return useSyncExternalStore(session?.subscribe ?? subscribeToNothing, () =>
    session ? contextOf(session) : WITHOUT_SESSION,
  );
}
