/*
 * Sends the composer's text or a held message, or saves an edit, through a database function that
 * the caller passes in. A command checks the mode, resolves typed syntax and fixes its input, then
 * hands a step to `dispatch`, which runs it in the session's write queue. Later typing doesn't
 * change that input; after success the step clears what was sent from the state. `state.outgoing`
 * is set until the step has ended and serves as the lock between commands.
 */
import { EmptyMessageError, resolveTypedSyntax, trimWithMarks } from "@/domain";
import type { SendMessageInput } from "@/repositories/client";
import { clearSavedEdit, clearSent } from "./afterSend";
import { type ComposeLink, type Content, isBlank } from "./content";
import { ComposerModeError, SendInProgressError } from "./errors";
import { returnCarry } from "./focusCarry";
import { clearHeld, returnHeld } from "./heldMessage";
import { isUnread, takeUpFocusDraft } from "./hydration";
import type { SessionCore } from "./sessionCore";
import {
  isDirty,
  type Outgoing,
  type OutgoingMessage,
  type SessionState,
  setFocusContent,
  shownContent,
} from "./sessionState";
import type { ComposerSession, SendOptions } from "./types";

/** The message that a send answers or continues, and the focus draft that it consumes. */
function contextOf(link: ComposeLink | null, focus: SessionState["focus"]): Partial<SendMessageInput> {
  if (!link) return {};
  const { kind, messageId } = link;
  return kind === "reply"
    ? { replyToMessageId: messageId, ...(focus && { draft: { kind: "focus", originMessageId: messageId } }) }
    : {
        continueFromMessageId: messageId,
        ...(focus && { draft: { kind: "continue-focus", targetMessageId: messageId } }),
      };
}

type SendCommands = Pick<ComposerSession, "send" | "sendHeld" | "saveEdit">;

/**
 * The id is made before the database call, so that recovery can look the message up by it after a
 * page died. Blank text passes only with an asset; empty `assetIds` and `marks` are left out of
 * the input.
 */
function inputOf(
  conversationId: string,
  { text, marks }: Content,
  { assetIds, assetCaptions }: SendOptions = {},
): SendMessageInput & { id: string } {
  const hasAssets = assetIds !== undefined && assetIds.length > 0;
  if (isBlank(text) && !hasAssets) throw new EmptyMessageError();
  return {
    id: crypto.randomUUID(),
    conversationId,
    text,
    ...(hasAssets && { assetIds }),
    ...(assetCaptions && { assetCaptions }),
    ...(marks.length > 0 && { marks }),
  };
}

export function createSendCommands(core: SessionCore): SendCommands {
  const { state, schedule, journal } = core;

  // In an edit the stored text goes along, so that syntax characters the message already had stay
  // as they are: `_init_.py` edited to `*see* _init_.pyc` becomes `see _init_.pyc`, with `see` in
  // bold.
  function resolveShown() {
    const { text, marks } = shownContent(state);
    return resolveTypedSyntax(text, marks, state.edit ? state.stored.text : "");
  }

  /** Runs the one send or save that a session allows at a time, after every earlier write. */
  function dispatch<Result>(outgoing: Outgoing, step: () => Promise<Result>): Promise<Result> {
    schedule.cancelDebounce();
    // Set before the journal writes, because recovery reads `outgoing` from the record to find out
    // how the send ended.
    state.outgoing = outgoing;
    journal.writeThrough();
    const outcome = schedule.enqueue(async () => {
      try {
        if (outgoing.from === "compose" && outgoing.link?.kind === "continue") {
          await takeUpFocusDraft(state, core.options, outgoing.link);
          core.publishRead();
        }
        return await step();
      } catch (error) {
        // A disk that fails in the commit leaves open what the next start finds: the stored draft, or what was sent in its
        // place. Writing the draft anew settles it.
        state.savedCompose = undefined;
        state.savedEdit = undefined;
        if (state.focus) setFocusContent(state, state.focus, state.focus);
        throw error;
      } finally {
        // The lock goes before the publish, so a listener may open a focus from within it. If the
        // focus was closed during the send, its carry has waited until now to come back.
        state.outgoing = null;
        if (!state.focus) returnCarry(state);
        journal.write();
        core.publish();
        if (isDirty(state)) void core.flush();
      }
    });
    core.publish();
    return outcome;
  }

  return {
    async send(sendMessage, options) {
      if (state.outgoing) throw new SendInProgressError();
      if (state.edit) throw new ComposerModeError("compose");
      const { conversationId, focus, compose } = state;
      const input = {
        ...inputOf(conversationId, resolveShown(), options),
        ...contextOf(focus ?? compose.link, focus),
      };
      // Keeps the typed form, `*hi* café` where the input has `hi café`, since the composer still
      // holds the syntax when `clearSent` runs.
      const sent = { id: input.id, text: shownContent(state).text };
      const outgoing: OutgoingMessage = focus
        ? { ...sent, from: "focus", link: { kind: focus.kind, messageId: focus.messageId } }
        : { ...sent, from: "compose", link: compose.link };
      const step = async () => {
        const isRead = focus ? !isUnread(state, focus) : await core.ensureHydrated();
        // The command deletes the stored draft, which nobody has seen if it couldn't be read.
        const message = await sendMessage(isRead ? input : { ...input, draft: { kind: "none" } });
        clearSent(state, outgoing, message.id);
        return message;
      };
      return dispatch(outgoing, step);
    },

    // Waits for a running command where `send` refuses. Another may start before the wait is over,
    // hence the loop, and `held` is read only afterwards.
    async sendHeld(sendMessage, options) {
      // An edit may be on its way to the database at this moment.
      while (state.outgoing) await schedule.enqueue(async () => {});
      const { conversationId, held } = state;
      if (!held) throw new EmptyMessageError();
      const { text, link } = held;
      try {
        const input = {
          ...inputOf(conversationId, resolveTypedSyntax(text, held.marks, ""), options),
          ...contextOf(link, null),
        };
        const step = async () => {
          const isRead = await core.ensureHydrated();
          const message = await sendMessage(isRead ? input : { ...input, draft: { kind: "none" } });
          clearHeld(state, held, message.id);
          return message;
        };
        return await dispatch({ id: input.id, text, from: "compose", link }, step);
      } catch (error) {
        // Reached for a blank text as well as for a failed call.
        returnHeld(state);
        core.publishAndWrite();
        throw error;
      }
    },

    async saveEdit(editMessage) {
      if (!state.edit) throw new ComposerModeError("edit");
      if (state.outgoing) throw new SendInProgressError();
      // The words at the press, by which `clearSavedEdit` can tell what was typed since: `better`
      // that became `betterNext` leaves `Next` for the draft.
      const { messageId, text } = state.edit;
      const resolved = resolveShown();
      if (isBlank(resolved.text)) throw new EmptyMessageError();
      const step = async () => {
        const saved = await editMessage({ messageId, ...resolved });
        clearSavedEdit(state, messageId, text);
        return saved;
      };
      // Recovery compares this with the message's stored text and marks to see whether the save
      // arrived.
      const saved = trimWithMarks(resolved.text, resolved.marks);
      return dispatch({ from: "edit", text, saved }, step);
    },
  };
}
