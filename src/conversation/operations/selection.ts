import type { MessageViewModel } from "@/message/messageViewModel";

/** What the chosen messages are for; "select" leaves that open until the end. */
export type SelectionMode = "merge" | "move" | "delete" | "select";

/** What the timeline gets while messages are being chosen. Every change makes a new record. */
export interface TimelineSelection {
  mode: SelectionMode;
  selectedIds: ReadonlySet<string>;
  onToggle: (message: MessageViewModel) => void;
}
