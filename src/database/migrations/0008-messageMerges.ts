/*
 * Records which messages were merged into which destination, and in what order. A merge is one row
 * in `message_merges` plus one row per source, and triggers check the sources as they are
 * inserted.
 */
import type { Migration } from "./migration";
import { CONVERSATION_CHANGES, keepMergesLocalTrigger } from "./moveTriggers";

/**
 * The merge row has to be inserted before its sources, because the conversation check finds the
 * destination through it and aborts when there is none. If A was merged into D, a second merge
 * cannot take A while D is not deleted; once D has its `deleted_at_ms`, it can. A repeated source
 * within one merge is left to the primary key. Neither table accepts updates, so a merge changes
 * only by deletion and insertion.
 */
export const migration0008: Migration = {
  version: 8,
  name: "message_merges",
  sql: `
    CREATE TABLE message_merges (
      id TEXT PRIMARY KEY NOT NULL,
      destination_message_id TEXT NOT NULL UNIQUE REFERENCES messages (id),
      mode TEXT NOT NULL CHECK (mode IN ('keep', 'collapse')),
      created_at_ms INTEGER NOT NULL
    );

    CREATE TABLE message_merge_sources (
      merge_id TEXT NOT NULL REFERENCES message_merges (id) ON DELETE CASCADE,
      source_message_id TEXT NOT NULL REFERENCES messages (id),
      position INTEGER NOT NULL CHECK (position >= 0),
      PRIMARY KEY (merge_id, source_message_id),
      UNIQUE (merge_id, position)
    );
    CREATE INDEX idx_merge_sources_source ON message_merge_sources (source_message_id);

    CREATE TRIGGER trg_merge_sources_same_conversation BEFORE INSERT ON message_merge_sources
    BEGIN
      SELECT RAISE(ABORT, 'merge source must be another message of the same conversation')
      WHERE NOT EXISTS (
        SELECT 1
        FROM message_merges g
        JOIN messages destination ON destination.id = g.destination_message_id
        JOIN messages source ON source.id = NEW.source_message_id
        WHERE g.id = NEW.merge_id
          AND source.id <> destination.id
          AND source.conversation_id = destination.conversation_id
      );
    END;

    CREATE TRIGGER trg_merge_sources_one_active_merge BEFORE INSERT ON message_merge_sources
    BEGIN
      SELECT RAISE(ABORT, 'merge source already belongs to an active merge')
      WHERE EXISTS (
        SELECT 1
        FROM message_merge_sources s
        JOIN message_merges g ON g.id = s.merge_id
        JOIN messages destination ON destination.id = g.destination_message_id
        WHERE s.source_message_id = NEW.source_message_id
          AND s.merge_id <> NEW.merge_id
          AND destination.deleted_at_ms IS NULL
      );
    END;

    CREATE TRIGGER trg_merges_immutable BEFORE UPDATE ON message_merges
    BEGIN
      SELECT RAISE(ABORT, 'merge provenance is immutable');
    END;

    CREATE TRIGGER trg_merge_sources_immutable BEFORE UPDATE ON message_merge_sources
    BEGIN
      SELECT RAISE(ABORT, 'merge provenance is immutable');
    END;

    ${keepMergesLocalTrigger(CONVERSATION_CHANGES)}
  `,
};
