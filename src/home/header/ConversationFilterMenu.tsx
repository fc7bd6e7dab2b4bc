/*
 * Builds the menu that filters the home's list, from the props alone: the owner keeps the filter
 * and the tag, and hears of a choice through the callbacks. The entries carry their own run
 * function, so a press comes back as an id, is looked up among them and run. The trigger reflects
 * the current filter but not the tag.
 */
import { GlassBackground } from "@/design/controls/GlassBackground";
import { classes } from "@/design/css";
import { feelSelection } from "@/design/haptics";
import { nativeMenuIcons } from "@/design/icons/menuIcons";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { MenuView } from "@/design/menus/MenuView";
import type { MenuAction } from "@/design/menus/menuAction";
import { Pressable } from "@/design/Pressable";
import { isTinted } from "@/design/theme/tinted";
import { useTheme } from "@/design/theme/useTheme";
import type { Tag } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ConversationFilter, FilterCounts } from "../list/views";
import styles from "./HomeHeaderControls.module.css";

/**
 * The order of the keys is the order in the menu. Each title is a key into the app's strings, not
 * a text to show.
 */
const FILTERS = {
  all: { title: "all", icon: "filter" },
  pinned: { title: "pinnedFilter", icon: "pin" },
  archived: { title: "archivedFilter", icon: "archive" },
} as const;

/**
 * A count of 99 shows as it is, 100 as "99+". The trigger's label gives the exact number.
 */
const BADGE_MAX = 99;

/**
 * run is undefined where the owner gave no handler; such entries are filtered out before the menu
 * sees them.
 */
type Entry = MenuAction & { run: (() => void) | undefined };

export interface ConversationFilterMenuProps {
  filter: ConversationFilter;
  counts: FilterCounts;
  onSelect: (filter: ConversationFilter) => void;
  /** Each of these three adds its entries. */
  onStartSelection?: () => void;
  onOpenTrash?: () => void;
  onSelectTag?: (tagId: string | null) => void;
  tags?: readonly Tag[];
  tagId?: string | null;
  /** "grouped" stands in a pill, and has no plate of its own. */
  presentation?: "standalone" | "grouped";
}

/** Chooses which conversations show. Its glyph is the current filter's, with that filter's count as a badge. */
export function ConversationFilterMenu({
  filter,
  counts,
  onSelect,
  onStartSelection,
  onOpenTrash,
  onSelectTag,
  tags,
  tagId,
  presentation = "standalone",
}: ConversationFilterMenuProps) {
  const { strings } = useAppLanguage();
  const tinted = isTinted(useTheme());
  // "All" means it: it isn't chosen while a tag narrows the list, and choosing it lets go of the tag.
  const isChosen = (id: ConversationFilter) => id === filter && (id !== "all" || !tagId);
  const standalone = presentation === "standalone";
  const filtered = filter !== "all";
  const count = counts[filter];

  const actions: Entry[] = [
    ...(Object.keys(FILTERS) as ConversationFilter[]).map((id) => ({
      id,
      title: strings[FILTERS[id].title],
      image: nativeMenuIcons[FILTERS[id].icon],
      state: isChosen(id) ? ("on" as const) : ("off" as const),
      // "All" tells the owner twice, first of the filter and then of the tag. The other filters
      // leave the tag alone, so a tag can narrow the pinned conversations too.
      run: () => {
        onSelect(id);
        if (id === "all") onSelectTag?.(null);
      },
    })),
    { id: "select", title: strings.selectAction, image: nativeMenuIcons.select, run: onStartSelection },
    { id: "trash", title: strings.trashTitle, image: nativeMenuIcons.delete, run: onOpenTrash },
  ].filter(({ run }) => run);
  // The prefix keeps a tag's id from meeting a fixed one: a tag with the id "trash" becomes
  // "tag:trash". The callback still gets the bare id.
  const tagEntries = (tags ?? []).map(
    ({ id, name }): Entry => ({
      id: `tag:${id}`,
      title: name,
      image: nativeMenuIcons.tag,
      state: id === tagId ? "on" : "off",
      // Choosing the current tag again lets go of it.
      run: () => onSelectTag?.(id === tagId ? null : id),
    }),
  );
  // Added to the menu only when there are tags, so that no empty group appears.
  const tagGroup = {
    id: "tags-group",
    title: strings.filterTags,
    displayInline: true,
    subactions: tagEntries,
  };
  // Appended to the trigger's label. With "pinned" and 3 conversations it is a colon, the filter's
  // title, a comma and 3; under "all" it is empty.
  const state = filtered ? `: ${strings[FILTERS[filter].title]}, ${count}` : "";

  return (
    <MenuView
      testID="conversation-filter-menu"
      className={standalone ? classes(styles.plate, tinted && styles.tinted) : undefined}
      actions={tagEntries.length > 0 ? [...actions, tagGroup] : actions}
      onPressAction={(chosenId) => {
        feelSelection();
        // Searches the tag entries themselves, because in the menu they are nested inside
        // tagGroup.
        [...actions, ...tagEntries].find(({ id }) => id === chosenId)?.run?.();
      }}
    >
      {standalone && <GlassBackground radius={22} />}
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
