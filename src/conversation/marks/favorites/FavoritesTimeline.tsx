/*
 * Draws the screen of a conversation's favourites: a header with their number, a select button and
 * a search box, and below it a virtualised list of date rows and bubbles. The marks from one hook
 * are handed to a second, whose `actions` serve both the bubbles and the bar, so that these share
 * one selection. The query and the unfolded ids are kept here, and the rows are built again from
 * marks and query on each render.
 */
import { useLayoutEffect, useRef, useState } from "react";
import { Virtualizer } from "virtua";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { css } from "@/design/css";
import { floatingBottom } from "@/design/floatingBottom";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useBackHandler } from "@/design/useBackHandler";
import { toggled } from "@/lib/toggled";
import { useStore } from "@/lib/useStore";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import { moveByArrowKeys } from "@/message/search/arrowKeys";
import { SearchBox } from "@/message/search/SearchBox";
import { safeAreaInsets } from "@/platform/window";
import { useIsFocused } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useConversationMarks } from "../useConversationMarks";
import { FavoriteBubble } from "./FavoriteBubble";
import styles from "./Favorites.module.css";
import { FavoritesBar } from "./FavoritesBar";
import { buildFavoriteRows, type FavoriteRow } from "./favoriteRows";
import { useFavoriteActions } from "./useFavoriteActions";

/**
 * These parts also decide the grouping, since a new date row begins where the label changes.
 * Without the year, neighbouring favourites from 3 May of two different years would fall under one
 * heading.
 */
const DATE = { day: "numeric", month: "long", year: "numeric" } as const;
/**
 * Kept free below the last row while picking, so that it can be scrolled clear of the floating
 * bar. With a bottom inset of 34 the room is 34 + 88 = 122.
 */
const BAR_ROOM = 88;

interface FavoritesTimelineProps {
  conversationId: string;
  onOpen(messageId: string): void;
  onBack(): void;
}

/** All favourites of one conversation by day, to search, pick and go to. */
export function FavoritesTimeline({ conversationId, onOpen, onBack }: FavoritesTimelineProps) {
  const { strings, tag } = useAppLanguage();
  const insets = useStore(safeAreaInsets);
  const marks = useConversationMarks(conversationId);
  const actions = useFavoriteActions(conversationId, marks);
  const [query, setQuery] = useState("");
  // Kept here and not in the bubbles, because the virtualiser unmounts rows that scroll far out of
  // view and their own state would be lost.
  const [expandedIds, setExpandedIds] = useState<ReadonlySet<string>>(new Set());
  // An empty set still counts as picking, so the bar stays when the last pick is taken back; only
  // null ends it.
  const selecting = actions.pickedIds !== null;
  // While picking on the focused screen, going back ends the picking and does not leave the
  // screen.
  useBackHandler(useIsFocused() && selecting, () => actions.setSelecting(false));

  const list = useRef<HTMLDivElement>(null);
  // Another query means other rows, so they are shown from the top, before the browser paints them
  // at the old position. `void` makes the effect return undefined, as React takes a returned value
  // for a cleanup.
  useLayoutEffect(() => void list.current?.scrollTo(0, 0), [query]);

  // Counts all favourites, not the matches. With 5 favourites and a query that fits none, the
  // title still says 5 and the list says that nothing matches, not that there are no favourites.
  const total = marks.favorites.length;
  const rows = buildFavoriteRows(marks.favorites, query, (time) => dateTimeFormat(tag, DATE).format(time));
  const selectLabel = selecting ? strings.done : strings.selectAction;

  // A message row's key is its message id, which is why `row.key` can serve for the unfolded ids
  // and for `onOpen`. Date rows have keys that begin with `d:`.
  const drawRow = (row: FavoriteRow) =>
    row.kind === "date" ? (
      <Text
        key={row.key}
        as="h2"
        variant="footnote"
        color="textSecondary"
        align="center"
        className={styles.date}
      >
        {row.label}
      </Text>
    ) : (
      <FavoriteBubble
        key={row.key}
        item={row.item}
        actions={actions}
        expanded={expandedIds.has(row.key)}
        onToggleExpanded={() => setExpandedIds(toggled(expandedIds, row.key))}
        onOpen={() => onOpen(row.key)}
      />
    );

  return (
    <main className={styles.screen} data-testid="favorites-screen" onKeyDown={moveByArrowKeys}>
      <header className={styles.header} style={{ paddingTop: insets.top + spacing.sm }}>
        <div className={styles.titleRow}>
          <NativeGlassButton symbol="back" label={strings.back} onPress={onBack} />
          <Text
            as="h1"
            variant="title"
            lines={1}
            cap={2}
            className={styles.title}
          >{`${strings.favoriteMessages} · ${total}`}</Text>
          {(total > 0 || selecting) && (
            <NativeGlassButton
              title={selectLabel}
              label={selectLabel}
              onPress={() => actions.setSelecting(!selecting)}
            />
          )}
        </div>
        <SearchBox
          label={strings.favoritesSearch}
          placeholder={strings.favoritesSearch}
          query={query}
          onChange={setQuery}
        />
      </header>
      {/* Before the list, so that the Tab key reaches it without going through every favourite. */}
      {selecting && <FavoritesBar actions={actions} bottom={floatingBottom(insets.bottom, 0)} />}
      <div
        ref={list}
        className={styles.list}
        style={css({ "--room-below": `${insets.bottom + (selecting ? BAR_ROOM : spacing.xl)}px` })}
        data-arrow-list
      >
        <Virtualizer data={rows}>{drawRow}</Virtualizer>
        <div role="status">
          {rows.length === 0 && marks.loaded && (
            <Text as="p" color="textSecondary" align="center" className={styles.empty}>
              {total === 0 ? strings.noFavorites : strings.noFavoriteMatches}
            </Text>
          )}
        </div>
      </div>
    </main>
  );
}
