import { onTestFinished, vi } from "vitest";
import { createComposerDraftStore } from "@/drafts/store";
import { toMessageViewModel } from "@/message/messageViewModel";
import { answerAlert, currentAlert } from "@/platform/alert";
import { openTestConversation } from "./conversation";

/** A test conversation with its composer session. */
export async function openTestComposer() {
  const notebook = await openTestConversation();
  const { db, conversationId } = notebook;
  const { drafts, editSessions, focusDrafts } = db;
  const composerDrafts = createComposerDraftStore({ drafts, editSessions, focusDrafts });
  // Not awaited: it waits for a send, and a test may leave one hanging.
  onTestFinished(() => void composerDrafts.dispose());
  const session = composerDrafts.session(conversationId);
  await session.ready();

  /** The message as it is stored now, in the form that a cell draws. */
  async function view(message: { id: string } | Promise<{ id: string }>) {
    const stored = await db.messages.getMessage((await message).id);
    if (!stored) throw new Error("no such message");
    return toMessageViewModel(stored, db.localUserId);
  }
  return { ...notebook, composerDrafts, session, view };
}

/** Waits for an alert, presses the button with this text or just closes it, and answers its title. */
export async function answerShownAlert(buttonText?: string): Promise<string> {
  const alert = await vi.waitUntil(currentAlert.getSnapshot, { timeout: 30_000 });
  answerAlert(
    alert,
    alert.buttons.find(({ text }) => text === buttonText),
  );
  return alert.title;
}
