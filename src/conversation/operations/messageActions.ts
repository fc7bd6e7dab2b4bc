import { ComposerModeError, SendInProgressError } from "@/drafts/errors";
import type { ComposerDraftStore } from "@/drafts/store";
import { shareSystemText } from "@/media/share/systemShare";
import type { MessageActionId } from "@/message/actions";
import { type CalendarEventOutcome, createSystemCalendarEvent } from "@/message/calendarEvent";
import type { MessageViewModel } from "@/message/messageViewModel";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import { currentAppLanguage } from "@/strings/language";
import { copyAndConfirm } from "./copy";

export interface MessageActionInputs {
  conversationId: string;
  composerDrafts: Pick<ComposerDraftStore, "session">;
  deleteMessage: (input: { messageId: string }) => Promise<unknown>;
  menuRef: { readonly current: { showCopied(): void } | null };
  onMoveRequested?: (message: MessageViewModel) => void;
  onMergeRequested?: (message: MessageViewModel) => void;
  onMarkRequested?: (messageId: string, kind: "favorite" | "pin", on: boolean) => void;
  onSelectTextRequested?: (message: MessageViewModel) => void;
  /** Without it, a saved event is announced and a failure shows an alert. */
  onCalendarOutcome?: (outcome: CalendarEventOutcome) => void;
  /** Without it, an alert asks. */
  onDeleteAsk?: (message: MessageViewModel, confirm: () => void) => void;
}

export type MessageActionHandler = (message: MessageViewModel, action: MessageActionId) => void;

/** A composer that is busy with something else stays as it is, without a word. */
function unlessComposerRefuses(command: () => void): void {
  try {
    command();
  } catch (error) {
    if (!(error instanceof ComposerModeError || error instanceof SendInProgressError)) throw error;
  }
}

async function share(text: string): Promise<void> {
  if ((await shareSystemText(text)) === "failed") showAlert(currentAppLanguage().strings.shareFailed);
}

function tellCalendarOutcome(outcome: CalendarEventOutcome): void {
  if (outcome === "saved") announce(currentAppLanguage().strings.calendarSaved);
  else if (outcome === "failed" || outcome === "unsupported")
    showAlert(currentAppLanguage().strings.calendarFailed);
}

function askWithAlert(_message: MessageViewModel, confirm: () => void): void {
  const { strings } = currentAppLanguage();
  showAlert(strings.deleteMessageQuestion, strings.deleteMessageBody, [
    { text: strings.cancel, style: "cancel" },
    { text: strings.delete, style: "destructive", onPress: confirm },
  ]);
}

async function remove(messageId: string, inputs: MessageActionInputs): Promise<void> {
  const session = inputs.composerDrafts.session(inputs.conversationId);
  const { strings } = currentAppLanguage();
  try {
    await inputs.deleteMessage({ messageId });
  } catch {
    return showAlert(strings.deleteMessageFailed, strings.nothingChanged);
  }
  if (session.getSnapshot().editingMessageId === messageId) session.cancelEdit();
  announce(strings.messageDeleted);
}

/**
 * The function that carries out every action but the undos. It returns at once, and opens the clipboard and
 * the share sheet before it does, because the browser grants them only to the press itself.
 */
export function createMessageActionHandler(readInputs: () => MessageActionInputs): MessageActionHandler {
  let systemSurfaceOpen = false;
  function inSystemSurface(step: () => Promise<void>): void {
    if (systemSurfaceOpen) return;
    systemSurfaceOpen = true;
    void step().finally(() => {
      systemSurfaceOpen = false;
    });
  }

  return (message, action) => {
    const inputs = readInputs();
    const { id, text, marks = [] } = message;
    const session = () => inputs.composerDrafts.session(inputs.conversationId);
    switch (action) {
      case "copy":
        return void copyAndConfirm(text, () => inputs.menuRef.current?.showCopied());
      case "selectText":
        return inputs.onSelectTextRequested?.(message);
      case "reply":
        return unlessComposerRefuses(() => session().beginReply(id));
      case "continue":
        return unlessComposerRefuses(() => session().beginContinue(id));
      case "edit":
        return unlessComposerRefuses(() => session().beginEdit({ id, text, marks }));
      case "share":
        return inSystemSurface(() => share(text));
      case "calendar":
        return inSystemSurface(() =>
          createSystemCalendarEvent(text).then(inputs.onCalendarOutcome ?? tellCalendarOutcome),
        );
      case "move":
        return inputs.onMoveRequested?.(message);
      case "merge":
        return inputs.onMergeRequested?.(message);
      case "favorite":
      case "unfavorite":
        return inputs.onMarkRequested?.(id, "favorite", action === "favorite");
      case "pin":
      case "unpin":
        return inputs.onMarkRequested?.(id, "pin", action === "pin");
      case "delete":
        return (inputs.onDeleteAsk ?? askWithAlert)(message, () => void remove(id, readInputs()));
    }
  };
}
