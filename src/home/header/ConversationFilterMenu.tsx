import { classes } from "@/design/css";
import { feelSelection } from "@/design/haptics";
import { nativeMenuIcons } from "@/design/icons/menuIcons";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { MenuView } from "@/design/menus/MenuView";
import type { MenuAction } from "@/design/menus/menuAction";
import { Pressable } from "@/design/Pressable";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ConversationFilter, FilterCounts } from "../list/views";
import styles from "./HomeHeaderControls.module.css";

const FILTERS = {
  all: { title: "all", icon: "filter" },
  pinned: { title: "pinnedFilter", icon: "pin" },
  archived: { title: "archivedFilter", icon: "archive" },
} as const;

const BADGE_MAX = 99;

export interface ConversationFilterMenuProps {
  filter: ConversationFilter;
  counts: FilterCounts;
  onSelect: (filter: ConversationFilter) => void;
  onStartSelection: () => void;
  onOpenTrash: () => void;
}

/** Chooses which conversations show. Its glyph is the current filter's, with that filter's count as a badge. */
export function ConversationFilterMenu({
  filter,
  counts,
  onSelect,
  onStartSelection,
  onOpenTrash,
}: ConversationFilterMenuProps) {
  const { strings } = useAppLanguage();
  const filtered = filter !== "all";
  const count = counts[filter];

  const actions: (MenuAction & { run(): void })[] = [
    ...(Object.keys(FILTERS) as ConversationFilter[]).map((id) => ({
      id,
      title: strings[FILTERS[id].title],
      image: nativeMenuIcons[FILTERS[id].icon],
      state: id === filter ? ("on" as const) : ("off" as const),
      run: () => onSelect(id),
    })),
    { id: "select", title: strings.selectAction, image: nativeMenuIcons.select, run: onStartSelection },
    { id: "trash", title: strings.trashTitle, image: nativeMenuIcons.delete, run: onOpenTrash },
  ];
  const state = filtered ? `: ${strings[FILTERS[filter].title]}, ${count}` : "";

  return (
    <MenuView
      testID="conversation-filter-menu"
      actions={actions}
      onPressAction={(chosenId) => {
        feelSelection();
        actions.find(({ id }) => id === chosenId)?.run();
      }}
    >
      <Pressable
        className={styles.button}
        label={strings.filterConversations + state}
        aria-haspopup="menu"
        aria-pressed={filtered}
        testID="conversation-filter-trigger"
      >
        <span className={classes(styles.glyph, filtered && styles.filled)}>
          <NativeControlIcon name={FILTERS[filter].icon} size={22} />
        </span>
        {filtered && (
          <span className={styles.badge} data-testid="conversation-filter-active-badge">
            {count > BADGE_MAX ? `${BADGE_MAX}+` : count}
          </span>
        )}
      </Pressable>
    </MenuView>
  );
}
