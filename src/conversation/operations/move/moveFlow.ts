import { diagnostics } from "@/diagnostics/diagnostics";
import {
  MessageNotFoundError,
  MoveDestinationUnavailableError,
  MoveEditInProgressError,
  MoveGroupTooLargeError,
  MoveSourceUnavailableError,
  setApart,
} from "@/domain";
import { createGeneration } from "@/lib/generation";
import { plainEqual } from "@/lib/plainEqual";
import { createStore } from "@/lib/store";
import { destinationTitle } from "@/media/share/destinations";
import { showAlert } from "@/platform/alert";
import type {
  ConversationRowVM,
  DatabaseClient,
  MoveEligibility,
  MoveIneligibleReason,
  MoveOrigin,
} from "@/repositories/client";
import { countText } from "@/strings/counts";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import { offerUndo } from "../undoBanner";

export type MovePickerStatus =
  | { kind: "checking" }
  /** `together`: so many linked messages move along. */
  | { kind: "choosing"; together: number }
  | { kind: "moving"; destinationId: string }
  /** After an error another destination may be picked. */
  | { kind: "ineligible" | "error"; message: string };

export interface MovePicker {
  messageIds: readonly string[];
  status: MovePickerStatus;
  /** The sheet is to close, and calls `dismissPicker` when it has. */
  closing: boolean;
}

type MoveCommands = Pick<DatabaseClient, "moveMessages" | "undoMove" | "getMoveEligibility">;

const INELIGIBLE: Record<MoveIneligibleReason, StringKey> = {
  group_too_large: "moveConflictBody",
  edit_in_progress: "moveEditInProgress",
  source_archived: "moveArchivedSourceHint",
  not_found: "targetUnavailable",
};

const text = (key: StringKey) => currentAppLanguage().strings[key];

/** The reason of a refused move, where it has words of its own. */
function refusal(error: unknown): string | undefined {
  if (error instanceof MoveEditInProgressError) return text("moveEditInProgress");
  if (error instanceof MoveDestinationUnavailableError) return text("moveDestinationUnavailable");
  if (error instanceof MoveSourceUnavailableError) return text("moveArchivedSource");
  return error instanceof MessageNotFoundError ? text("targetUnavailable") : undefined;
}

function statusOf(answer: MoveEligibility | null): MovePickerStatus {
  if (answer && !answer.eligible) return { kind: "ineligible", message: text(INELIGIBLE[answer.reason]) };
  return { kind: "choosing", together: (answer?.groupSize ?? 1) - 1 };
}

/** All in one transaction. Where it stopped before one that is refused, the rest is asked for again, which tells why. */
async function moveAll(db: MoveCommands, messageIds: readonly string[], destinationConversationId: string) {
  let left = messageIds;
  let count = 0;
  let origin: MoveOrigin | undefined;
  let failure: { error: unknown } | undefined;
  try {
    while (left.length > 0) {
      const result = await db.moveMessages({ messageIds: left, destinationConversationId });
      const moved = new Set(result.movedMessageIds);
      left = left.filter((id) => !moved.has(id));
      count += result.liveCount;
      const messages = [...(origin?.messages ?? []), ...result.origin.messages];
      origin = { ...(origin ?? result.origin), messages };
    }
  } catch (error) {
    diagnostics.report("message_move_failed", error);
    failure = { error };
  }
  return { count, origin, failure };
}

function showMoveFeedback(count: number, destination: ConversationRowVM, undo: () => Promise<void>): void {
  const { strings } = currentAppLanguage();
  offerUndo({
    topic: "move",
    text: countText(strings, "messagesMoved", count, {
      title: setApart(destinationTitle(destination, strings.untitled)),
    }),
    label: strings.undoMove,
    hint: strings.undoMoveHint,
    undoing: strings.undoingMove,
    undone: strings.moveUndone,
    failed: strings.undoMoveFailed,
    failureCode: "message_move_failed",
    undo,
  });
}

/** The way of messages out of one conversation: the check, the picker, the move and its undo. Nothing here rejects. */
export function createMoveFlow(db: MoveCommands, onMoved: () => void) {
  const state = createStore<MovePicker | null>(null);
  const requests = createGeneration();
  const open = (messageIds: readonly string[], status: MovePickerStatus) =>
    state.set({ messageIds, status, closing: false });
  // Without an answer the picker opens all the same: the move itself reports any refusal.
  const check = (messageId: string) => db.getMoveEligibility(messageId).catch(() => null);

  /**
   * Opens the picker for the selected messages, and only when none of them is refused. When that is known, `isInFront`
   * tells whether something else was opened since.
   */
  async function requestMoveMany(
    selectedIds: () => readonly string[],
    isInFront = () => true,
  ): Promise<void> {
    const messageIds = selectedIds();
    if (messageIds.length === 0 || state.getSnapshot()) return;
    const isCurrent = requests.next();
    const statuses = (await Promise.all(messageIds.map(check))).map(statusOf);
    if (!isCurrent() || !isInFront()) return;
    if (!plainEqual(messageIds, selectedIds())) return requestMoveMany(selectedIds, isInFront);
    const only = statuses.length === 1 ? statuses[0] : undefined;
    if (only?.kind === "ineligible") showAlert(text("moveConflictTitle"), only.message);
    else if (statuses.some(({ kind }) => kind === "ineligible"))
      showAlert(text("moveConflictTitle"), text("moveBlockedManyBody"));
    else open(messageIds, only ?? { kind: "choosing", together: 0 });
  }

  return {
    state,

    async requestMove(messageId: string): Promise<void> {
      const isCurrent = requests.next();
      open([messageId], { kind: "checking" });
      const answer = await check(messageId);
      if (isCurrent()) open([messageId], statusOf(answer));
    },

    requestMoveMany,

    async chooseDestination(destination: ConversationRowVM): Promise<void> {
      const picker = state.getSnapshot();
      if (!picker || picker.status.kind === "moving") return;
      const isCurrent = requests.next();
      const { messageIds } = picker;
      const status = { kind: "moving", destinationId: destination.id } as const;
      open(messageIds, status);
      const { count, origin, failure } = await moveAll(db, messageIds, destination.id);
      if (!isCurrent()) return;
      if (!origin) {
        return failure?.error instanceof MoveGroupTooLargeError
          ? open(messageIds, { kind: "ineligible", message: text("moveConflictBody") })
          : open(messageIds, { kind: "error", message: refusal(failure?.error) ?? text("moveFailed") });
      }
      if (failure) showAlert(text("moveConflictTitle"), refusal(failure.error));
      state.set({ messageIds, status, closing: true });
      onMoved();
      showMoveFeedback(count, destination, () => db.undoMove(origin));
    },

    dismissPicker(): void {
      requests.cancel();
      state.set(null);
    },

    /** Drops the answers that are on their way. */
    dispose: requests.cancel,
  };
}
