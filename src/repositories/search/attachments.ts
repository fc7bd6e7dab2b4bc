import type { AssetKind } from "@/domain";
import { ASSET_COLUMNS, type AssetRow } from "../assets/rows";
import { MESSAGE_OPENING } from "./snippets";
import { type Bindings, COLLAPSED_INTO } from "./statement";

export interface AttachmentRow extends AssetRow {
  message_id: string;
  message_created_at_ms: number;
  message_updated_at_ms: number;
  opening: string;
  collapsed_into: string | null;
  conversation_id: string;
  title: string | null;
  archived_at_ms: number | null;
}

/** The live attachments `a` of these kinds in messages `m` that aren't deleted; the caller adds conditions. */
export function selectAttachments(kinds: readonly AssetKind[], bind: Bindings): string {
  // Attachments are far fewer than messages, so the search starts from them.
  return `
    SELECT ${ASSET_COLUMNS}, m.id AS message_id, m.created_at_ms AS message_created_at_ms,
      m.updated_at_ms AS message_updated_at_ms, ${MESSAGE_OPENING} AS opening, ${COLLAPSED_INTO},
      m.conversation_id, c.title, c.archived_at_ms
    FROM message_assets attached
    CROSS JOIN messages m ON m.id = attached.message_id
    CROSS JOIN assets a ON a.id = attached.asset_id
    CROSS JOIN conversations c ON c.id = m.conversation_id
    WHERE m.deleted_at_ms IS NULL AND a.collected_at_ms IS NULL AND a.kind IN ${bind.list(kinds)}`;
}

/** A condition on those attachments. */
export function belongsToMatch(matches: Map<string, string>, bind: Bindings): string {
  return `attached.message_id IN ${bind.list([...matches.keys()])}`;
}

export function attachmentSnippet(row: AttachmentRow, matches: Map<string, string> | null): string {
  return matches?.get(row.message_id) ?? row.opening.trim();
}
