/*
 * Loads one conversation's rows and shows them, or a loading or error view in their place.
 * useTimelineItems turns the repository, the ids and the navigation request into a state and a set
 * of actions; domain events are fed back through its handleEvent, and the state goes down to
 * RowList together with the loaders. When the target has moved to another conversation, an effect
 * hands it to the parent, while the notice is drawn beside the list.
 */
import { memo, useEffect, useState } from "react";
import { ScrollEdgeScope } from "@/design/panes/ScrollEdgeScope";
import { countRender, recordTimelineFirstLoad } from "@/diagnostics/performanceProbes";
import { stepTransition } from "@/diagnostics/transitionProbes";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { monotonicNow } from "@/platform/idle";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { useTimelineItems } from "./data/useTimelineItems";
import { useConversationEvents } from "./events/useConversationEvents";
import { RowList, type RowListProps } from "./RowList";
import { ErrorState, LoadingState } from "./states";
import { TargetUnavailableNotice } from "./TargetUnavailableNotice";
import type { ConversationTimelineProps } from "./timelineProps";

/** Measures from its creation to its first call; later calls record nothing. */
function createFirstLoadProbe() {
  let createdAt: number | null = monotonicNow();
  return (conversationId: string, messages: number, exact: boolean) => {
    if (createdAt === null) return;
    stepTransition("timeline_first_load");
    recordTimelineFirstLoad(conversationId, createdAt, { messages, exact });
    createdAt = null;
  };
}

function TimelineContent({ retry, ...list }: RowListProps & { retry(): void }) {
  // Loading and error take the place of RowList, so its expanded groups are lost when either
  // status comes up. An empty status still goes to RowList, which has its own view for it.
  if (list.state.status === "loading") return <LoadingState />;
  // RowList isn't mounted here to report readiness, so the error view is given onPresentationReady
  // instead.
  if (list.state.status === "error") return <ErrorState onRetry={retry} onReady={list.onPresentationReady} />;
  return <RowList {...list} />;
}

function ConversationTimelineBase(props: ConversationTimelineProps) {
  countRender("timeline");
  const { conversationId, targetMessageId, navigationRequest, onTargetElsewhere, onListLoad, ...list } =
    props;
  const { timeline: repository, navigation, events, localUserId } = useDatabase();
  // The function is passed, not called: React runs it for the first render and keeps the probe, so
  // the time counts from the mount.
  const [recordFirstLoad] = useState(createFirstLoadProbe);
  const source = { repository, conversationId, localUserId, targetMessageId, navigation, events };
  const [state, items] = useTimelineItems(source, navigationRequest);
  useDomainEvents(events, items.handleEvent);
  const systemEvents = useConversationEvents(conversationId);
  const { targetUnavailable } = state;

  const handOver = useLatestCallback((to: string, messageId: string) => onTargetElsewhere?.(to, messageId));
  // Calling the parent has to wait for an effect, since it may set state there, which must not
  // happen during this render.
  useEffect(() => {
    // Only the moved variant carries the two ids; every other reason ends at the notice.
    if (targetUnavailable?.reason === "moved")
      handOver(targetUnavailable.conversationId, targetUnavailable.messageId);
  }, [targetUnavailable, handOver]);

  const listLoaded = (durationMs: number) => {
    // The last argument says that a target was asked for, not that it was found.
    recordFirstLoad(conversationId, state.rows.length, targetMessageId !== undefined);
    onListLoad?.(durationMs);
  };

  return (
    <ScrollEdgeScope>
      <TimelineContent
        {...list}
        state={state}
        systemEvents={systemEvents}
        retry={items.retry}
        loadOlder={items.loadOlder}
        loadNewer={items.loadNewer}
        onListLoad={listLoaded}
      />
      {targetUnavailable && (
        <TargetUnavailableNotice reason={targetUnavailable} topInset={list.topContentInset} />
      )}
    </ScrollEdgeScope>
  );
}

/**
 * A conversation's messages, as a column that fills its flex parent. Give it the conversation's id as its key:
 * on any other change of its inputs the old rows stay until the new ones are there.
 */
export const ConversationTimeline = memo(ConversationTimelineBase);
