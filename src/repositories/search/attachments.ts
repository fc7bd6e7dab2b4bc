import { type ParsedSearchQuery, toUnspacedQuery } from "@/database";
import type { AssetKind } from "@/domain";
import { type Bindings, carriesMarks } from "./statement";

/** The live attachments `a` of these kinds in messages `m` that aren't deleted; the caller adds conditions. */
export function fromAttachments(kinds: readonly AssetKind[], bind: Bindings): string {
  // Attachments are far fewer than messages, so the search starts from them.
  return `
    FROM message_assets attached
    CROSS JOIN messages m ON m.id = attached.message_id
    CROSS JOIN assets a ON a.id = attached.asset_id
    CROSS JOIN conversations c ON c.id = m.conversation_id
    WHERE m.deleted_at_ms IS NULL AND a.collected_at_ms IS NULL AND a.kind IN ${bind.list(kinds)}`;
}

/** A condition on those attachments: their message's text holds what the query asks for. Nothing is ranked. */
export function holdsQuery(parsed: ParsedSearchQuery, bind: Bindings): string {
  const conditions = [...carriesMarks(parsed, bind)];
  if (parsed.fts !== null) {
    const unspaced = toUnspacedQuery(parsed.words);
    const tables = [
      `SELECT rowid FROM search_letters WHERE search_letters MATCH ${bind.value(unspaced.query)}`,
    ];
    if (!unspaced.required) {
      tables.push(`SELECT rowid FROM search_fts WHERE search_fts MATCH ${bind.value(parsed.fts)}`);
    }
    // The sign keeps the engine from starting at the hits for each attachment anew.
    conditions.push(`+d.rowid IN (${tables.join(" UNION ALL ")})`);
  }
  return `EXISTS (SELECT 1 FROM search_documents d
    WHERE d.id = 'message_text:' || attached.message_id AND ${conditions.join(" AND ")})`;
}
