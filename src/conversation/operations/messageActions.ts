/*
 * Turns a chosen menu action into its effect. A table maps each action id to a step: some only
 * call back into the owner of the conversation, the undo actions go to the undo handler, and copy,
 * share, calendar, edit and delete are carried out here. The inputs are read through a function at
 * each press, so one handler can live on while conversation and callbacks change. Results come
 * back to the user as banners, alerts or announcements, never as a return value.
 */
import { type Banner, showBanner } from "@/design/banner/banners";
import { ComposerModeError, SendInProgressError } from "@/drafts/errors";
import type { ComposerSession } from "@/drafts/types";
import { shareSystemText } from "@/media/share/systemShare";
import type { MessageActionId } from "@/message/actions";
import { type CalendarEventOutcome, createSystemCalendarEvent } from "@/message/calendarEvent";
import type { MessageViewModel } from "@/message/messageViewModel";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import { calendarTexts } from "@/strings/web/calendar";
import { copyAndConfirm, showCopied } from "./copy";
import { createMessageUndoHandler, type MessageUndoInputs } from "./messageUndo";

export interface MessageActionInputs extends MessageUndoInputs {
  /** Opens the focus in which a reply or a continuation is written. */
  onWriteRequested(messageId: string, kind: "reply" | "continue"): void;
  onMoveRequested(message: MessageViewModel): void;
  onMergeRequested(message: MessageViewModel): void;
  onMarkRequested(messageId: string, kind: "favorite" | "pin", on: boolean): void;
  onSelectTextRequested(message: MessageViewModel): void;
  /**
   * Has to call confirm for the deletion to happen; if it doesn't, the message stays.
   */
  onDeleteAsk(confirm: () => void, message: MessageViewModel): void;
}

export type MessageActionHandler = (message: MessageViewModel, action: MessageActionId) => void;

const CALENDAR_FAILURE = { text: "calendarFailed", lifetimeMs: 4000 } as const;
/**
 * The two excluded outcomes produce a file and get their own text in addToCalendar. The Record
 * type demands an entry for each remaining one, so a new outcome won't compile until it has a
 * banner here.
 */
const CALENDAR_BANNERS: Record<
  Exclude<CalendarEventOutcome, "downloaded" | "handed-off">,
  { text: StringKey } & Pick<Banner, "icon" | "lifetimeMs">
> = {
  saved: { text: "calendarSaved", icon: "check", lifetimeMs: 2400 },
  canceled: { text: "calendarNotAdded", lifetimeMs: 2400 },
  failed: CALENDAR_FAILURE,
  unsupported: CALENDAR_FAILURE,
};

async function addToCalendar(text: string): Promise<void> {
  const outcome = await createSystemCalendarEvent(text);
  // Read after the wait, so the banner speaks the language that is current when it appears.
  const { strings, tag } = currentAppLanguage();
  // The file can't know the time that the text means, and whoever took it may not have been a calendar.
  if (outcome === "downloaded" || outcome === "handed-off") {
    const { inFile } = calendarTexts(tag);
    return void showBanner({ topic: "calendar", text: inFile, numberOfLines: 0, lifetimeMs: 6000 });
  }
  const banner = CALENDAR_BANNERS[outcome];
  showBanner({ ...banner, topic: "calendar", text: strings[banner.text] });
}

async function share(text: string): Promise<void> {
  // Only a failure is reported; every other outcome ends without a word.
  if ((await shareSystemText(text)) === "failed") showAlert(currentAppLanguage().strings.shareFailed);
}

/** A composer that is busy with something else stays as it is, without a word. */
function beginEdit(session: ComposerSession, { id, text, marks = [] }: MessageViewModel): void {
  try {
    session.beginEdit({ id, text, marks });
  } catch (error) {
    // Just the two refusals of a busy composer are swallowed. Anything else is unexpected and goes
    // on to the caller.
    if (!(error instanceof ComposerModeError || error instanceof SendInProgressError)) throw error;
  }
}

async function remove(messageId: string, inputs: MessageActionInputs): Promise<void> {
  // Taken before the wait, so that the edit is looked for in the conversation where the deletion
  // began.
  const session = inputs.composerDrafts.session(inputs.conversationId);
  const { strings } = currentAppLanguage();
  try {
    await inputs.deleteMessage({ messageId });
  } catch {
    // Leaving here keeps an open edit and its text, as the message still exists.
    return showAlert(strings.deleteMessageFailed, strings.nothingChanged);
  }
  // Asked only after the deletion, because an edit may have begun or ended meanwhile. An edit of
  // another message goes on.
  if (session.getSnapshot().editingMessageId === messageId) session.cancelEdit();
  announce(strings.messageDeleted);
}

/**
 * The function that carries out every action. It returns at once, and opens the clipboard and the share
 * sheet before it does, because the browser grants them only to the press itself.
 */
export function createMessageActionHandler(inputs: () => MessageActionInputs): MessageActionHandler {
  const undo = createMessageUndoHandler(inputs);
  // Shared by share and calendar, so neither can open over the other. Copying doesn't take part.
  let systemSurfaceOpen = false;
  function inSystemSurface(step: () => Promise<void>): void {
    if (systemSurfaceOpen) return;
    systemSurfaceOpen = true;
    // The step runs up to its first await within this call, and so still inside the press. Both
    // steps are async functions, so even an error arrives as a rejection and the flag is cleared.
    void step().finally(() => {
      systemSurfaceOpen = false;
    });
  }

  // Keyed by every action id, so an action without a handler doesn't compile.
  const handlers: Record<MessageActionId, (message: MessageViewModel) => void> = {
    copy: ({ text }) => void copyAndConfirm(text, showCopied),
    selectText: (message) => inputs().onSelectTextRequested(message),
    reply: ({ id }) => inputs().onWriteRequested(id, "reply"),
    continue: ({ id }) => inputs().onWriteRequested(id, "continue"),
    merge: (message) => inputs().onMergeRequested(message),
    undoReply: (message) => undo(message, "undoReply"),
    undoContinuation: (message) => undo(message, "undoContinuation"),
    undoCombine: (message) => undo(message, "undoCombine"),
    edit: (message) => beginEdit(inputs().composerDrafts.session(inputs().conversationId), message),
    favorite: ({ id }) => inputs().onMarkRequested(id, "favorite", true),
    unfavorite: ({ id }) => inputs().onMarkRequested(id, "favorite", false),
    move: (message) => inputs().onMoveRequested(message),
    pin: ({ id }) => inputs().onMarkRequested(id, "pin", true),
    unpin: ({ id }) => inputs().onMarkRequested(id, "pin", false),
    share: ({ text }) => inSystemSurface(() => share(text)),
    calendar: ({ text }) => inSystemSurface(() => addToCalendar(text)),
    // The inputs are read again when the deletion is confirmed, as they may have changed while the
    // question stood open.
    delete: (message) => inputs().onDeleteAsk(() => void remove(message.id, inputs()), message),
  };
  return (message, action) => handlers[action](message);
}
