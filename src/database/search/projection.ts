// Statements that fill the index from the stored rows. Early migrations run them too, so they may name
// only the columns of the first schema. `among` narrows them to some conversations, which are `c`.

const INTO_DOCUMENTS =
  "INTO search_documents (id, entity_type, entity_id, message_id, conversation_id, text, updated_at_ms)";

const BLANKS = "char(32, 9, 10, 11, 12, 13, 160, 8232, 8233, 65279)";

export const projectTitles = (among = "TRUE") => `
  INSERT ${INTO_DOCUMENTS}
  SELECT 'conversation_title:' || c.id, 'conversation_title', c.id, NULL, c.id, c.title, c.updated_at_ms
  FROM conversations c
  WHERE c.deleted_at_ms IS NULL AND c.title <> '' AND ${among}`;

export const projectMessages = (among = "TRUE") => `
  INSERT ${INTO_DOCUMENTS}
  SELECT 'message_text:' || m.id, 'message_text', m.id, m.id, c.id, m.text, m.updated_at_ms
  FROM conversations c JOIN messages m ON m.conversation_id = c.id
  WHERE c.deleted_at_ms IS NULL AND m.deleted_at_ms IS NULL AND m.text <> '' AND ${among}`;

export const projectDrafts = (among = "TRUE") => `
  INSERT OR IGNORE ${INTO_DOCUMENTS}
  SELECT 'draft_text:' || c.id, 'draft_text', c.id, NULL, c.id, d.text, d.updated_at_ms
  FROM conversations c JOIN drafts d ON d.conversation_id = c.id
  WHERE c.deleted_at_ms IS NULL AND trim(d.text, ${BLANKS}) <> '' AND ${among}`;

/** FROM and WHERE over the unsent replies and continued thoughts `f` that search finds. */
export const FOUND_FOCUS_DRAFTS = `
  FROM focus_drafts f
  JOIN conversations c ON c.id = f.conversation_id
  JOIN messages m ON m.id = f.origin_message_id AND m.conversation_id = c.id
  WHERE c.deleted_at_ms IS NULL AND trim(f.text, ${BLANKS}) <> ''`;

export const projectFocusDrafts = (among = "TRUE") => `
  INSERT OR IGNORE ${INTO_DOCUMENTS}
  SELECT 'draft_text:' || f.origin_message_id || ':' || f.focus_kind, 'draft_text',
    f.origin_message_id || ':' || f.focus_kind, f.origin_message_id, c.id, f.text, f.updated_at_ms
  ${FOUND_FOCUS_DRAFTS} AND ${among}`;

/** In order of row id: the full-text table starts a new segment whenever that falls. */
export const copyIntoFullText = (documents = "TRUE") => `
  INSERT INTO search_fts (rowid, document_id, conversation_id, message_id, entity_type, text)
  SELECT rowid, id, conversation_id, message_id, entity_type, text
  FROM search_documents
  WHERE ${documents}
  ORDER BY rowid`;
