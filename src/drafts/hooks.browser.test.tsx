/*
 * Mounts the composer hooks in a browser and checks when they flush a session, when they draw
 * again and what reaches the journal as the page goes to the background. The stores here have a
 * database that never answers and timers that never fire, so a flush or a journal record that is
 * seen was caused directly by the hook.
 */
import { expect, test, vi } from "vitest";
import { renderHook } from "vitest-browser-react";
import { draftJournal } from "@/platform/storage/draftJournal";
import { createComposerDraftStore } from "./store";
import { useComposerContext } from "./useComposerContext";
import { useComposerSession } from "./useComposerSession";
import { useFlushDraftsOnBackground } from "./useFlushDraftsOnBackground";

/** A store whose database never answers and whose timers never run. */
function createStalledStore() {
  const never = () => new Promise<never>(() => {});
  return createComposerDraftStore({
    drafts: { getDraft: never, upsertDraft: never, deleteDraft: never },
    editSessions: { getEditSession: never, upsertEditSession: never, deleteEditSession: never },
    timers: { after: () => () => {} },
    journal: draftJournal,
  });
}

test("a composer follows its session, and flushes it on becoming inactive and on leaving", async () => {
  const store = createStalledStore();
  const [first, second] = ["a", "b"].map((id) => vi.spyOn(store.session(id), "flush"));
  const { result, act, rerender, unmount } = await renderHook(
    (props) => useComposerSession(store, props?.id ?? "", props?.active),
    { initialProps: { id: "a", active: true } },
  );
  await act(() => result.current.session.setText("typed"));
  expect(result.current.snapshot.text).toBe("typed");
  expect(first).not.toHaveBeenCalled();
  await rerender({ id: "b", active: true });
  expect(first).toHaveBeenCalledOnce();
  await rerender({ id: "b", active: false });
  await unmount();
  // One call is for `active` turning false, the other for the unmount, which flushes even a
  // session that is already inactive.
  expect(second).toHaveBeenCalledTimes(2);
});

test("the context changes with the mode, not with typing", async () => {
  const session = createStalledStore().session("c");
  const drawn = vi.fn();
  const { result, act } = await renderHook(() => {
    drawn();
    return useComposerContext(session);
  });
  drawn.mockClear();
  await act(() => session.setText("typed"));
  expect(drawn).not.toHaveBeenCalled();
  await act(() => session.beginEdit({ id: "m", text: "" }));
  expect(result.current).toMatchObject({ mode: "edit", editingMessageId: "m" });
});

test.each<[string, EventTarget]>([
  ["pagehide", window],
  ["freeze", document],
  ["blur", window],
])("the text is in the journal by the time %s has been handled", async (type, target) => {
  const store = createStalledStore();
  const { unmount } = await renderHook(() => useFlushDraftsOnBackground(store));
  store.session(type).setText("last word");
  target.dispatchEvent(new Event(type));
  // Nothing is awaited between the event and this check, so the handler has to write
  // synchronously: a page that is being hidden or frozen may not run again. The event's name
  // serves as conversation id, which keeps the three cases apart in the real journal.
  expect(draftJournal.conversationIds()).toContain(type);
  expect(draftJournal.read(type)).toContain("last word");
  draftJournal.remove(type);
  await unmount();
});
