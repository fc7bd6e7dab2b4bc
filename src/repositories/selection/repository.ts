/*
 * Answers what can be done with a selection, without changing anything. Each read looks up the
 * selected ids, gives every distinct id an entry with its reason for being invalid, and derives
 * the actions from the same rows. An unsuitable selection doesn't throw but comes back with
 * unavailable actions. The evaluators are those of messageSelection, so for messages the advice
 * and the delete command share their basic rules.
 */
import { CONVERSATION_SELECTION_MAX, MESSAGE_SELECTION_MAX } from "@/domain";
import type { RepositoryContext } from "../context";
import { readConversationStates } from "./conversationStates";
import {
  evaluateDelete,
  evaluateMerge,
  invalidReasonOf,
  type MessageSelectionRows,
  readMessageSelection,
} from "./messageSelection";
import type { ConversationSelection, MessageRefusal, MessageSelection } from "./records";

/**
 * Picks the two fields by name, so the ok flag of a refused evaluation doesn't end up in the
 * action.
 */
const unavailable = <const Reason>({ reason, messageId }: MessageRefusal<Reason>) =>
  ({ available: false, reason, messageId }) as const;

/** Stricter than the command: a selection that holds a deleted message is out of date. */
function deleteAction(
  rows: MessageSelectionRows,
  conversationId: string,
): MessageSelection["actions"]["delete"] {
  const deletion = evaluateDelete(rows, conversationId);
  if (!deletion.ok) return unavailable(deletion);
  // Once evaluateDelete has accepted, the ids are known to exist in this conversation, so
  // "deleted" is the only reason that can still turn up.
  const stale = rows.requested.find((id) => invalidReasonOf(rows, conversationId, id));
  if (stale !== undefined) return unavailable({ reason: "invalid_selection", messageId: stale });
  // No deleted message is left at this point, so live holds the whole distinct selection, in time
  // order.
  return { available: true, input: { conversationId, messageIds: deletion.live } };
}

function deleteConversationsAction(
  entries: ConversationSelection["entries"],
): ConversationSelection["actions"]["delete"] {
  if (entries.length === 0) return { available: false, reason: "empty", conversationId: null };
  // Names the first invalid entry in selection order: for a live, a trashed and an unknown id, in
  // that order, it is the trashed one.
  const invalid = entries.find((entry) => entry.invalidReason);
  if (invalid)
    return { available: false, reason: "invalid_selection", conversationId: invalid.conversationId };
  return { available: true, input: { conversationIds: entries.map((entry) => entry.conversationId) } };
}

export type SelectionRepository = ReturnType<typeof createSelectionRepository>;

/** Advice on what a selection allows; each command judges its input again in its own transaction. */
export function createSelectionRepository({ driver }: RepositoryContext) {
  return {
    async getMessageSelection(
      conversationId: string,
      messageIds: readonly string[],
    ): Promise<MessageSelection> {
      const scope = "messages";
      // Returns before any read, so there are no rows to describe and both lists stay empty, and
      // merging gets the same reason as deleting.
      if (new Set(messageIds).size > MESSAGE_SELECTION_MAX) {
        const tooMany = unavailable({ reason: "too_many", messageId: null });
        return {
          scope,
          conversationId,
          messageIds: [],
          entries: [],
          actions: { delete: tooMany, merge: tooMany },
        };
      }
      const selection = await readMessageSelection(driver, conversationId, messageIds);
      const reasonOf = (id: string) => invalidReasonOf(selection, conversationId, id);
      // Takes the ids with their repeats, because the merge limits count them: [a, a] has to be
      // refused as "duplicate", not as "too_few".
      const merge = evaluateMerge(selection, conversationId, messageIds);
      // The two id lists differ in order: messageIds follows the rows and so time, entries follows
      // the selection. A live message in an active merge has no invalid reason but isn't
      // selectable for merging.
      return {
        scope,
        conversationId,
        messageIds: selection.rows.map((row) => row.id).filter((id) => !reasonOf(id)),
        entries: selection.requested.map((messageId) => ({
          messageId,
          invalidReason: reasonOf(messageId),
          mergeSelectable: !reasonOf(messageId) && !selection.byId.get(messageId)?.activeMergeId,
        })),
        actions: {
          delete: deleteAction(selection, conversationId),
          merge: merge.ok
            ? { available: true, input: { conversationId, sourceMessageIds: merge.ordered } }
            : unavailable(merge),
        },
      };
    },

    async getConversationSelection(conversationIds: readonly string[]): Promise<ConversationSelection> {
      const scope = "conversations";
      // Repeats are dropped without selectedConversations, since that throws for an empty or
      // oversized selection and here both have to be returned as reasons.
      const distinct = [...new Set(conversationIds)];
      if (distinct.length > CONVERSATION_SELECTION_MAX) {
        const tooMany = { available: false, reason: "too_many", conversationId: null } as const;
        return { scope, conversationIds: [], entries: [], actions: { delete: tooMany } };
      }
      const states = await readConversationStates(driver, distinct);
      // An archived conversation stays valid and only carries the flag; being in the trash makes
      // it invalid.
      const entries = distinct.map((conversationId): ConversationSelection["entries"][number] => {
        const state = states.get(conversationId);
        if (!state) return { conversationId, invalidReason: "not_found", archived: false };
        return { conversationId, invalidReason: state.deleted ? "deleted" : null, archived: state.archived };
      });
      return {
        scope,
        conversationIds: entries.filter((entry) => !entry.invalidReason).map((entry) => entry.conversationId),
        entries,
        actions: { delete: deleteConversationsAction(entries) },
      };
    },
  };
}
