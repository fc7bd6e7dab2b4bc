/*
 * Gathers what the message menu and the cells can ask for and routes it: to the database, the
 * router, the selection, the presentation's commands or the excerpts. A chosen action enters
 * through `run`, whose handler reads its inputs at the time of the call. Deleting takes a detour:
 * the request is kept in `deleteAsk` until the question on screen is confirmed or closed. The hook
 * returns two hosts, one for the timeline and one for a focus, along with the state that the
 * surfaces draw.
 */
import { type RefObject, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { MessageViewModel } from "@/message/messageViewModel";
import { onFullDisk } from "@/repositories/client";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import type { MessageActionsHost } from "../../cell/contexts";
import type { LiveMarks } from "../../marks/useConversationMarks";
import { useExcerptActions } from "../../operations/excerpts/useExcerptActions";
import {
  createMessageActionHandler,
  type MessageActionHandler,
  type MessageActionInputs,
} from "../../operations/messageActions";
import type { MessageMenuHandle } from "../../operations/NativeMessageMenu";
import type { RevealController } from "../../panels/reveal/useRevealController";
import { conversationHref } from "../../shared/conversationHref";
import type { NavigateTo } from "../navigation/useTargetNavigation";
import { createSelectMorePrompt } from "../selection/selectMorePrompt";
import type { ScreenSelection } from "../selection/useScreenSelection";
import type { PresentationCommands } from "../usePresentation";

/** Carries out the action chosen for a message. The handler keeps its identity and reads the newest inputs. */
function useActionPerformer(inputs: MessageActionInputs): MessageActionHandler {
  // `readInputs` is stable but returns the inputs of the latest render. That is what lets the
  // handler be created once: given the inputs directly, it would go on using the first render's
  // `canModify` and callbacks.
  const readInputs = useLatestCallback(() => inputs);
  const [handler] = useState(() => createMessageActionHandler(readInputs));
  return handler;
}

interface ScreenActionInputs {
  conversationId: string;
  canModify: boolean;
  commands: PresentationCommands;
  navigateTo: NavigateTo;
  selection: Pick<ScreenSelection, "beginFrom" | "beginEmpty">;
  info: Pick<RevealController, "closeThen">;
  openProvenance(destinationMessageId: string): void;
  toggleMark: LiveMarks["toggle"];
  requestKeyboard(): void;
  /**
   * Null while no menu is mounted; `openSheet` then does nothing.
   */
  menuRef: RefObject<MessageMenuHandle | null>;
}

/** The one place at which every action chosen for a message arrives, and what those actions leave on screen. */
export function useScreenActions(inputs: ScreenActionInputs) {
  const {
    conversationId,
    canModify,
    commands,
    navigateTo,
    selection,
    info,
    openProvenance,
    requestKeyboard,
    menuRef,
  } = inputs;
  const { openReplies, openThought } = commands;
  const db = useDatabase();
  const router = useRouter();
  const [deleteAsk, setDeleteAsk] = useState<{ isCombined: boolean; confirm(): void } | null>(null);

  // The prompt also stands over the info pages, which would hide the selection.
  const selectMore = () => info.closeThen(() => selection.beginEmpty("delete"));
  // Made once, so that successive deletions reach the same prompt and not a fresh one for each
  // render.
  const [noteDeletion] = useState(() => createSelectMorePrompt(selectMore));

  const excerpts = useExcerptActions({
    deriveExcerpt: db.deriveExcerpt,
    markExcerpt: db.markExcerpt,
    onOpenConversation: (id) => router.push(conversationHref(id)),
  });
  const run = useActionPerformer({
    conversationId,
    canModify,
    composerDrafts: useComposerDraftStore(),
    deleteMessage: (input) => onFullDisk(() => db.deleteMessage(input)),
    undoMerge: db.undoMerge,
    undoMessageRelation: db.undoMessageRelation,
    onReturnedToComposer: requestKeyboard,
    // Picks the command by kind and calls it with the same arguments: "reply" leads to
    // `openReplies(id, "action")`, and the remaining kind to `openThought(id, "action")`.
    onWriteRequested: (id, kind) => (kind === "reply" ? openReplies : openThought)(id, "action"),
    onMoveRequested: (message) => selection.beginFrom(message, "move"),
    onMergeRequested: (message) => selection.beginFrom(message, "merge"),
    onMarkRequested: inputs.toggleMark,
    onSelectTextRequested: excerpts.openSelection,
    // Nothing is deleted yet; `remove` is only stored with the question. `isCombined` is true just
    // for a merged message whose originals still exist: `merge` null gives false, `originalsGone`
    // true gives false, and `originalsGone` false gives true, which selects the text about undoing
    // the combination.
    onDeleteAsk: (remove, { merge }) =>
      setDeleteAsk({
        isCombined: merge !== null && !merge.originalsGone,
        // The deletion is started first and then noted, so the prompt to select more follows a
        // confirmed deletion and not a cancelled one.
        confirm() {
          remove();
          noteDeletion();
        },
      }),
  });
  const openSheet = useLatestCallback((message: MessageViewModel) => menuRef.current?.open(message));

  // Moving and merging both change the conversation, so they follow `canModify`.
  const host: MessageActionsHost = {
    abilities: { canModify, canMove: canModify, canMerge: canModify },
    run,
    openSheet,
    openOrigin: navigateTo,
    openReplies,
    openThought,
    openProvenance,
  };
  /** In a focus nothing can be combined: that needs the timeline's selection. */
  const focusHost: MessageActionsHost = { ...host, abilities: { ...host.abilities, canMerge: false } };
  // `closeDeleteAsk` drops the question together with its stored `confirm`, so closing it without
  // confirming leaves the message alone.
  return { host, focusHost, excerpts, deleteAsk, closeDeleteAsk: () => setDeleteAsk(null) };
}
