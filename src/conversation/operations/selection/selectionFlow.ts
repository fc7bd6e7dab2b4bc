import { diagnostics } from "@/diagnostics/diagnostics";
import { type MarkedText, MERGE_MIN_SOURCES, MESSAGE_SELECTION_MAX, trimWithMarks } from "@/domain";
import { isSameContent, messageContent } from "@/drafts/content";
import type { Combination, ComposerSession } from "@/drafts/types";
import { batchesOf } from "@/lib/batchesOf";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { type MessageViewModel, toMessageViewModel } from "@/message/messageViewModel";
import { announce } from "@/platform/announce";
import { keyboard } from "@/platform/keyboard/keyboard";
import {
  type DatabaseClient,
  deleteChosenMessages,
  type MergeResult,
  type Message,
  PartlyDeletedError,
} from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { countText } from "@/strings/counts";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import { inTimelineOrder } from "../../timeline/data/timelineRow";
import { prefillCombined, refusal } from "../merge/combinedText";
import { offerUndo } from "../undoBanner";
import type { SelectionMode, TimelineSelection } from "./timelineSelection";

export type MergeSheetStatus = { kind: "editing" } | { kind: "merging" } | { kind: "error"; message: string };

export interface MergeSheetState {
  /** Differs from that of the sheet before. */
  key: number;
  sources: readonly MessageViewModel[];
  prefilled: MarkedText;
  /** What the preview begins with: the prefilled text, or what the last page was writing. */
  draft: MarkedText;
  status: MergeSheetStatus;
  /** The preview is being taken down, and calls `dismissSheet` when it has gone. */
  closing: boolean;
}

/** Whether the text, or the one that the preview began with, isn't the prefilled one any more. */
export const isRewritten = ({ prefilled, draft }: MergeSheetState, { text } = draft) =>
  text.trim() !== prefilled.text.trim();

interface SelectionState {
  selection: TimelineSelection | null;
  sheet: MergeSheetState | null;
}

type SelectionCommands = Pick<
  DatabaseClient,
  "mergeMessages" | "undoMerge" | "deleteMessages" | "localUserId"
> & {
  selection: Pick<DatabaseClient["selection"], "getMessageSelection">;
  messages: Pick<DatabaseClient["messages"], "getMessage">;
};

type SideTexts = Pick<ComposerSession, "keepSideText" | "keepWaiting" | "waitingText">;

const ANNOUNCEMENTS: Record<SelectionMode, StringKey> = {
  merge: "combineMessagesAnnouncement",
  move: "moveMessagesAnnouncement",
  delete: "deleteMessagesAnnouncement",
  select: "selectMessages",
};

function createSelection(mode: SelectionMode): TimelineSelection {
  const selected = createStore<ReadonlyMap<string, MessageViewModel>>(new Map());
  function onToggle(message: MessageViewModel): void {
    if (message.isDeleted) return;
    const next = new Map(selected.getSnapshot());
    if (!next.delete(message.id)) next.set(message.id, message);
    selected.set(next);
  }
  return { mode, selected, onToggle };
}

function showMergeFeedback({ sourceMessageIds }: MergeResult, undo: () => Promise<void>): void {
  const { strings } = currentAppLanguage();
  offerUndo({
    topic: "merge",
    text: countText(strings, "messagesCombined", sourceMessageIds.length),
    label: strings.undoCombine,
    hint: strings.undoCombineHint,
    undoing: strings.undoingCombination,
    undone: strings.combinationUndone,
    failed: strings.undoCombinationFailed,
    failureCode: "merge_undo_failed",
    undo,
  });
}

