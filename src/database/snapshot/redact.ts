/*
 * Works out which conversations and messages are live, then which assets they still use, and
 * builds a copy of the snapshot from those sets. Each set rests on the one before, so the order of
 * the steps matters. Tables that aren't named in the result pass through unchanged.
 */
import type { PortableRow, PortableSnapshot } from "./document";
import { isLive } from "./values";

type Tables = PortableSnapshot["tables"];

/**
 * Empty columns add null to the set, which matters only if a null is looked up in it.
 */
const valuesOf = (rows: readonly PortableRow[], ...columns: string[]) =>
  new Set(rows.flatMap((row) => columns.map((column) => row[column])));

/** The conversations outside the Recycle Bin, and those of their messages that aren't deleted. */
export function liveRows(tables: Tables): Pick<Tables, "conversations" | "messages"> {
  // Conversations come first, because a message that isn't deleted itself still drops out with its
  // conversation.
  const conversations = tables.conversations.filter(isLive);
  const ids = valuesOf(conversations, "id");
  return {
    conversations,
    messages: tables.messages.filter((row) => isLive(row) && ids.has(row.conversation_id)),
  };
}

/** What may leave the device. Deleted rows keep their place, so that relations hold, but none of their words. */
export function redactDeleted(snapshot: PortableSnapshot): PortableSnapshot {
  const { tables } = snapshot;
  const live = liveRows(tables);
  const conversationIds = valuesOf(live.conversations, "id");
  const messageIds = valuesOf(live.messages, "id");
  const inLiveConversation = (row: PortableRow) => conversationIds.has(row.conversation_id);
  const ofLiveMessage = (row: PortableRow) => messageIds.has(row.message_id);

  const attached = tables.message_assets.filter(ofLiveMessage);
  const attachedIds = valuesOf(attached, "asset_id");
  const shownIds = valuesOf(live.conversations, "avatar_asset_id", "background_asset_id");
  // A collected asset goes even if a live message has it attached. Otherwise one use is enough, as
  // an attachment, an avatar or a background.
  const assets = tables.assets.filter(
    (row) => row.collected_at_ms == null && (attachedIds.has(row.id) || shownIds.has(row.id)),
  );
  const assetIds = valuesOf(assets, "id");
  const ofKeptAsset = (row: PortableRow) => assetIds.has(row.asset_id);

  // An undeleted message in a deleted conversation keeps its row with a null text, while its
  // attachments, text marks and mentions are removed. Its asset stays only if something live uses
  // it too. Attachments are filtered a second time by the kept assets, so none points to a dropped
  // one. Changed rows are copies, so the given snapshot keeps its words.
  return {
    ...snapshot,
    tables: {
      ...tables,
      conversations: tables.conversations.map((row) => (isLive(row) ? row : { ...row, title: null })),
      assets,
      messages: tables.messages.map((row) => (messageIds.has(row.id) ? row : { ...row, text: null })),
      message_assets: attached.filter(ofKeptAsset),
      asset_text_marks: tables.asset_text_marks.filter(ofKeptAsset),
      message_text_marks: tables.message_text_marks.filter(ofLiveMessage),
      // An event's title is a conversation's earlier name, or the first words of a pinned message.
      conversation_events: tables.conversation_events.map((row) =>
        inLiveConversation(row) && (row.message_id == null || ofLiveMessage(row))
          ? row
          : { ...row, title: null },
      ),
      drafts: tables.drafts.map((row) =>
        inLiveConversation(row) ? row : { ...row, text: null, marks_json: null },
      ),
      focus_drafts: tables.focus_drafts.filter(inLiveConversation),
      message_mentions: tables.message_mentions.filter(ofLiveMessage),
    },
  };
}
