/*
 * Shows the conversations as a deck and joins the filter, the title search, the gestures and the
 * keys to it. The rows from the props pass through the filter and the search's matches, and
 * `useDeck` gives the selected place among what is left. `ready` decides whether the cards and
 * actions can be used. A conversation made here comes back only as an id, which waits in `made`
 * until the props bring its row.
 */
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { PreviewItems } from "@/conversation/preview/usePreviewItems";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { css } from "@/design/css";
import { floatingBottom } from "@/design/floatingBottom";
import { useViewport } from "@/design/layers/viewport";
import { Pressable } from "@/design/Pressable";
import { useStatusBarColor } from "@/design/theme/statusBar";
import { spacing } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { useBackHandler } from "@/design/useBackHandler";
import { useLaidOutHeight } from "@/design/useLaidOutHeight";
import { countRender } from "@/diagnostics/performanceProbes";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { appState } from "@/platform/appState";
import { isTextField } from "@/platform/input/focus";
import { keyboard } from "@/platform/keyboard/keyboard";
import type { ConversationRowVM } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import type { SpatialEntry } from "@/shell/SpatialNavigation";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { isLoaded, type ListStatus } from "../list/conversationList";
import { concernsList } from "../list/listReloads";
import type { ConversationFilter, FilterCounts } from "../list/views";
import { pageTurnOfKey } from "../paging";
import { attachDeckGestures } from "./deckGestures";
import { NavigatorActions } from "./NavigatorActions";
import { NavigatorHeader } from "./NavigatorHeader";
import styles from "./navigator.module.css";
import { EmptyDeck, SearchFailure } from "./notices";
import { SpatialCard } from "./SpatialCard";
import { spatialConversationRows } from "./spatialModel";
import { useSpatialTitleSearch } from "./titleSearch";
import { useDeck } from "./useDeck";
import { useDeckFocus } from "./useDeckFocus";

const BELOW_HEADER = 14;
const ACTION_BAR_ROOM = 62;

export interface ConversationSpatialNavigatorProps {
  /** All of them, the archived ones too. */
  rows: readonly ConversationRowVM[];
  /**
   * Goes to the header as it is; the search doesn't change these numbers.
   */
  counts: FilterCounts;
  listStatus: ListStatus;
  /** False while it fades out. */
  active: boolean;
  /**
   * Read on the first render only. Later choices live in the component's own state.
   */
  initialFilter: ConversationFilter;
  /** The home is changing a conversation. */
  busy: boolean;
  onOpen: (request: SpatialEntry) => void;
  onClose: () => void;
  /** These two answer the new conversation's id. All three show their own failures. */
  onCreate: () => Promise<string | null>;
  /**
   * An answer of null leaves the deck, the filter and the query as they are.
   */
  onDuplicate: (id: string) => Promise<string | null>;
  onDelete: (id: string) => void;
  onRetry: () => void;
}