/** One conversation's selection of messages, and the deletion or combination that grows out of it. Nothing here rejects. */
export function createSelectionFlow(
  db: SelectionCommands,
  conversationId: string,
  { keepSideText, keepWaiting, waitingText }: SideTexts,
  onCombined: (message: Message) => void,
  /** A combination was undone, and what was written into it waits for its preview. */
  onWordsReturned: () => void,
) {
  const state = createStore<SelectionState>({ selection: null, sheet: null });
  const now = state.getSnapshot;
  const life = createGeneration();
  let sheets = 0;
  let deleting = false;

  function changeSheet(change: Partial<MergeSheetState>, selection = now().selection): void {
    const { sheet } = now();
    state.set({ selection, sheet: sheet && { ...sheet, ...change } });
  }

  const selectedMessages = () =>
    [...(now().selection?.selected.getSnapshot().values() ?? [])].sort(inTimelineOrder);
  function cancelSelection(): void {
    if (now().sheet) keepSideText(null);
    changeSheet({ closing: true }, null);
  }

  function deselect(ids: readonly string[]): void {
    for (const message of selectedMessages())
      if (ids.includes(message.id)) now().selection?.onToggle(message);
  }

  async function deleteSelected(): Promise<number> {
    const ids = selectedMessages().map(({ id }) => id);
    // Nothing goes unless all are there.
    for (const batch of batchesOf(ids, MESSAGE_SELECTION_MAX)) {
      const { actions } = await db.selection.getMessageSelection(conversationId, batch);
      if (!actions.delete.available) throw new RangeError(actions.delete.reason);
    }
    await deleteChosenMessages(db, { conversationId, messageIds: ids });
    return ids.length;
  }

  function beginSelection(mode: SelectionMode, message?: MessageViewModel): void {
    keyboard.dismiss();
    const selection = createSelection(mode);
    if (message) selection.onToggle(message);
    state.set({ ...now(), selection });
    // The announcements of the other modes mention a first message.
    announce(currentAppLanguage().strings[ANNOUNCEMENTS[message ? mode : "select"]]);
  }

  function openSheet(): void {
    const sources = selectedMessages();
    if (sources.length < MERGE_MIN_SOURCES) return;
    const isSource = (id: string) => sources.some((source) => source.id === id);
    // What an earlier page was writing about the same messages goes on, whoever opens the preview.
    const draft = waitingText(
      "combination",
      ({ sourceIds }) => sourceIds.length === sources.length && sourceIds.every(isSource),
    );
    if (draft) keepSideText(draft);
    const prefilled = prefillCombined(sources, currentAppLanguage().strings);
    const sheet: MergeSheetState = {
      key: ++sheets,
      sources,
      prefilled,
      draft: draft ? { text: draft.text, marks: [...draft.marks] } : prefilled,
      status: { kind: "editing" },
      closing: false,
    };
    state.set({ ...now(), sheet });
  }

  async function undoCombination(
    result: MergeResult,
    prefilled: MarkedText,
    typed: MarkedText,
  ): Promise<void> {
    const { mergeId, sourceMessageIds: sourceIds } = result;
    const combined = await db.messages.getMessage(result.message.id);
    const stored = messageContent(combined ?? result.message);
    const originals = messageContent(trimWithMarks(prefilled.text, prefilled.marks));
    const hasOwnWords = combined?.deletedAt === null && !isSameContent(stored, originals);
    if (!hasOwnWords) return void (await db.undoMerge({ mergeId }));
    const wasEdited = !isSameContent(stored, messageContent(result.message));
    // Before the undo, or a page that ends right after it would take the words along.
    const drop = keepWaiting({ kind: "combination", sourceIds, ...(wasEdited ? stored : typed) });
    try {
      await db.undoMerge({ mergeId });
    } catch (error) {
      // Where the combination can't be read either, they wait, as it may have gone.
      if ((await db.messages.getMessage(result.message.id))?.deletedAt === null) drop();
      throw error;
    }
    onWordsReturned();
  }

  return {
    state,
    /** In the timeline's order. */
    selectedMessages,
    cancelSelection,

    /** Starts afresh, with the message or with none. */
    beginSelection,

    /** After a failure the selection stays. */
    async requestDelete(): Promise<void> {
      if (deleting || selectedMessages().length === 0) return;
      const isAlive = life.current();
      const { strings } = currentAppLanguage();
      const { selection } = now();
      deleting = true;
      try {
        const count = await deleteSelected();
        if (now().selection === selection) cancelSelection();
        if (isAlive()) announce(countText(strings, "messagesDeleted", count));
      } catch (error) {
        diagnostics.report("message_delete_failed", error);
        // Those that are left can be tried again.
        if (error instanceof PartlyDeletedError) deselect(error.deletedIds);
        if (isAlive()) void alertFailure(error, strings.deleteMessagesFailed, strings.refreshSelection);
      }
      deleting = false;
    },

    openSheet,

    /** Reads the messages of a combination that an earlier page was writing, and answers how its preview opens. */
    async resume({ sourceIds }: Combination): Promise<(() => void) | null> {
      const { actions } = await db.selection.getMessageSelection(conversationId, sourceIds);
      // Once a message has gone, the next start puts the words into the composer.
      if (!actions.merge.available) return null;
      const found = await Promise.all(sourceIds.map((id) => db.messages.getMessage(id)));
      const [first, ...others] = found.flatMap((source) =>
        source ? toMessageViewModel(source, db.localUserId) : [],
      );
      return () => {
        beginSelection("merge", first);
        for (const source of others) now().selection?.onToggle(source);
        openSheet();
      };
    },

    changeText(draft: MarkedText): void {
      const { sheet } = now();
      if (sheet)
        keepSideText({ kind: "combination", sourceIds: sheet.sources.map(({ id }) => id), ...draft });
    },

    closeSheet(): void {
      if (now().sheet?.status.kind === "merging") return;
      keepSideText(null);
      changeSheet({ closing: true });
    },

    /**
     * The preview has gone. It asks this moment's state: without motion a gesture closes the preview before it
     * is drawn as closing.
     */
    dismissSheet(): void {
      if (now().sheet?.closing) state.set({ selection: null, sheet: null });
    },

    /** Combines the sheet's sources under this text. A refusal is shown in the sheet, which stays. */
    async confirm({ text, marks }: MarkedText): Promise<void> {
      const { sheet } = now();
      if (!sheet || sheet.closing || sheet.status.kind === "merging") return;
      const isAlive = life.current();
      changeSheet({ status: { kind: "merging" } });
      try {
        const result = await db.mergeMessages({
          conversationId,
          sourceMessageIds: sheet.sources.map(({ id }) => id),
          text,
          prefilledText: sheet.prefilled.text,
          marks,
          sourceOrder: "chronological",
        });
        keepSideText(null);
        if (!isAlive()) return;
        cancelSelection();
        showMergeFeedback(result, () => undoCombination(result, sheet.prefilled, { text, marks }));
        onCombined(result.message);
      } catch (error) {
        diagnostics.report("message_merge_failed", error);
        changeSheet({ status: { kind: "error", message: refusal(error, currentAppLanguage().strings) } });
      }
    },

    /** Drops the answers that are on their way. */
    dispose: life.cancel,
  };
}
