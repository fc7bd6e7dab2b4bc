/*
 * Draws the loaded rows as one list, with system events between them and a pagination state at
 * either end. Each render places the events and works out the insets, then passes these to
 * useTimelineScroll, whose listener, highlight and hidden flag steer TimelineList and its rows.
 * useMediaSettling works in step with it: the scroll reports the first render and content changes
 * to it, and its phase goes back to the scroll and styles the container.
 */
import { useContext, useRef, useState } from "react";
import { useDayLongBannerRoom } from "@/design/banner/lastingBanner";
import { classes } from "@/design/css";
import { ScrollEdgeContent } from "@/design/panes/ScrollEdgeScope";
import { spacing } from "@/design/theme/tokens";
import { toggled } from "@/lib/toggled";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import type { ConversationEvent } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import {
  ArrivalCompensationContext,
  MessageBodyToggleContext,
  MessageMenuSessionContext,
} from "../cell/contexts";
import type { TimelineItemsState } from "./data/itemsState";
import type { TimelineRow } from "./data/timelineRow";
import { groupKey, placeSystemEvents } from "./events/placement";
import { SystemEventGroup } from "./events/SystemEvents";
import type { TimelineListHandle } from "./list/listTypes";
import { TimelineList } from "./list/TimelineList";
import styles from "./RowList.module.css";
import { ListedRow } from "./rows/ListedRow";
import { timelineLight } from "./rows/timelineLight";
import { useTimelineScroll } from "./scroll/useTimelineScroll";
import { timelineSeparatorLabel } from "./separators";
import { EmptyState, PaginationState } from "./states";
import type { RowListOptions } from "./timelineProps";
import { useMediaSettling } from "./useMediaSettling";

/**
 * Kept outside the component so that the context value is the same object on every render. A
 * literal in the JSX would make the context's consumers render again each time.
 */
const GLIDES_TO_ARRIVALS = {};

export interface RowListProps extends RowListOptions {
  state: TimelineItemsState;
  systemEvents?: readonly ConversationEvent[];
  loadOlder(): void;
  loadNewer(): void;
}

/** The room that the selection's bar needs where no dock is reserved. */
function selectionReserve(safeBottom: number): number {
  // A safe area of 34 gives 90. Without one the sum is only 56, so the floor of 72 holds; the two
  // meet at a safe area of 16.
  return Math.max(72, safeBottom + 56);
}

