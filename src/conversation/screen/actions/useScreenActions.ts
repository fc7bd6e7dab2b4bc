import { type RefObject, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { MessageViewModel } from "@/message/messageViewModel";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import type { MessageActionsHost } from "../../cell/contexts";
import type { LiveMarks } from "../../marks/useConversationMarks";
import { useExcerptActions } from "../../operations/excerpts/useExcerptActions";
import type { MessageMenuHandle } from "../../operations/NativeMessageMenu";
import { useMessageActions as useActionPerformer } from "../../operations/useMessageActions";
import { conversationHref } from "../../shared/conversationHref";
import type { NavigateTo } from "../navigation/useTargetNavigation";
import type { PresentationCommands } from "../usePresentation";

interface ScreenActionInputs {
  conversationId: string;
  canModify: boolean;
  commands: PresentationCommands;
  navigateTo: NavigateTo;
  toggleMark: LiveMarks["toggle"];
  requestKeyboard(): void;
  menuRef: RefObject<MessageMenuHandle | null>;
}

const notOffered = () => {};

/** The one place at which every action chosen for a message arrives, and what those actions leave on screen. */
export function useScreenActions(inputs: ScreenActionInputs) {
  const { conversationId, canModify, commands, navigateTo, requestKeyboard, menuRef } = inputs;
  const { openReplies, openThought } = commands;
  const db = useDatabase();
  const router = useRouter();
  const [deleteAsk, setDeleteAsk] = useState<{ confirm(): void } | null>(null);

  const excerpts = useExcerptActions({
    deriveExcerpt: db.deriveExcerpt,
    markExcerpt: db.markExcerpt,
    onOpenConversation: (id) => router.push(conversationHref(id)),
  });
  const run = useActionPerformer({
    conversationId,
    canModify,
    composerDrafts: useComposerDraftStore(),
    deleteMessage: db.deleteMessage,
    undoMerge: db.undoMerge,
    undoMessageRelation: db.undoMessageRelation,
    onReturnedToComposer: requestKeyboard,
    onWriteRequested: (id, kind) => (kind === "reply" ? openReplies : openThought)(id, "action"),
    onMoveRequested: notOffered,
    onMergeRequested: notOffered,
    onMarkRequested: inputs.toggleMark,
    onSelectTextRequested: excerpts.openSelection,
    onDeleteAsk: (confirm) => setDeleteAsk({ confirm }),
  });
  const openSheet = useLatestCallback((message: MessageViewModel) => menuRef.current?.open(message));

  const host: MessageActionsHost = {
    abilities: { canModify, canMove: false, canMerge: false },
    run,
    openSheet,
    openOrigin: navigateTo,
    openReplies,
    openThought,
    openProvenance: notOffered,
  };
  return { host, excerpts, deleteAsk, closeDeleteAsk: () => setDeleteAsk(null) };
}
