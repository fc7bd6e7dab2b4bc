// Not taken from the domain's list: a migration must stay what it was when a new type is added there.
export const MARK_TYPES_V17 = "'bold', 'italic', 'underline', 'strike', 'monospace'";
export const MARK_TYPES_V19 = `${MARK_TYPES_V17}, 'heading'`;
export const MARK_TYPES_V20 = `${MARK_TYPES_V19}, 'heading2', 'heading3', 'quote', 'codeblock'`;
export const MARK_TYPES_V22 = `${MARK_TYPES_V17}, 'highlight', 'heading', 'heading2', 'heading3', 'quote', 'codeblock'`;

export const textMarkColumns = (types: string) => `
  mark_type TEXT NOT NULL CHECK (mark_type IN (${types})),
  start_utf16 INTEGER NOT NULL CHECK (start_utf16 >= 0),
  end_utf16 INTEGER NOT NULL CHECK (end_utf16 > start_utf16)`;

export const createMessageTextMarks = (table: string, types: string) => `
  CREATE TABLE ${table} (
    message_id TEXT NOT NULL REFERENCES messages (id),
    ${textMarkColumns(types)},
    PRIMARY KEY (message_id, mark_type, start_utf16)
  );
`;

/** SQLite can't change a check, so the table is built anew around its rows. */
export function widenMessageTextMarks(version: number, types: string): string {
  const next = `message_text_marks_v${version}`;
  return `
    ${createMessageTextMarks(next, types)}
    INSERT INTO ${next} SELECT message_id, mark_type, start_utf16, end_utf16 FROM message_text_marks;
    DROP TABLE message_text_marks;
    ALTER TABLE ${next} RENAME TO message_text_marks;
  `;
}
