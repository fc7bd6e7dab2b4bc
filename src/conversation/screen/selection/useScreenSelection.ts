import { useEffect, useLayoutEffect, useReducer, useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { useBackHandler } from "@/design/useBackHandler";
import { conversationsOf } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import type { MessageViewModel } from "@/message/messageViewModel";
import type { Message } from "@/repositories/client";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { mergeResultPreview } from "../../operations/merge/MergePreview";
import { createMoveFlow } from "../../operations/move/moveFlow";
import { createSelectionFlow, isRewritten } from "../../operations/selection/selectionFlow";
import type { SelectionMode } from "../../operations/selection/timelineSelection";
import { type ConversationPresentation, isBasePresentation } from "../presentation";
import type { PresentationCommands } from "../usePresentation";
import { useWaitingText } from "../useWaitingText";

interface SelectionInputs {
  conversationId: string;
  active: boolean;
  canModify: boolean;
  presentation: ConversationPresentation;
  dispatch: PresentationCommands["dispatch"];
  onBegin(): void;
  onCombined(message: Message): void;
}

/** The screen's selection of messages with what it leads to. Ticking a message doesn't redraw the caller. */
export function useScreenSelection(inputs: SelectionInputs) {
  const { conversationId, active, canModify, presentation, dispatch, onBegin } = inputs;
  const db = useDatabase();
  const onCombined = useLatestCallback(inputs.onCombined);
  const session = useComposerDraftStore().session(conversationId);
  const [returned, noteReturned] = useReducer((count: number) => count + 1, 0);
  const [flow] = useState(() => createSelectionFlow(db, conversationId, session, onCombined, noteReturned));
  const [move] = useState(() => {
    const moveMessages: typeof db.moveMessages = (input) => session.moveAway(() => db.moveMessages(input));
    return createMoveFlow({ ...db, moveMessages }, flow.cancelSelection);
  });
  useEffect(() => flow.dispose, [flow]);
  useDomainEvents(db.events, (event) => {
    if (conversationsOf(event).includes(conversationId)) void flow.refresh();
  });
  useEffect(() => move.dispose, [move]);

  const { selection, sheet } = useStore(flow.state);
  const running = selection !== null;
  useLayoutEffect(
    () => dispatch({ type: running ? "begin-merge-selection" : "end-merge-selection" }),
    [running, dispatch],
  );
  useLayoutEffect(() => {
    if (running && !canModify) flow.cancelSelection();
  }, [running, canModify, flow]);
  const reopen = useWaitingText({
    session,
    kind: "combination",
    canModify,
    presentation,
    async prepare(combination) {
      const [open] = await Promise.all([flow.resume(combination), mergeResultPreview.load()]);
      return open;
    },
  });

  // The preview asks by itself, but a restored text is there before its code has loaded.
  const leaveSheet = () =>
    leaveEdits(sheet !== null && !sheet.closing && isRewritten(sheet), flow.closeSheet);
  useBackHandler(active && running, sheet ? leaveSheet : flow.cancelSelection, "screen");

  const begin = useLatestCallback((mode: SelectionMode, message?: MessageViewModel) => {
    if (!canModify || !(running || isBasePresentation(presentation))) return;
    onBegin();
    flow.beginSelection(mode, message);
    // Only ahead of time: the preview loads it again when it opens, and reports a failure then.
    if (mode === "merge") mergeResultPreview.load().catch(() => {});
  });

  /** A selection starts from a message only on the plain timeline; from a focus that one message moves. */
  const beginFrom = useLatestCallback((message: MessageViewModel, mode: "merge" | "move") => {
    if (presentation.kind === "timeline") begin(mode, message);
    else if (mode === "move") void move.requestMove(message.id);
  });

  const beginEmpty: (mode: SelectionMode) => void = begin;
  return {
    running,
    selection,
    sheet,
    sheetOpen: sheet !== null,
    beginEmpty,
    beginFrom,
    flow,
    move,
    /** How many combinations were undone whose words wait for their preview, and what opens it. */
    returned,
    reopen,
  };
}

export type ScreenSelection = ReturnType<typeof useScreenSelection>;
