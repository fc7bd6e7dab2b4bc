import { useState } from "react";
import { ScrollEdgeScope } from "@/design/panes/ScrollEdgeScope";
import { useBackHandler } from "@/design/useBackHandler";
import { safeAreaInsets } from "@/platform/window";
import { useIsFocused } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./Home.module.css";
import { HomeScreen } from "./HomeScreen";
import { HOME_HEADER_HEIGHT, HomeHeader } from "./header/HomeHeader";
import { HomeHeaderControls } from "./header/HomeHeaderControls";
import type { ConversationFilter, FilterCounts } from "./list/views";
import { useOpenConversation } from "./useOpenConversation";

const TITLES = { all: "appName", pinned: "pinnedFilter", archived: "archivedTitle" } as const;

/** The header over the list, and what the two share. */
export function Home() {
  const { strings } = useAppLanguage();
  const active = useIsFocused();
  const { openConversation } = useOpenConversation();
  const [filter, setFilter] = useState<ConversationFilter>("all");
  const [counts, setCounts] = useState<FilterCounts>({ all: 0, pinned: 0, archived: 0 });
  const [selectionRequest, setSelectionRequest] = useState(0);
  const [headerHeight, setHeaderHeight] = useState(
    () => safeAreaInsets.getSnapshot().top + HOME_HEADER_HEIGHT,
  );

  useBackHandler(active && filter !== "all", () => setFilter("all"));

  return (
    <ScrollEdgeScope>
      <div className={styles.headerLayer} data-testid="home-header-layer">
        <HomeHeader
          title={strings[TITLES[filter]]}
          onHeightChange={setHeaderHeight}
          actions={
            <HomeHeaderControls
              filter={filter}
              counts={counts}
              onSelect={setFilter}
              onStartSelection={() => setSelectionRequest((request) => request + 1)}
              onOpenTrash={() => {}}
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
      />
    </ScrollEdgeScope>
  );
}
