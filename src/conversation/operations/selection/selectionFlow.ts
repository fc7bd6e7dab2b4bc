import { diagnostics } from "@/diagnostics/diagnostics";
import { type MarkedText, MERGE_MIN_SOURCES } from "@/domain";
import type { Combination, ComposerSession } from "@/drafts/types";
import { createGeneration } from "@/lib/generation";
import { oneRunAtATime } from "@/lib/oneRunAtATime";
import { plainEqual } from "@/lib/plainEqual";
import { createStore } from "@/lib/store";
import { type MessageViewModel, toMessageViewModel } from "@/message/messageViewModel";
import { announce } from "@/platform/announce";
import { keyboard } from "@/platform/keyboard/keyboard";
import { type DatabaseClient, deleteChosenMessages, type Message } from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { countText } from "@/strings/counts";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import { inTimelineOrder } from "../../timeline/data/timelineRow";
import { offerCombinationUndo } from "../merge/combinationUndo";
import { prefillCombined, refusal } from "../merge/combinedText";
import type { SelectedMessage, SelectionMode } from "./timelineSelection";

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
  selection: ReturnType<typeof createSelection> | null;
  sheet: MergeSheetState | null;
}

type SelectionCommands = Pick<
  DatabaseClient,
  "mergeMessages" | "undoMerge" | "deleteMessages" | "localUserId"
> & {
  selection: Pick<DatabaseClient["selection"], "getMessageSelection">;
  timeline: Pick<DatabaseClient["timeline"], "getIdsWithItem">;
  messages: Pick<DatabaseClient["messages"], "getMessage">;
};

type SideTexts = Pick<ComposerSession, "keepSideText" | "keepWaiting" | "waitingText">;

const ANNOUNCEMENTS: Record<SelectionMode, StringKey> = {
  merge: "combineMessagesAnnouncement",
  move: "moveMessagesAnnouncement",
  delete: "deleteMessagesAnnouncement",
  select: "selectMessages",
};

function createSelection(mode: SelectionMode, messages: readonly MessageViewModel[]) {
  const selected = createStore<ReadonlyMap<string, SelectedMessage>>(new Map());
  function onToggle({ id, createdAt, merge, isDeleted }: MessageViewModel): void {
    if (isDeleted) return;
    const next = new Map(selected.getSnapshot());
    if (!next.delete(id)) next.set(id, { id, createdAt, combined: merge !== null });
    selected.set(next);
  }
  messages.forEach(onToggle);
  return { mode, selected, onToggle };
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

  const selectedIds = () =>
    [...(now().selection?.selected.getSnapshot().values() ?? [])].sort(inTimelineOrder).map(({ id }) => id);

  function cancelSelection(): void {
    if (now().sheet) keepSideText(null);
    changeSheet({ closing: true }, null);
  }

  const readRows = async (ids: readonly string[]) =>
    new Set(await db.timeline.getIdsWithItem(conversationId, ids));

  /** Lets go of what has no row any more: it was deleted, moved away, combined, or went into another one's row. */
  const refresh = oneRunAtATime(async () => {
    const { selection } = now();
    if (!selection) return;
    const { selected } = selection;
    const ids = selectedIds();
    try {
      const rows = await readRows(ids);
      const gone = new Set(ids.filter((id) => !rows.has(id)));
      if (gone.size > 0) selected.set(new Map([...selected.getSnapshot()].filter(([id]) => !gone.has(id))));
    } catch {
      // Whatever is done with the selection reads again, and reports a failure then.
    }
  });

  async function deleteSelected(): Promise<number> {
    const ids = selectedIds();
    // Nothing goes unless all are there.
    if ((await readRows(ids)).size < ids.length) throw new RangeError("the selection is out of date");
    await deleteChosenMessages(db, { conversationId, messageIds: ids });
    return ids.length;
  }

  function startWith(mode: SelectionMode, messages: readonly MessageViewModel[]): void {
    keyboard.dismiss();
    state.set({ ...now(), selection: createSelection(mode, messages) });
  }

  function beginSelection(mode: SelectionMode, message?: MessageViewModel): void {
    startWith(mode, message ? [message] : []);
    // The announcements of the other modes mention a first message.
    announce(currentAppLanguage().strings[ANNOUNCEMENTS[message ? mode : "select"]]);
  }

  async function readSources(ids: readonly string[]): Promise<MessageViewModel[]> {
    const found = await Promise.all(ids.map((id) => db.messages.getMessage(id)));
    return found.flatMap((message) => (message ? toMessageViewModel(message, db.localUserId) : []));
  }

  function showSheet(sources: readonly MessageViewModel[]): void {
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

  /**
   * Opens the preview of a combination of the selected messages, with their words of this moment. When those are there,
   * `isInFront` tells whether something else was opened since.
   */
  async function openSheet(isInFront = () => true): Promise<void> {
    const ids = selectedIds();
    if (ids.length < MERGE_MIN_SOURCES) return;
    const isAlive = life.current();
    const before = now();
    try {
      const sources = await readSources(ids);
      await refresh();
      // An earlier press has opened it, or the selection was given up.
      if (!isAlive() || now() !== before || !isInFront()) return;
      if (!plainEqual(ids, selectedIds())) return openSheet(isInFront);
      showSheet(sources);
    } catch (error) {
      diagnostics.report("message_merge_failed", error);
      if (isAlive()) void alertFailure(error, currentAppLanguage().strings.mergeFailed);
    }
  }

  return {
    state,
    /** In the timeline's order. */
    selectedIds,
    cancelSelection,
    /** To call when something in the conversation has changed. */
    refresh,

    /** Starts afresh, with the message or with none. */
    beginSelection,

    /** After a failure the selection stays. */
    async requestDelete(): Promise<void> {
      if (deleting || selectedIds().length === 0) return;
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
        void refresh();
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
      const sources = await readSources(actions.merge.input.sourceMessageIds);
      return () => {
        startWith("merge", sources);
        showSheet(sources);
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
        const made = { result, prefilled: sheet.prefilled, typed: { text, marks } };
        offerCombinationUndo(db, made, keepWaiting, onWordsReturned);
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
