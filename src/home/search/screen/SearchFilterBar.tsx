/*
 * Shows the search's filters and options as a row of chips that can be switched on and off. The
 * chips hold no state: they are built anew from the search on each render, and a press calls one
 * of its setters. The changed search then comes back as a prop, and the chips are sorted again.
 */
import { useLayoutEffect, useRef } from "react";
import { GlassBackground } from "@/design/controls/GlassBackground";
import { feelSelection } from "@/design/haptics";
import { Icon } from "@/design/icons/Icon";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { scrollSidewaysByWheel } from "@/design/sidewaysWheel";
import { radius } from "@/design/theme/tokens";
import { SEARCH_ENTITY_TYPES } from "@/domain";
import type { StringKey } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { HIT_ICONS } from "../results";
import type { SearchMark } from "../searchState";
import type { Search } from "../useSearch";
import styles from "./SearchFilterBar.module.css";

interface Chip {
  /**
   * Also serves as the React key, so no two chips may share a label.
   */
  label: StringKey;
  icon: ControlIconName;
  selected: boolean;
  onPress: () => void;
  testID?: string;
}

const TYPE_LABELS = {
  conversation_title: "conversationsPlural",
  message_text: "messagesPlural",
  draft_text: "draftsPlural",
} as const;

function chipsOf(search: Search): Chip[] {
  const { filters, media, includeArchived, marked } = search;
  // The mark's name doubles as the name of its icon.
  const markChip = (kind: SearchMark, label: StringKey): Chip => ({
    label,
    icon: kind,
    selected: marked === kind,
    // One mark at most is chosen. With "favorite" on, pressing "pin" replaces it, and pressing
    // "favorite" again leaves null.
    onPress: () => search.setMarked(marked === kind ? null : kind),
    testID: `search-chip-${kind}`,
  });
  return [
    ...SEARCH_ENTITY_TYPES.map((type) => ({
      label: TYPE_LABELS[type],
      icon: HIT_ICONS[type],
      selected: filters[type],
      onPress: () => search.setFilter(type, !filters[type]),
    })),
    {
      label: "mediaFilter",
      icon: "photos",
      selected: media,
      onPress: () => search.setMedia(!media),
      testID: "search-chip-media",
    },
    {
      label: "archivedFilter",
      icon: "archive",
      selected: includeArchived,
      onPress: () => search.setIncludeArchived(!includeArchived),
    },
    markChip("favorite", "favoriteMessages"),
    markChip("pin", "pinnedMessages"),
  ];
}

function FilterChip({ label, icon, selected, onPress, testID }: Chip) {
  const { strings } = useAppLanguage();
  const chip = useRef<HTMLElement>(null);
  // A press moves the chip to the other group, and the keyboard's focus must not go out of sight with it.
  useLayoutEffect(() => {
    // The chip is the same element after the move because its key is its label, so it still has
    // the focus here. "nearest" scrolls no further than is needed to show it.
    if (chip.current?.matches(":focus-visible")) chip.current.scrollIntoView({ block: "nearest" });
  }, [selected]);
  return (
    <Pressable
      ref={chip}
      className={styles.chip}
      role="checkbox"
      aria-checked={selected}
      label={strings[label]}
      hint={strings.searchFilterHint}
      hitSlop={{ top: 8, bottom: 8, left: 2, right: 2 }}
      testID={testID}
      onPress={() => {
        feelSelection();
        onPress();
      }}
    >
      {!selected && <GlassBackground radius={radius.full} flat />}
      <NativeControlIcon name={icon} size={14} />
      {selected && <Icon name="check" size={14} />}
      <span>{strings[label]}</span>
    </Pressable>
  );
}

/** The filters and options of a search, the chosen ones first. */
export function SearchFilterBar({ search }: { search: Search }) {
  const { strings } = useAppLanguage();
  // The sort is stable, so both groups keep the order of `chipsOf`. With just Archived and Pinned
  // chosen, these two come first, then the types, media and favorites.
  const chips = chipsOf(search).toSorted((a, b) => Number(b.selected) - Number(a.selected));
  return (
    <fieldset className={styles.bar} aria-label={strings.resultTypes}>
      <div className={styles.carousel} data-testid="search-filter-carousel" onWheel={scrollSidewaysByWheel}>
        {chips.map((chip) => (
          <FilterChip key={chip.label} {...chip} />
        ))}
      </div>
    </fieldset>
  );
}
