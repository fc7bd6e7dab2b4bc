/*
 * Draws the home's header over its list, with a calendar that can be revealed behind both, and
 * holds the state that header and list share. The filter, the tag and requests for selection mode
 * go from the header's controls down to `HomeScreen`. The counts and the state of the entry bar
 * come back up through callbacks, and decide what the controls show and whether the header can be
 * used.
 */
import { useRef, useState } from "react";
import { ContextReveal } from "@/conversation/panels/reveal/ContextReveal";
import { useRevealController } from "@/conversation/panels/reveal/useRevealController";
import { LazyView } from "@/design/LazyView";
import { ScrollEdgeScope } from "@/design/panes/ScrollEdgeScope";
import { useBackHandler } from "@/design/useBackHandler";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { safeAreaInsets } from "@/platform/window";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useIsFocused } from "@/shell/navigation/navigation";
import { passFocusToScreen } from "@/shell/navigation/StackScreen";
import { useProfileSidebarGestureLock } from "@/shell/profileSidebar";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./Home.module.css";
import { type EntryEngagement, HomeScreen } from "./HomeScreen";
import { HOME_HEADER_HEIGHT, HomeHeader } from "./header/HomeHeader";
import { HomeHeaderControls } from "./header/HomeHeaderControls";
import { lazyViews } from "./lazyViews";
import { isAtTop } from "./list/HomeList";
import type { ConversationFilter, FilterCounts } from "./list/views";
import { useNavigatorState } from "./navigator/useNavigatorState";
import { useTagFilter } from "./tags/useHomeTags";
import { useOpenConversation } from "./useOpenConversation";

/**
 * Names of strings and not the strings themselves, so the title follows the language at each
 * render.
 */
const TITLES = { all: "appName", pinned: "pinnedFilter", archived: "archivedTitle" } as const;

/** The header over the list, what the two share, and the calendar behind them. */
export function Home() {
  const { strings } = useAppLanguage();
  const active = useIsFocused();
  const db = useDatabase();
  const { openConversation, openCard, openMessage, openSearchResult } = useOpenConversation();
  const [filter, setFilter] = useState<ConversationFilter>("all");
  const [counts, setCounts] = useState<FilterCounts>({ all: 0, pinned: 0, archived: 0 });
  // A counter and not a flag: going from 1 to 2 asks for selection mode again, and nobody has to
  // reset it in between.
  const [selectionRequest, setSelectionRequest] = useState(0);
  const [entry, setEntry] = useState<EntryEngagement>("none");
  const [trashShown, setTrashShown] = useState(false);
  const closeTrash = () => setTrashShown(false);
  // An estimate for the first render, so that the list doesn't start under the header. The header
  // replaces it through `onHeightChange`.
  const [headerHeight, setHeaderHeight] = useState(
    () => safeAreaInsets.getSnapshot().top + HOME_HEADER_HEIGHT,
  );
  const [calendarHeight, setCalendarHeight] = useState(0);
  const scope = useRef<HTMLDivElement>(null);
  const calendarButton = useRef<HTMLElement>(null);
  const list = useRef<HTMLElement>(null);
  // Reads the list's element when it is called, so scrolling needs no state here and causes no
  // render.
  const listIsScrolled = useLatestCallback(() => !isAtTop(list.current));
  const { tags, tagId, selectTag, tagIds } = useTagFilter(active);
  const spatialNavigator = useNavigatorState(scope, active);
  // The calendar is held back while the deck or the expanded entry bar is open. An entry bar that
  // merely has the focus doesn't stop it, although it does make the header inert.
  const reveal = useRevealController(active && !spatialNavigator.open && entry !== "expanded");
  useProfileSidebarGestureLock(spatialNavigator.open || reveal.presented);

  // Under a filter, Back returns to all conversations first. With "all" chosen the condition is
  // false, and Back isn't taken here.
  useBackHandler(active && filter !== "all", () => {
    // The row that has the focus may go with the filter.
    passFocusToScreen();
    setFilter("all");
  });

  // The key on `HomeScreen` has only two values. Going from "all" to "pinned" keeps it mounted, so
  // a selection lives on and is narrowed to the visible rows. Entering or leaving "archived"
  // mounts it anew and drops its state. A day picked in the calendar is opened through
  // `closeThen`, which ties the opening to the closing of the calendar.
  return (
    <ContextReveal
      controller={reveal}
      contextId="home"
      heading={strings.calendarReveal}
      contentHeight={calendarHeight}
      returnFocusRef={calendarButton}
      scrolls={listIsScrolled}
      testID="home-calendar-reveal"
      revealed={
        reveal.presented && (
          <LazyView
            of={lazyViews.calendar}
            onMissing={reveal.requestClose}
            repository={db.activity}
            onOpenDay={(id, messageId) => reveal.closeThen(() => openMessage(id, messageId))}
            onDone={reveal.requestClose}
            onHeightChange={setCalendarHeight}
          />
        )
      }
    >
      <ScrollEdgeScope ref={scope} role="main" className={styles.home}>
        <div
          className={styles.headerLayer}
          inert={entry !== "none" || spatialNavigator.open}
          data-testid="home-header-layer"
        >
          <HomeHeader
            title={strings[TITLES[filter]]}
            contextRevealed={reveal.presented}
            onHeightChange={setHeaderHeight}
            actions={
              <HomeHeaderControls
                filter={filter}
                counts={counts}
                onSelect={setFilter}
                onStartSelection={() => setSelectionRequest((request) => request + 1)}
                onOpenTrash={() => setTrashShown(true)}
                tags={tags}
                tagId={tagId}
                onSelectTag={selectTag}
                onOpenCalendar={reveal.requestOpen}
                calendarRef={calendarButton}
              />
            }
          />
        </div>
        <HomeScreen
          key={filter === "archived" ? "archived" : "active"}
          filter={filter}
          tagIds={tagIds}
          listRef={list}
          active={active}
          spatialNavigator={spatialNavigator}
          topContentInset={headerHeight}
          selectionRequest={selectionRequest}
          onFilterCountsChange={setCounts}
          onOpenConversation={openConversation}
          onOpenSearchResult={openSearchResult}
          onOpenSpatialConversation={openCard}
          onEntryEngagementChange={setEntry}
          onPullToReveal={reveal.requestOpen}
        />
        {trashShown && <LazyView of={lazyViews.trash} onMissing={closeTrash} db={db} onClose={closeTrash} />}
      </ScrollEdgeScope>
    </ContextReveal>
  );
}
