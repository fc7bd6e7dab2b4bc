/*
 * Reads the conversations, narrows them to the filter and the tag, and draws the list with
 * everything that can lie over it: entry bar, selection bar, deck, preview and sheets. Rows,
 * selection bar, deck and the sheet for a new conversation share one `operations` object, so work
 * started in one place shows as busy in the others. A row action that needs a sheet sets the
 * conversation it is about, and the sheet is drawn for as long as that is set. Views loaded on
 * demand get an `onMissing` that ends their own state, so a view that can't be had doesn't leave
 * its mode switched on.
 */
import { type RefObject, useState } from "react";
import { LazyView } from "@/design/LazyView";
import { ScrollEdgeContent } from "@/design/panes/ScrollEdgeScope";
import { countRender } from "@/diagnostics/performanceProbes";
import { beginTransition } from "@/diagnostics/transitionProbes";
import { useStore } from "@/lib/useStore";
import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import type { SpatialEntry } from "@/shell/SpatialNavigation";
import { useNewConversation } from "./create/useNewConversation";
import styles from "./Home.module.css";
import { lazyViews, useLazyViews } from "./lazyViews";
import { isLoaded } from "./list/conversationList";
import { HomeContent } from "./list/HomeContent";
import { useConversationList, useListReloads } from "./list/useConversationList";
import { useListReports } from "./list/useListReports";
import { type ConversationFilter, type FilterCounts, viewsOf } from "./list/views";
import type { NavigatorState } from "./navigator/useNavigatorState";
import { useSpatialZoom } from "./navigator/useSpatialZoom";
import { createHomeOperations } from "./operations/homeOperations";
import { useConversationSelection } from "./operations/useConversationSelection";
import { useRowActions } from "./operations/useRowActions";
import { HomeEntry } from "./search/entry/HomeEntry";
import { useTagMap } from "./tags/useHomeTags";
import { useWarming } from "./warming/useWarming";

/** "focused": the entry bar's field has the focus, and nothing else of it is open. */
export type EntryEngagement = "none" | "focused" | "expanded";

/**
 * What the header needs as well is kept by the parent and comes in here. It also has to outlive
 * this screen, which is mounted anew when the archived filter comes or goes.
 */
interface HomeScreenProps {
  filter: ConversationFilter;
  /** The conversations that carry the chosen tag; null without one. */
  tagIds: ReadonlySet<string> | null;
  /**
   * Filled with the list's element, from which the parent tells whether the list is at its top.
   */
  listRef: RefObject<HTMLElement | null>;
  spatialNavigator: NavigatorState;
  /** No other screen covers the home. */
  active: boolean;
  topContentInset: number;
  /** Every increase starts selection mode. */
  selectionRequest: number;
  /**
   * Gets the size of each whole view, whatever tag is chosen.
   */
  onFilterCountsChange: (counts: FilterCounts) => void;
  /** Of fixed identity: it reaches every row. */
  onOpenConversation: (id: string, arrival?: { spatialEntry: string }) => void;
  onOpenSpatialConversation: (card: SpatialEntry) => void;
  onOpenSearchResult: (result: SearchResult) => void;
  onEntryEngagementChange: (engagement: EntryEngagement) => void;
  onPullToReveal: () => void;
}

