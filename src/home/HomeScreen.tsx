import { useState } from "react";
import { LazyView } from "@/design/LazyView";
import { ScrollEdgeContent } from "@/design/panes/ScrollEdgeScope";
import { countRender } from "@/diagnostics/performanceProbes";
import { beginTransition } from "@/diagnostics/transitionProbes";
import { useStore } from "@/lib/useStore";
import type { SearchResult } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useNewConversation } from "./create/useNewConversation";
import { laterViews, useLazyViews } from "./lazyViews";
import { isLoaded } from "./list/conversationList";
import { HomeContent } from "./list/HomeContent";
import { useConversationList, useListReloads } from "./list/useConversationList";
import { useListReports } from "./list/useListReports";
import { type ConversationFilter, type FilterCounts, viewsOf } from "./list/views";
import { ConversationSelectionBar } from "./operations/ConversationSelectionBar";
import { createHomeOperations } from "./operations/homeOperations";
import { useConversationSelection } from "./operations/useConversationSelection";
import { useRowActions } from "./operations/useRowActions";
import { HomeEntry } from "./search/entry/HomeEntry";
import { useWarming } from "./warming/useWarming";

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
  onOpenSearchResult: (result: SearchResult) => void;
  /** The entry bar is open, or its field has the focus. */
  onHomeEntryExpandedChange: (engaged: boolean) => void;
}

/** The conversations under one filter, with all that can be done to them. */
export function HomeScreen({
  filter,
  active,
  topContentInset,
  selectionRequest,
  onFilterCountsChange,
  onOpenConversation,
  onOpenSearchResult,
  onHomeEntryExpandedChange,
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
  useLazyViews(status !== "loading");

  const [operations] = useState(() => createHomeOperations(db, list));
  const { creating, busyId } = useStore(operations.state);
  const { runAction, customized, endCustomizing, exported, endExporting } = useRowActions(operations);
  const selection = useConversationSelection(rows, selectionRequest, active);
  const creation = useNewConversation(operations, onOpenConversation);
  const [entryExpanded, setEntryExpanded] = useState(false);

  return (
    <>
      <ScrollEdgeContent inert={entryExpanded}>
        <HomeContent
          status={status}
          filter={filter}
          rows={rows}
          busyId={busyId}
          creating={creating}
          selectedIds={selection.selectedIds}
          topContentInset={topContentInset}
          onRefresh={list.refresh}
          onCreateConversation={() => {
            beginTransition("plus_new_conversation");
            creation.show();
          }}
          handlers={{
            previewRepository: db.timeline,
            onOpenConversation,
            onConversationAction: runAction,
            onSwipeDelete: operations.deleteOne,
            onToggleSelected: selection.toggle,
          }}
        />
      </ScrollEdgeContent>
      {status === "content" && filter !== "archived" && !selection.selectedIds && (
        <HomeEntry
          repository={db.search}
          conversations={rows}
          active={active}
          onCreate={creation.show}
          onOpenResult={onOpenSearchResult}
          onExpandedChange={(open, onlyFocused) => {
            setEntryExpanded(open && !onlyFocused);
            onHomeEntryExpandedChange(open);
          }}
          renderWideSearch={({ onClose }) => (
            <LazyView
              of={laterViews.search}
              embedded
              repository={db.search}
              conversationList={db.conversationList}
              events={db.events}
              onClose={onClose}
              onOpenResult={(result) => {
                onClose();
                onOpenSearchResult(result);
              }}
            />
          )}
        />
      )}
      {creation.sheet && <LazyView of={laterViews.newConversation} {...creation.sheet} />}
      {selection.selectedIds && (
        <ConversationSelectionBar
          ids={selection.inListOrder}
          operations={operations}
          creating={creating}
          onEnd={selection.end}
        />
      )}
      {exported && <LazyView of={laterViews.export} conversation={exported} onClose={endExporting} />}
      {customized && (
        <LazyView
          of={laterViews.customize}
          key={customized.id}
          conversationId={customized.id}
          title={customized.title}
          avatar={customized.avatar ?? null}
          onRename={(title) => db.conversations.renameConversation(customized.id, title)}
          onSaved={list.reload}
          onClose={endCustomizing}
        />
      )}
    </>
  );
}
