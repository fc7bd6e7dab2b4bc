/*
 * Lets edit sessions and focus drafts carry marks as JSON; old rows hold NULL.
 */
import type { Migration } from "./migration";

export const migration0018: Migration = {
  version: 18,
  name: "session_text_marks",
  sql: `
    ALTER TABLE edit_sessions ADD COLUMN marks_json TEXT;
    ALTER TABLE focus_drafts ADD COLUMN marks_json TEXT;
  `,
};
