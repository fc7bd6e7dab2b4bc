import { REMOVE_EVENTS_OF_ERASED } from "../erasedEvents";
import type { Migration } from "./migration";

/** Events used to outlast a message that had moved away and was erased there, and then quoted it again. */
export const migration0026: Migration = {
  version: 26,
  name: "events_of_erased",
  sql: `
    ${REMOVE_EVENTS_OF_ERASED};
    CREATE INDEX idx_conversation_events_message ON conversation_events (message_id);
  `,
};
