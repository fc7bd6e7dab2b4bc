/*
 * Mounts a composer over an opened database for browser tests. The conversation must exist before
 * its draft session can be made, and that session is ready before anything renders. One draft
 * store serves both the notebook context and the composer, and the spies handed back let a test
 * watch calls or make them fail.
 */
import { useState } from "react";
import { onTestFinished, vi } from "vitest";
import { page } from "vitest/browser";
import { Composer } from "@/composer/Composer";
import type { ComposerProps } from "@/composer/composerProps";
import type { TextMark } from "@/domain";
import { createComposerDraftStore } from "@/drafts/store";
import { NotebookContext } from "@/shell/DatabaseProvider";
import { openRemoteDatabase } from "./remoteDatabase";
import { renderWithHosts } from "./render";

function Dock(props: ComposerProps) {
  // Props are spread after this state, so a test that passes `expanded` controls the size itself.
  const [expanded, setExpanded] = useState(false);
  return (
    <div style={{ flex: 1, display: "flex", flexDirection: "column", justifyContent: "flex-end" }}>
      <Composer expanded={expanded} onExpandedChange={setExpanded} {...props} />
    </div>
  );
}

/** A composer on a real database. Its commands and its draft writes are spies that a test can make fail. */
export async function renderComposer(props: Partial<ComposerProps> = {}) {
  const { db } = await openRemoteDatabase();
  const { id: conversationId } = await db.conversations.createConversation({ title: "Notes" });
  // The store gets this spy in place of the real method, so a test can fail draft writes while
  // reads and deletions still reach the database.
  const upsertDraft = vi.fn(db.drafts.upsertDraft);
  const { getDraft, deleteDraft } = db.drafts;
  const drafts = createComposerDraftStore({
    drafts: { getDraft, deleteDraft, upsertDraft },
    editSessions: db.editSessions,
    focusDrafts: db.focusDrafts,
  });
  onTestFinished(drafts.dispose);
  const session = drafts.session(conversationId);
  await session.ready();
  // Spread before `props`, so a test's own `onMessageSent` displaces the spy, and `sent()` then
  // stays empty.
  const host = {
    sendMessage: vi.fn(db.sendMessage),
    editMessage: vi.fn(db.editMessage),
    onMessageSent: vi.fn(),
  };
  await renderWithHosts(
    <NotebookContext value={{ db, composerDrafts: drafts }}>
      <Dock
        conversationId={conversationId}
        drafts={drafts}
        loadMessage={db.messages.getMessage}
        events={db.events}
        bottomInset={0}
        {...host}
        {...props}
      />
    </NotebookContext>,
  );
  return {
    db,
    session,
    upsertDraft,
    ...host,
    field: page.getByTestId("composer-input"),
    /** Sends a message past the composer. */
    seed: (text: string, marks?: TextMark[]) =>
      db.sendMessage({ conversationId, text, marks, draft: { kind: "none" } }),
    /** The messages that the composer has handed to its host. */
    sent: () => host.onMessageSent.mock.calls.map(([message]) => message),
  };
}
