import { useState } from "react";
import { LazyView } from "@/design/LazyView";
import { ScrollEdgeScope } from "@/design/panes/ScrollEdgeScope";
import { useBackHandler } from "@/design/useBackHandler";
import { safeAreaInsets } from "@/platform/window";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useIsFocused } from "@/shell/navigation/navigation";
import { passFocusToScreen } from "@/shell/navigation/StackScreen";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./Home.module.css";
import { HomeScreen } from "./HomeScreen";
import { HOME_HEADER_HEIGHT, HomeHeader } from "./header/HomeHeader";
import { HomeHeaderControls } from "./header/HomeHeaderControls";
import { laterViews } from "./lazyViews";
import type { ConversationFilter, FilterCounts } from "./list/views";
import { useOpenConversation } from "./useOpenConversation";

const TITLES = { all: "appName", pinned: "pinnedFilter", archived: "archivedTitle" } as const;

/** The header over the list, and what the two share. */
export function Home() {
  const { strings } = useAppLanguage();
  const active = useIsFocused();
  const db = useDatabase();
  const { openConversation, openSearchResult } = useOpenConversation();
  const [filter, setFilter] = useState<ConversationFilter>("all");
  const [counts, setCounts] = useState<FilterCounts>({ all: 0, pinned: 0, archived: 0 });
  const [selectionRequest, setSelectionRequest] = useState(0);
  const [entryEngaged, setEntryEngaged] = useState(false);
  const [trashShown, setTrashShown] = useState(false);
  const [headerHeight, setHeaderHeight] = useState(
    () => safeAreaInsets.getSnapshot().top + HOME_HEADER_HEIGHT,
  );

  useBackHandler(active && filter !== "all", () => {
    // The row that has the focus may go with the filter.
    passFocusToScreen();
    setFilter("all");
  });

  return (
    <ScrollEdgeScope role="main">
      <div className={styles.headerLayer} inert={entryEngaged} data-testid="home-header-layer">
        <HomeHeader
          title={strings[TITLES[filter]]}
          onHeightChange={setHeaderHeight}
          actions={
            <HomeHeaderControls
              filter={filter}
              counts={counts}
              onSelect={setFilter}
              onStartSelection={() => setSelectionRequest((request) => request + 1)}
              onOpenTrash={() => setTrashShown(true)}
            />
          }
        />
      </div>
      <HomeScreen
        key={filter === "archived" ? "archived" : "active"}
        filter={filter}
        active={active}
        topContentInset={headerHeight}
        selectionRequest={selectionRequest}
        onFilterCountsChange={setCounts}
        onOpenConversation={openConversation}
        onOpenSearchResult={openSearchResult}
        onHomeEntryExpandedChange={setEntryEngaged}
      />
      {trashShown && <LazyView of={laterViews.trash} db={db} onClose={() => setTrashShown(false)} />}
    </ScrollEdgeScope>
  );
}
