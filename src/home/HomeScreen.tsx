import { lazy, Suspense, useState } from "react";
import { ScrollEdgeContent } from "@/design/panes/ScrollEdgeScope";
import { useStore } from "@/design/useStore";
import { countRender } from "@/diagnostics/performanceProbes";
import { useDatabase } from "@/shell/DatabaseProvider";
import { isLoaded } from "./list/conversationList";
import { HomeContent } from "./list/HomeContent";
import { useConversationList, useListReloads } from "./list/useConversationList";
import { useListReports } from "./list/useListReports";
import { type ConversationFilter, type FilterCounts, viewsOf } from "./list/views";
import { ConversationSelectionBar } from "./operations/ConversationSelectionBar";
import { createHomeOperations } from "./operations/homeOperations";
import { TrashUndoBanner } from "./operations/TrashUndoBanner";
import { useConversationSelection } from "./operations/useConversationSelection";
import { useRowActions } from "./operations/useRowActions";
import { useWarming } from "./warming/useWarming";

const CustomizeConversationSheet = lazy(async () => ({
  default: (await import("@/conversation/panels/CustomizeConversationSheet")).CustomizeConversationSheet,
}));

interface HomeScreenProps {
  filter: ConversationFilter;
  /** No other screen covers the home. */
  active: boolean;
  topContentInset: number;
  /** Every increase starts selection mode. */
  selectionRequest: number;
  onFilterCountsChange: (counts: FilterCounts) => void;
  /** Of fixed identity: it reaches every row. */
  onOpenConversation: (id: string) => void;
}

/** The conversations under one filter, with all that can be done to them. */
export function HomeScreen({
  filter,
  active,
  topContentInset,
  selectionRequest,
  onFilterCountsChange,
  onOpenConversation,
}: HomeScreenProps) {
  countRender("home_screen");
  const db = useDatabase();
  const list = useConversationList(db.conversationList, true);
  const views = viewsOf(list.rows);
  const rows = views[filter];
  const status = list.status === "content" && rows.length === 0 ? "empty" : list.status;
  const counts = { all: views.all.length, pinned: views.pinned.length, archived: views.archived.length };

  useListReloads(db.events, list.reload, active);
  useListReports(isLoaded(status), counts, onFilterCountsChange);
  useWarming(db, views.all);

  const [operations] = useState(() => createHomeOperations(db, list));
  const { creating, busyId, undo } = useStore(operations.state);
  const { runAction, customized, endCustomizing } = useRowActions(operations);
  const selection = useConversationSelection(rows, selectionRequest, active);

  return (
    <>
      <ScrollEdgeContent>
        <HomeContent
          status={status}
          filter={filter}
          rows={rows}
          busyId={busyId}
          creating={creating}
          selectedIds={selection.selectedIds}
          topContentInset={topContentInset}
          onRefresh={list.refresh}
          onCreateConversation={() => operations.create("", "").then((id) => id && onOpenConversation(id))}
          handlers={{
            previewRepository: db.timeline,
            onOpenConversation,
            onConversationAction: runAction,
            onSwipeDelete: operations.deleteOne,
            onToggleSelected: selection.toggle,
          }}
        />
      </ScrollEdgeContent>
      {selection.selectedIds && (
        <ConversationSelectionBar
          ids={selection.inListOrder}
          operations={operations}
          creating={creating}
          onEnd={selection.end}
        />
      )}
      <Suspense>
        {customized && (
          <CustomizeConversationSheet
            key={customized.id}
            conversationId={customized.id}
            title={customized.title}
            avatar={customized.avatar ?? null}
            onRename={(title) => db.conversations.renameConversation(customized.id, title)}
            onSaved={list.reload}
            onClose={endCustomizing}
          />
        )}
      </Suspense>
      {undo && <TrashUndoBanner key={undo.key} undo={undo} operations={operations} />}
    </>
  );
}
