/** Longest message text, in UTF-16 units. */
export const MAX_MESSAGE_LENGTH = 10_000;
/** From this length on a text field shows how much room is left. */
export const MESSAGE_LENGTH_WARNING = 9_000;
/** How much of a reply's or continuation's target the read models carry. */
export const REPLY_EXCERPT_CHARS = 160;
export const MAX_MESSAGE_ASSETS = 10;

/** Largest connected group of messages that one move takes. */
export const MAX_MOVE_GROUP = 100;

export const MERGE_MIN_SOURCES = 2;
export const MERGE_MAX_SOURCES = 50;
/** Whether the sources of a combined message stay in the timeline or fold into it. */
export type MergeMode = "keep" | "collapse";
export const DEFAULT_MERGE_MODE: MergeMode = "collapse";

export const MESSAGE_SELECTION_MAX = 500;
/** Also the batch size in which expired trash is purged. */
export const CONVERSATION_SELECTION_MAX = 200;

export const TRASH_RETENTION_DAYS = 30;
export const DAY_MS = 86_400_000;