/** The conversations under one filter, with all that can be done to them. */
export function HomeScreen({
  filter,
  tagIds,
  listRef,
  spatialNavigator,
  active,
  topContentInset,
  selectionRequest,
  onFilterCountsChange,
  onOpenConversation,
  onOpenSearchResult,
  onOpenSpatialConversation,
  onEntryEngagementChange,
  onPullToReveal,
}: HomeScreenProps) {
  // A browser test relies on this count: a draft that is saved may add only one.
  countRender("home_screen");
  const db = useDatabase();
  const list = useConversationList(db.conversationList, true);
  const views = viewsOf(list.rows);
  // The tag narrows the view after the filter has, and the counts below leave it out. With five
  // conversations in a view and two of them tagged, `rows` has 2 while the count stays 5.
  const rows = tagIds ? views[filter].filter(({ id }) => tagIds.has(id)) : views[filter];
  const tagMap = useTagMap();
  // A list that has loaded but has no row to show counts as empty, even if only the tag hides the
  // rows. `noneTagged` below tells the two cases apart: 5 in the view and 0 in `rows` makes it
  // true, 0 in both makes it false.
  const status = list.status === "content" && rows.length === 0 ? "empty" : list.status;
  const counts = { all: views.all.length, pinned: views.pinned.length, archived: views.archived.length };

  useListReloads(db.events, list.reload, active);
  useListReports(isLoaded(status), counts, onFilterCountsChange);
  useWarming(db, views.all);
  useLazyViews(status !== "loading");

  // Made on the first render and then kept. A new object for each render would lose track of the
  // work under way, and would hand every row new handlers.
  const [operations] = useState(() => createHomeOperations(db, list));
  const { busy, busyIds } = useStore(operations.state);
  const { runAction, customized, endCustomizing, exported, endExporting, tagged, endTagging } =
    useRowActions(operations);
  // Works on the rows that are visible now, so a change of filter or tag also narrows what is
  // chosen.
  const selection = useConversationSelection(rows, selectionRequest, active);
  const creation = useNewConversation(operations, onOpenConversation);
  // True only when more than the field of the entry bar is open. The list is inert then, but stays
  // usable while the field merely has the focus.
  const [entryExpanded, setEntryExpanded] = useState(false);
  // `mounted`, and not `open`, decides whether the deck is drawn, so it can still be there while
  // it zooms out. It is inert from the moment `open` turns false.
  const { mounted, homeStyle, overviewStyle } = useSpatialZoom(
    spatialNavigator.open,
    spatialNavigator.exitZoom,
  );
  // Holds the row as it was when the preview opened. The reset below happens during a render,
  // which React allows for a component's own state; its check for a set value keeps it from
  // repeating without end.
  const [previewed, setPreviewed] = useState<ConversationRowVM | null>(null);
  // A preview that has grown into its conversation stays until that covers the home.
  if (previewed && !active) setPreviewed(null);

  // The list layer is inert while the deck is open and the deck while it is closed, so the focus
  // can't get into the one behind. The entry bar needs a list with rows, outside the archive, and
  // gives way to the selection bar as soon as `selectedIds` is set. The deck gets `list.rows` and
  // `list.status`, not the narrowed ones, as it starts from the filter but does its own filtering.
  return (
    <>
      <div ref={homeStyle} className={styles.listLayer} inert={spatialNavigator.open}>
        <ScrollEdgeContent inert={entryExpanded}>
          <HomeContent
            ref={listRef}
            status={status}
            filter={filter}
            noneTagged={status === "empty" && views[filter].length > 0}
            rows={rows}
            busyIds={busyIds}
            creating={creation.saving}
            selectedIds={selection.selectedIds}
            topContentInset={topContentInset}
            tagMap={tagMap}
            onPullToReveal={onPullToReveal}
            onRefresh={list.refresh}
            onCreateConversation={() => {
              // Comes before the sheet is asked for, so that the probe covers its opening from the
              // start.
              beginTransition("plus_new_conversation");
              creation.show();
            }}
            handlers={{
              previewRepository: db.timeline,
              onOpenConversation,
              onPreview: setPreviewed,
              onConversationAction: runAction,
              onSwipeDelete: operations.deleteOne,
              onToggleSelected: selection.toggle,
            }}
          />
        </ScrollEdgeContent>
        {status === "content" && filter !== "archived" && !selection.selectedIds && (
          <HomeEntry
            repository={db.search}
            events={db.events}
            conversations={rows}
            active={active}
            onCreate={creation.show}
            onOpenResult={onOpenSearchResult}
            onOpenNavigator={spatialNavigator.show}
            onExpandedChange={(open, onlyFocused) => {
              // The bar reports three cases. Open with only the field focused gives false here and
              // "focused" below, open in any other way gives true and "expanded", and closed gives
              // false and "none".
              setEntryExpanded(open && !onlyFocused);
              onEntryEngagementChange(onlyFocused ? "focused" : open ? "expanded" : "none");
            }}
            renderWideSearch={({ onClose }) => (
              <LazyView
                of={lazyViews.search}
                onMissing={onClose}
                embedded
                repository={db.search}
                conversationList={db.conversationList}
                events={db.events}
                onClose={onClose}
                onOpenResult={(result) => {
                  // The search closes first, so it isn't still lying over the home when the user
                  // comes back from the result.
                  onClose();
                  onOpenSearchResult(result);
                }}
              />
            )}
          />
        )}
        {selection.selectedIds && (
          <div className={styles.floating}>
            <LazyView
              of={lazyViews.selectionBar}
              onMissing={selection.end}
              ids={selection.inListOrder}
              operations={operations}
              busy={busy}
              onDeselect={selection.deselect}
              onEnd={selection.end}
            />
          </div>
        )}
      </div>
      {mounted && (
        <div ref={overviewStyle} className={styles.navigatorLayer} inert={!spatialNavigator.open}>
          <LazyView
            of={lazyViews.navigator}
            onMissing={spatialNavigator.close}
            rows={list.rows}
            counts={counts}
            listStatus={list.status}
            active={spatialNavigator.open}
            initialFilter={filter}
            busy={busy || busyIds.length > 0}
            onOpen={onOpenSpatialConversation}
            onClose={spatialNavigator.close}
            onCreate={operations.createEmpty}
            onDuplicate={operations.makeCopy}
            onDelete={operations.deleteOne}
            onRetry={list.refresh}
          />
        </div>
      )}
      {creation.sheet && (
        <LazyView of={lazyViews.newConversation} onMissing={creation.sheet.onCancel} {...creation.sheet} />
      )}
      {previewed && (
        <LazyView
          of={lazyViews.preview}
          onMissing={() => setPreviewed(null)}
          conversation={previewed}
          onClose={() => setPreviewed(null)}
          onOpen={onOpenConversation}
          onAction={(row, action) => {
            // The preview goes before the action runs, since the action may open a sheet of its
            // own for tags, export or customizing.
            setPreviewed(null);
            runAction(row, action);
          }}
        />
      )}
      {tagged && (
        <LazyView of={lazyViews.tags} onMissing={endTagging} conversation={tagged} onClose={endTagging} />
      )}
      {exported && (
        <LazyView
          of={lazyViews.export}
          onMissing={endExporting}
          conversation={exported}
          onClose={endExporting}
        />
      )}
      {customized && (
        <LazyView
          of={lazyViews.customize}
          onMissing={endCustomizing}
          key={customized.id}
          conversationId={customized.id}
          title={customized.title}
          avatar={customized.avatar ?? null}
          onRename={(title) => db.conversations.renameConversation(customized.id, title)}
          onClose={endCustomizing}
        />
      )}
    </>
  );
}
