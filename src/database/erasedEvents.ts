// A migration runs this too, so it may name only the columns that exist by then.

/** Events quote their message, so none may stay once its row is gone. */
export const REMOVE_EVENTS_OF_ERASED = `
  DELETE FROM conversation_events
  WHERE message_id IS NOT NULL AND NOT EXISTS (SELECT 1 FROM messages WHERE id = conversation_events.message_id)`;