/** The loaded rows with their separators and events, between the room for the header and for the dock. */
export function RowList(props: RowListProps) {
  const {
    state,
    systemEvents,
    loadOlder,
    loadNewer,
    selection,
    active = true,
    topContentInset = 0,
    bottomContentInset = 0,
    arrivalAnnouncement,
    followHandleRef,
    onFollowingChange,
    onListLoad,
    onPresentationReady,
  } = props;
  const { rows, hasOlder, hasNewer, focusedMessageId } = state;
  const { strings, tag } = useAppLanguage();
  const safeBottom = useStore(safeAreaInsets, (insets) => insets.bottom);
  // Holds group keys, not indexes, so a group stays expanded when rows are loaded before it. A
  // group whose key changes is drawn collapsed.
  const [expandedGroups, setExpandedGroups] = useState<ReadonlySet<string>>(new Set());
  const listRef = useRef<TimelineListHandle>(null);
  const containerRef = useRef<HTMLDivElement>(null);

  // Here -1 means either that nothing is focused or that the focused row isn't among the loaded
  // ones. The check for >= 0 below treats both as having no focus.
  const focusedIndex = focusedMessageId === null ? -1 : rows.findIndex((row) => row.id === focusedMessageId);
  const placement = placeSystemEvents(rows, systemEvents, { hasOlder, hasNewer });
  const bannerRoom = useDayLongBannerRoom();
  // The top takes the larger of header and banner, not their sum: 56 and 30 give 56. At the bottom
  // 0 counts as no dock, so the selection's reserve steps in; a dock of 90 is used as it is, even
  // during a selection. The same figures pad the header and footer and go to the list and the
  // scroll, so change them here and not at one of those places.
  const insets = {
    // No scrolling would free the first row of a banner. Without rows it covers nothing.
    top: rows.length > 0 ? Math.max(topContentInset, bannerRoom) : topContentInset,
    bottom: bottomContentInset || (selection ? selectionReserve(safeBottom) : 0),
  };
  // Has to come before the scroll hook, whose options read the phase and the callbacks from it.
  const settling = useMediaSettling(rows, focusedIndex >= 0, onPresentationReady);
  const scroll = useTimelineScroll({
    ...state,
    listRef,
    containerRef,
    focusedIndex,
    active,
    insets,
    loadOlder,
    loadNewer,
    selection,
    arrivalAnnouncement,
    followHandleRef,
    onFollowingChange,
    menuSession: useContext(MessageMenuSessionContext),
    settling: settling.phase === "settling",
    onContentChange: settling.onContentChange,
    // The caller gets the duration first, so the load is reported before settling reacts to the
    // first render.
    onFirstRender(durationMs) {
      onListLoad?.(durationMs);
      settling.onFirstRender();
    },
  });
  const highlightedId = useStore(scroll.highlightedId);
  const hidden = useStore(scroll.hiddenForAnchor);
  // The scroll hears of the toggle before the new set is stored, while the group still has its old
  // height on the screen.
  const toggleGroup = useLatestCallback((key: string, rowId?: string) => {
    scroll.onEventsToggle(rowId);
    setExpandedGroups(toggled(expandedGroups, key));
  });

  // The first row is compared with null, as nothing is loaded before it. An index past the last
  // row gives null, which drawRow relies on when it asks for index + 1.
  function separatorAbove(index: number): string | null {
    const row = rows[index];
    return row ? timelineSeparatorLabel(row.createdAt, rows[index - 1]?.createdAt ?? null, tag) : null;
  }

  function drawRow(row: TimelineRow, index: number) {
    // Undefined where no events stand before this row; the expanded check below tests for that
    // before it asks for a group key.
    const events = placement.before.get(row.id);
    // Tells whether something stands between this row and the next, be it events or a separator.
    // It holds only for the id of the row at index + 1, because the separator half looks there
    // whatever id comes in.
    const breaksBefore = (id: string) => placement.before.has(id) || separatorAbove(index + 1) !== null;
    return (
      <ListedRow
        {...timelineLight(rows, index, { hasNewer, breaksBefore })}
        row={row}
        events={events}
        eventsExpanded={events !== undefined && expandedGroups.has(groupKey(events))}
        onToggleEvents={toggleGroup}
        previousCreatedAt={rows[index - 1]?.createdAt ?? null}
        highlighted={row.id === highlightedId}
        onHighlightEnd={scroll.endHighlight}
        selection={selection}
      />
    );
  }

  // Events after the last row go to the empty view and to the footer. The footer leaves them out
  // while placement.empty is set, so that they aren't drawn twice.
  const { trailing } = placement;
  return (
    <ScrollEdgeContent className={styles.frame}>
      <div ref={containerRef} className={classes(styles.container, styles[settling.phase])}>
        <MessageBodyToggleContext value={scroll.onBodyToggle}>
          <ArrivalCompensationContext value={GLIDES_TO_ARRIVALS}>
            <TimelineList
              ref={listRef}
              testID="timeline-list"
              items={rows}
              hasOlder={hasOlder}
              draw={drawRow}
              insets={insets}
              listener={scroll.listener}
              hidden={hidden}
              empty={<EmptyState events={trailing} onReady={onPresentationReady} />}
              header={
                <div style={{ paddingTop: spacing.sm + insets.top }} data-testid="timeline-header-reserve">
                  <PaginationState
                    loading={state.loadingOlder}
                    error={state.olderError}
                    label={strings.loadingOlderMessages}
                    onRetry={loadOlder}
                  />
                </div>
              }
              footer={
                <div
                  style={{ paddingBottom: spacing.sm + insets.bottom }}
                  data-testid="timeline-dock-reserve"
                >
                  {trailing.length > 0 && !placement.empty && (
                    <SystemEventGroup
                      events={trailing}
                      expanded={expandedGroups.has(groupKey(trailing))}
                      onToggle={toggleGroup}
                    />
                  )}
                  <PaginationState
                    loading={state.loadingNewer}
                    error={state.newerError}
                    label={strings.loadingNewerMessages}
                    onRetry={loadNewer}
                  />
                </div>
              }
            />
          </ArrivalCompensationContext>
        </MessageBodyToggleContext>
      </div>
    </ScrollEdgeContent>
  );
}
