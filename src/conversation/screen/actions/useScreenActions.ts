import { type RefObject, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { MessageActionId } from "@/message/actions";
import type { CalendarEventOutcome } from "@/message/calendarEvent";
import type { MessageViewModel } from "@/message/messageViewModel";
import { useRouter } from "@/shell/navigation/navigation";
import { useExcerptActions } from "../../operations/excerpts/useExcerptActions";
import { isUndoAction } from "../../operations/messageUndo";
import type { MessageMenuHandle } from "../../operations/NativeMessageMenu";
import { useMessageActions as useActionPerformer } from "../../operations/useMessageActions";
import { useMessageUndo } from "../../operations/useMessageUndo";
import { conversationHref } from "../../shared/conversationHref";
import type { ConversationScreenProps } from "../screenProps";
import type { PresentationCommands } from "../usePresentation";

interface ScreenActionInputs {
  screen: ConversationScreenProps;
  canModify: boolean;
  relationsOn: boolean;
  commands: PresentationCommands;
  requestKeyboard(): void;
  menuRef: RefObject<MessageMenuHandle | null>;
}

/** The one place at which every action chosen for a message arrives, and what those actions leave on screen. */
export function useScreenActions({
  screen,
  canModify,
  relationsOn,
  commands,
  requestKeyboard,
  menuRef,
}: ScreenActionInputs) {
  const { conversationId, composerDrafts, deleteMessage } = screen;
  const router = useRouter();
  const [deleteAsk, setDeleteAsk] = useState<{ confirm(): void } | null>(null);
  const [calendarFeedback, setCalendarFeedback] = useState<{
    key: number;
    outcome: CalendarEventOutcome;
  } | null>(null);

  const excerpts = useExcerptActions({
    deriveExcerpt: screen.deriveExcerpt,
    markExcerpt: screen.markExcerpt,
    onOpenConversation: (id) => router.push(conversationHref(id)),
  });
  const undo = useMessageUndo({
    conversationId,
    canModify,
    composerDrafts,
    deleteMessage,
    undoMessageRelation: screen.undoMessageRelation,
    onReturnedToComposer: requestKeyboard,
  });
  const perform = useActionPerformer({
    conversationId,
    composerDrafts,
    deleteMessage,
    menuRef,
    onSelectTextRequested: excerpts.available ? excerpts.openSelection : undefined,
    onCalendarOutcome: (outcome) => setCalendarFeedback((last) => ({ key: (last?.key ?? 0) + 1, outcome })),
    onDeleteAsk: (_message, confirm) => setDeleteAsk({ confirm }),
  });

  const onAction = useLatestCallback((message: MessageViewModel, action: MessageActionId) => {
    if (isUndoAction(action)) undo(message, action);
    else if (action === "reply" && relationsOn) commands.openReplies(message.id, "action");
    else if (action === "continue" && relationsOn) commands.openThought(message.id, "action");
    else perform(message, action);
  });
  const onLongPress = useLatestCallback((message: MessageViewModel) => menuRef.current?.open(message));

  return {
    onAction,
    onLongPress,
    excerpts,
    deleteAsk,
    closeDeleteAsk: () => setDeleteAsk(null),
    calendarFeedback,
    closeCalendarFeedback: () => setCalendarFeedback(null),
  };
}

export type ScreenActions = ReturnType<typeof useScreenActions>;
