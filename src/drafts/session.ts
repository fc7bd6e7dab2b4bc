/*
 * Builds the command object of a composer session around one shared, mutable state. A command
 * checks whether it may run, changes that state and publishes a new snapshot. Text changes take
 * the debounced path through `change`, while most other commands publish and flush at once. Side
 * and waiting texts go to the journal alone. Drafts of a focus are read on the schedule's queue,
 * so code that resumes there has to look at the state again.
 */
import { adjustMarksForEdit, normalizeMarks, trimWithMarks } from "@/domain";
import { abandonEdit } from "./afterSend";
import {
  appendContent,
  type ComposeLink,
  type Content,
  isBlank,
  isSameContent,
  isSameLink,
  messageContent,
} from "./content";
import { ComposerModeError, SendInProgressError } from "./errors";
import { carryComposeIntoFocus, closeFocus, moveFocus, openFocus, returnCarry } from "./focusCarry";
import { holdShown, returnHeld } from "./heldMessage";
import { hydrateFocus } from "./hydration";
import { createSendCommands } from "./sendCommands";
import type { SessionCore } from "./sessionCore";
import { setFocusContent, setShownContent, shownContent } from "./sessionState";
import type { ComposerSession, FocusKind, WaitingText } from "./types";

/** The commands of a session. Each changes memory and publishes; the write follows. */
export function createSession(core: SessionCore): ComposerSession {
  const { state, publish, publishAndWrite } = core;

  // Called before a command changes anything, so a refusal leaves the state as it was.
  function refuseWhileSending() {
    if (state.outgoing) throw new SendInProgressError();
  }

  // The text lands in the open edit, else the open focus, else the compose draft, as
  // `setShownContent` decides.
  function change(content: Content) {
    setShownContent(state, content);
    core.writeLater();
    publish();
  }

  function setContent({ text, marks }: Content) {
    const content = { text, marks: normalizeMarks(marks, text) };
    // Compared after normalizing, so setting what is already shown neither publishes nor starts a
    // write.
    if (!isSameContent(content, shownContent(state))) change(content);
  }

  function setLink(link: ComposeLink | null) {
    if (isSameLink(link, state.compose.link)) return;
    state.compose = { ...state.compose, link };
    publishAndWrite();
  }

  function beginLink(link: ComposeLink) {
    // The link belongs to the compose draft, which isn't the one on screen while an edit or a
    // focus is open.
    if (state.edit || state.focus) throw new ComposerModeError("compose");
    refuseWhileSending();
    setLink(link);
  }

  function cancelLink(kind: FocusKind) {
    if (!state.focus && state.compose.link?.kind === kind) setLink(null);
  }

  function enter(target: ComposeLink) {
    if (!core.options.focusDrafts) throw new Error("focus drafts are not configured");
    refuseWhileSending();
    if (isSameLink(state.focus, target)) return;
    if (state.focus) state.mayHaveOrphans = true;
    openFocus(state, target);
    // For a draft that is still to be read, `readFocus` does this again after hydration.
    carryComposeIntoFocus(state);
    publish();
    if (state.pendingFocusWrites.size > 0) void core.flush();
    if (state.focus?.hydration === "pending") readFocus(target);
  }

  function readFocus(target: ComposeLink) {
    void core.schedule.enqueue(async () => {
      await hydrateFocus(state, core.options, target);
      if (carryComposeIntoFocus(state)) publishAndWrite();
      else core.publishRead();
    });
  }

  return {
    conversationId: state.conversationId,
    getSnapshot: core.snapshots.getSnapshot,
    subscribe: core.snapshots.subscribe,
    ready: () => core.ready,
    flush: core.flush,
    ...createSendCommands(core),
    hold() {
      refuseWhileSending();
      if (state.held) throw new SendInProgressError();
      if (state.edit) throw new ComposerModeError("compose");
      holdShown(state);
      publishAndWrite();
    },
    returnHeld() {
      returnHeld(state);
      publishAndWrite();
    },

    setText(text, activeTypes) {
      const { text: previous, marks } = shownContent(state);
      if (text === previous) return;
      // Without marks or active types there is nothing to adjust, and the same empty array is
      // kept. An `activeTypes` set of size 1 takes the other branch even when `marks` is empty.
      const isPlain = marks.length === 0 && !activeTypes?.size;
      change({ text, marks: isPlain ? marks : adjustMarksForEdit(marks, previous, text, activeTypes) });
    },
    setMarks: (marks) => setContent({ text: shownContent(state).text, marks }),
    setContent,

    beginReply: (messageId) => beginLink({ kind: "reply", messageId }),
    beginContinue: (messageId) => beginLink({ kind: "continue", messageId }),
    cancelReply: () => cancelLink("reply"),
    cancelContinue: () => cancelLink("continue"),

    beginEdit(message) {
      refuseWhileSending();
      state.stored = messageContent(message);
      // The edit starts equal to `stored`, which stays behind as the measure for `isEditChanged`.
      state.edit = { messageId: message.id, ...state.stored };
      state.uneditedText = state.stored.text;
      state.editTargetGone = false;
      publishAndWrite();
    },
    abandonEdit(messageId) {
      abandonEdit(state, messageId);
      publishAndWrite();
    },
    isEditChanged() {
      const { edit, stored } = state;
      // Both sides are trimmed, so a space typed at the end isn't a change here, although
      // `isEditDirty` compares untrimmed and still has it written.
      const trimmed = ({ text, marks }: Content) => trimWithMarks(text, marks);
      return edit !== null && !isSameContent(trimmed(edit), trimmed(stored));
    },
    cancelEdit() {
      if (!state.edit) return;
      // The field falls back to the open focus or the compose draft, which typing in the edit left
      // alone.
      state.edit = null;
      publishAndWrite();
    },

    enterFocus: (messageId) => enter({ kind: "reply", messageId }),
    enterContinueFocus: (messageId) => enter({ kind: "continue", messageId }),
    continueFrom(messageId) {
      const { focus } = state;
      if (focus?.kind !== "continue" || focus.messageId === messageId) return;
      // May run again from the queue. By then another focus may be open, or none, and the move is
      // dropped.
      const goOn = () => {
        if (!isSameLink(state.focus, focus)) return;
        // A stored draft comes along once it has been read, and a message that is sent leads on by itself.
        if (state.outgoing || state.focus?.hydration === "pending")
          return void core.schedule.enqueue(async () => goOn());
        moveFocus(state, focus, messageId, "pending");
        readFocus({ kind: "continue", messageId });
        publishAndWrite();
      };
      goOn();
    },
    exitFocus() {
      if (!state.focus) return;
      closeFocus(state);
      publish();
      // This also starts the write, as it flushes after marking the orphan check as due.
      core.lookForOrphans();
    },
    async moveAway(move) {
      // A focus whose draft is still being read would take the text in once more.
      await core.schedule.enqueue(async () => returnCarry(state));
      publish();
      await core.flush();
      try {
        // The `await` is needed: a rejected move would otherwise skip the `catch`, and the carried
        // text would not go back into the focus.
        return await move();
      } catch (error) {
        if (carryComposeIntoFocus(state)) publishAndWrite();
        throw error;
      }
    },
    restoreIntoFocus({ text, marks = [] }) {
      const { focus } = state;
      if (!focus || state.outgoing || isBlank(text)) return false;
      // Written to the focus itself, not to the shown content, so an edit open on top of it
      // doesn't receive the text.
      setFocusContent(state, focus, appendContent(focus, { text, marks }));
      publishAndWrite();
      return true;
    },

    keepSideText(sideText) {
      if (!sideText && !state.sideText) return;
      // A waiting text that is taken up again moves to `sideText`, so it isn't listed twice. The
      // match is by object identity.
      state.waitingTexts = state.waitingTexts.filter((waiting) => waiting !== sideText);
      state.sideText = sideText;
      if (sideText) core.journal.writeSoon();
      else core.journal.write();
    },
    sideText: () => state.sideText,
    // Returns the function that drops the text again. It removes this very object, so an equal
    // text kept separately stays.
    keepWaiting(text) {
      state.waitingTexts = [text, ...state.waitingTexts];
      core.journal.writeThrough();
      return () => {
        state.waitingTexts = state.waitingTexts.filter((waiting) => waiting !== text);
        core.journal.write();
      };
    },
    // Looks at the side text first, then at the waiting ones from the newest on, and gives
    // undefined when none fits.
    waitingText<Kind extends WaitingText["kind"]>(
      kind: Kind,
      isWanted: (text: Extract<WaitingText, { kind: Kind }>) => boolean = () => true,
    ) {
      // The screen of the text that was typed last may have gone without its field being closed.
      return [state.sideText, ...state.waitingTexts]
        .filter((text): text is Extract<WaitingText, { kind: Kind }> => text?.kind === kind)
        .find(isWanted);
    },
  };
}
