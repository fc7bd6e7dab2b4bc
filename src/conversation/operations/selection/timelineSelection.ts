import type { Store } from "@/lib/store";
import type { MessageViewModel } from "@/message/messageViewModel";
import type { MessageCursor } from "@/repositories/client";

/** What the chosen messages are for; "select" leaves that open until the end. */
export type SelectionMode = "merge" | "move" | "delete" | "select";

/** Only what never changes of a message. Its words are read when they are needed. */
export interface SelectedMessage extends MessageCursor {
  combined: boolean;
}

/** What the timeline gets while messages are being chosen. It is one record for the selection's whole life. */
export interface TimelineSelection {
  mode: SelectionMode;
  /** By id, in the order of their choice. A store, so that a tick redraws only its own row. */
  selected: Store<ReadonlyMap<string, SelectedMessage>>;
  onToggle: (message: MessageViewModel) => void;
}