/** All conversations as a deck of cards to leaf through. Only the selected card and its neighbours are mounted. */
export function ConversationSpatialNavigator(props: ConversationSpatialNavigatorProps) {
  countRender("spatial_navigator");
  const { listStatus, active, busy } = props;
  const { strings } = useAppLanguage();
  const db = useDatabase();
  const { width, height, insets } = useViewport();
  const foreground = useStore(appState) === "active";
  const root = useRef<HTMLDivElement>(null);
  const gestureArea = useRef<HTMLDivElement>(null);
  const header = useRef<HTMLElement>(null);
  // Filled by the cards under their conversation's id and read when one opens. It is a ref because
  // a new preview need not draw the navigator again.
  const previews = useRef(new Map<string, PreviewItems>());
  const [filter, setFilter] = useState(props.initialFilter);
  const [query, setQuery] = useState("");
  // Counts the events that concern the list, so that the search gets a changed input even when the
  // query is the same.
  const [revision, setRevision] = useState(0);
  const [made, setMade] = useState<string | null>(null);

  useDomainEvents(db.events, (event) => concernsList(event) && setRevision((count) => count + 1));
  const search = useSpatialTitleSearch({
    repository: db.search,
    query,
    rows: props.rows,
    untitled: strings.untitled,
    active: active && foreground,
    revision,
  });
  const rows = spatialConversationRows(props.rows, filter, search.matches);
  // False also while a change is under way or the search has no result yet: the cards are then
  // disabled and the action bar is gone.
  const ready = active && isLoaded(listStatus) && search.status === "ready" && !busy;
  const { deck, opening, selectedIndex } = useDeck({
    rows,
    ready,
    width,
    height,
    onClose: props.onClose,
    onOpen(conversation) {
      // A card can be opened before it has registered a preview; null items with `failed` false
      // tell that apart from a failed one.
      const shown = previews.current.get(conversation.id) ?? { items: null, failed: false };
      props.onOpen({ conversation, localUserId: db.localUserId, ...shown });
    },
  });
  // Undefined when the filter or the search leaves no rows, and then the notice for an empty deck
  // shows.
  const selected = rows[selectedIndex];

  // The returned function removes whatever stands under the id, so a caller must run it before
  // registering the same id again, or it would take the newer entry away.
  const registerPreview = useLatestCallback((id: string, preview: PreviewItems) => {
    previews.current.set(id, preview);
    return () => void previews.current.delete(id);
  });

  /** Leads to what was made, unless another search than `asked` was typed meanwhile. */
  const focusConversation = useLatestCallback((id: string | null, asked: string) => {
    // `query` is the current one and `asked` the one at the press. If "tea" has become "teas" by
    // the time the answer comes, the user is searching for something else and the deck stays put.
    if (id === null || query !== asked) return;
    setQuery("");
    setFilter("all");
    setMade(id);
  });
  // The id usually comes before its row can be found, as the list has to bring the row and the old
  // filter or query may still hide it. Until then this is null and the effect below does nothing.
  const arrived = rows.some(({ id }) => id === made) ? made : null;
  // A layout effect, so the deck moves before the browser paints the new rows. Clearing `made`
  // makes it happen once; otherwise a row that left and came back would pull the deck to itself
  // again.
  useLayoutEffect(() => {
    if (arrived === null) return;
    deck.focusOn(arrived);
    setMade(null);
  }, [deck, arrived]);

  // What `attachDeckGestures` returns serves as the effect's cleanup, so the area never keeps the
  // gestures of an earlier `deck`.
  useEffect(() => {
    if (gestureArea.current) return attachDeckGestures(gestureArea.current, deck);
  }, [deck]);
  useBackHandler(active, deck.cancelOrClose);
  // Two values joined into one key, which differs as soon as either does, as from "c1 false" to
  // "c1 true".
  useDeckFocus(root, active, `${selected?.id} ${ready}`);
  const { spatialBackdrop } = useTheme().colors;
  useStatusBarColor(active ? spatialBackdrop : null);

  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const target = event.target as HTMLElement;
    // Keys typed into the search field belong to the text. React also passes up events from
    // portals, whose elements lie outside this one in the page, and `contains` leaves those out.
    if (isTextField(target) || !event.currentTarget.contains(target)) return;
    // Zero means that the key turns no cards. Enter opens a card only with the focus on the dialog
    // itself, so on a button inside it still presses that button.
    const cards = pageTurnOfKey(event);
    if (cards !== 0) deck.turn(cards);
    else if (event.key === "Enter" && target === event.currentTarget) deck.beginOpen(selectedIndex);
  }

  // Until the header has been measured, an estimate stands in: with a top inset of 47 it is 107,
  // which puts the top of the cards at 121.
  const headerHeight = useLaidOutHeight(header) ?? insets.top + 60;
  const barBottom = floatingBottom(insets.bottom, spacing.md);
  const area = { width, height, top: headerHeight + BELOW_HEADER, bottom: barBottom + ACTION_BAR_ROOM };
  // At place 5 the slice below takes 4, 5 and 6; at place 0 it takes 0 and 1. Without the lower
  // bound, -1 would make `slice` count from the end.
  const first = Math.max(0, selectedIndex - 1);
  // Shared by the two buttons that turn the deck without a gesture. They stay out of the Tab
  // order, as the keyboard has its own keys for this.
  const turner = { className: "visually-hidden", tabIndex: -1 };

  return (
    <div
      ref={root}
      className={styles.navigator}
      style={css({ "--header": `${headerHeight}px`, "--below": `${area.bottom}px` })}
      role="dialog"
      aria-label={strings.homeTimeline}
      tabIndex={-1}
      data-fills-screen
      data-testid="conversation-spatial-navigator"
      onKeyDown={onKeyDown}
    >
      {/* Outside a section, the header would count as that of the whole page. */}
      <section
        ref={animatedStyle([deck.progress], () => ({ opacity: 1 - deck.progress.get() }))}
        className={styles.top}
        inert={opening}
      >
        <header ref={header} className={styles.header}>
          <NavigatorHeader
            filter={filter}
            counts={props.counts}
            query={query}
            busy={busy}
            onSelect={(chosen) => {
              // The selected place belongs to the rows of the old filter, so the deck is reset
              // along with the change.
              deck.resetDeck();
              setFilter(chosen);
            }}
            onQueryChange={setQuery}
            onCreate={() => {
              // The `query` passed on below is that of the render in which the press happened,
              // which lets `focusConversation` notice later typing.
              keyboard.dismiss();
              void props.onCreate().then((id) => focusConversation(id, query));
            }}
            onClose={deck.close}
          />
        </header>
      </section>
      <div ref={gestureArea} className="fill" data-deck>
        {rows.slice(first, selectedIndex + 2).map((row, offset) => (
          <SpatialCard
            key={row.id}
            row={row}
            index={first + offset}
            selected={row === selected}
            active={foreground}
            disabled={!ready || opening}
            deck={deck}
            area={area}
            registerPreview={registerPreview}
          />
        ))}
      </div>
      {rows.length > 1 && (
        <>
          <Pressable {...turner} label={strings.previousConversation} onPress={() => deck.turn(-1)} />
          <Pressable {...turner} label={strings.nextConversation} onPress={() => deck.turn(1)} />
        </>
      )}
      {selected && ready && !opening && (
        <NavigatorActions
          row={selected}
          bottom={barBottom}
          onDuplicate={(id) => props.onDuplicate(id).then((copy) => focusConversation(copy, query))}
          onDelete={props.onDelete}
        />
      )}
      {!selected && (
        <EmptyDeck
          loading={listStatus === "loading" || search.status === "loading"}
          failed={listStatus === "error"}
          searched={query.trim() !== ""}
          filter={filter}
          onRetry={props.onRetry}
        />
      )}
      {search.status === "error" && <SearchFailure onRetry={search.retry} />}
    </div>
  );
}
