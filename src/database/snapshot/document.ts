export const SNAPSHOT_FORMAT = "orvelline-snapshot";
export const SNAPSHOT_FORMAT_VERSION = 1;

/** In write order: each table after those that its foreign keys point to. */
export const PORTABLE_TABLES = [
  "users",
  "conversations",
  "conversation_members",
  "assets",
  "messages",
  "message_assets",
  "asset_text_marks",
  "message_text_marks",
  "message_relations",
  "message_merges",
  "message_merge_sources",
  "message_marks",
  "conversation_events",
  "drafts",
  "focus_drafts",
  "tags",
  "conversation_tags",
  "message_mentions",
] as const;

export type PortableTable = (typeof PORTABLE_TABLES)[number];
export type PortableRow = Record<string, string | number | null>;

/** All that a person wrote and arranged, as one JSON document. The indexes are rebuilt from it. */
export interface PortableSnapshot {
  format: typeof SNAPSHOT_FORMAT;
  formatVersion: number;
  schemaVersion: number;
  createdAtMs: number;
  localUserId: string;
  tables: Record<PortableTable, PortableRow[]>;
}

export function snapshotCounts(snapshot: PortableSnapshot): Record<PortableTable, number> {
  const counts = PORTABLE_TABLES.map((table) => [table, snapshot.tables[table].length]);
  return Object.fromEntries(counts);
}
