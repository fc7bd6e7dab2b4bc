/*
 * Puts what stands before a row above it in a fixed order: first its system events, then the time
 * separator, then the row itself. The props that concern those two are taken out here, and the
 * rest goes on to `TimelineRowView`.
 */
import { memo } from "react";
import { plainEqual } from "@/lib/plainEqual";
import type { ConversationEvent } from "@/repositories/client";
import { SystemEventGroup } from "../events/SystemEvents";
import { TimelineSeparator } from "../TimelineSeparator";
import { useSeparatorLabel } from "../useSeparatorLabel";
import type { RowProps } from "./rowProps";
import { TimelineRowView } from "./TimelineRowView";

interface ListedRowProps extends RowProps {
  events?: readonly ConversationEvent[];
  eventsExpanded: boolean;
  /**
   * `groupKey` comes from the event group; the row's id is added here, so the owner learns which
   * row the toggled group stands before.
   */
  onToggleEvents(groupKey: string, rowId: string): void;
  /** Null for the first row. */
  previousCreatedAt: number | null;
}

function ListedRowBase({
  events,
  eventsExpanded,
  onToggleEvents,
  previousCreatedAt,
  ...view
}: ListedRowProps) {
  const separator = useSeparatorLabel(view.row.createdAt, previousCreatedAt);
  return (
    <>
      {events && (
        <SystemEventGroup
          events={events}
          expanded={eventsExpanded}
          onToggle={(key) => onToggleEvents(key, view.row.id)}
        />
      )}
      {separator && <TimelineSeparator label={separator} />}
      <TimelineRowView {...view} />
    </>
  );
}

/** A row with the events and the time that stand before it. Its inputs are compared by structure. */
export const ListedRow = memo(ListedRowBase, plainEqual);
