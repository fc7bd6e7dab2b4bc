/*
 * Holds the state of the bar at the foot of the home and joins its parts: search, tray, hosted
 * wide search and keyboard. Three facts decide what shows: the layer, the query and the focus;
 * expanded and open are derived from them. Every way of closing runs through close, which clears
 * all three, and actions that lead elsewhere call it before they act. The owner hears of changes
 * through onExpandedChange.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import { Fab } from "@/design/controls/Fab";
import { feelSelection } from "@/design/haptics";
import { LazyView } from "@/design/LazyView";
import { Scrim } from "@/design/layers/Scrim";
import { useBackHandler } from "@/design/useBackHandler";
import type { DomainEventBus } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { moveByArrowKeys } from "@/message/search/arrowKeys";
import { SearchField } from "@/message/search/SearchField";
import { focusedElement } from "@/platform/input/focus";
import { keyboard } from "@/platform/keyboard/keyboard";
import { focusWaitingField } from "@/platform/keyboard/waitingField";
import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { lazyViews } from "../../lazyViews";
import type { SearchSource } from "../search";
import { useSearch } from "../useSearch";
import { EntryCard } from "./EntryCard";
import { EntryTray } from "./EntryTray";
import { Grabber } from "./Grabber";
import styles from "./HomeEntry.module.css";
import { useKeyboardFollowing } from "./useKeyboardFollowing";

export const HOME_SEARCH_DEBOUNCE_MS = 320;

export interface HomeEntryProps {
  repository: SearchSource;
  events: DomainEventBus;
  /** The rows of the list; those without a title are found among them. */
  conversations?: readonly ConversationRowVM[];
  onCreate: () => void;
  onOpenResult: (result: SearchResult) => void;
  /** Where "Wide search" leads when the bar hosts none. */
  onOpenFullSearch?: () => void;
  onOpenNavigator?: () => void;
  /** `onlyFocused`: the field has the focus, with nothing typed and nothing else open. */
  onExpandedChange?: (open: boolean, onlyFocused: boolean) => void;
  /**
   * This one wins over onOpenFullSearch. With neither, the tray has no row for the wide search.
   */
  renderWideSearch?: (host: { onClose: () => void }) => ReactNode;
  /** No other screen covers the home. */
  active?: boolean;
}

/**
 * A component of its own, so that hooks called inside render belong to it and not to HomeEntry,
 * where they would come and go with the layer.
 */
function WideSearchHost({
  render,
  onClose,
}: {
  render: NonNullable<HomeEntryProps["renderWideSearch"]>;
  onClose: () => void;
}) {
  return render({ onClose });
}

/** The floating bar at the foot of the home: search, a tray of options, and the button for a new conversation. */
export function HomeEntry({
  repository,
  events,
  conversations,
  onCreate,
  onOpenResult,
  onOpenFullSearch,
  onOpenNavigator,
  onExpandedChange,
  renderWideSearch,
  active = true,
}: HomeEntryProps) {
  const { strings } = useAppLanguage();
  const card = useRef<HTMLDivElement>(null);
  const grabber = useRef<HTMLElement>(null);
  const search = useSearch(repository, events, active, HOME_SEARCH_DEBOUNCE_MS);
  // One value for both layers, so the tray and the wide search can never be open together.
  const [layer, setLayer] = useState<"tray" | "wide" | null>(null);
  const [focused, setFocused] = useState(false);
  // A query of blanks does not expand the bar. Focus without text makes it open but not expanded.
  const expanded = layer !== null || search.query.trim() !== "";
  const open = expanded || focused;
  const wide = layer === "wide";
  const follower = useKeyboardFollowing(card, {
    expanded,
    focused,
    wide,
    // Called when a later check finds no text field of the card focused, which also covers a blur
    // that was never reported.
    onFocusLost: () => setFocused(false),
  });

  // Leaves the focus alone if something still has it or another screen covers the home. Under the
  // wide search the grabber is not mounted and nothing happens; the cleanup of the effect on
  // expanded then tries again, once the bar is back.
  const rescueFocus = useLatestCallback(() => {
    if (active && !focusedElement()) grabber.current?.focus({ preventScroll: true });
  });
  const close = useLatestCallback(() => {
    // The effect below also calls this while the bar is closed and covered. Without the guard it
    // would dismiss a keyboard that belongs to another screen.
    if (!open) return;
    keyboard.dismiss();
    // At once: a screen that is uncovered gives the focus to what had it last, and the field would open the bar.
    rescueFocus();
    search.setQuery("");
    setFocused(false);
    setLayer(null);
  });
  // Makes a handler that closes first. On a closed bar close does nothing, and the action still
  // runs.
  const closeThen = (action: () => void) => () => {
    close();
    action();
  };
  // Keeps its identity between renders, so the memoized rows are not drawn again for each letter
  // typed.
  const openResult = useLatestCallback((result: SearchResult) => {
    close();
    onOpenResult(result);
  });
  // The query stays as it is: the tray only covers the hits, and they return when the field is
  // focused again.
  const openTray = () => {
    feelSelection();
    keyboard.dismiss();
    setLayer("tray");
  };
  const openNavigator = useLatestCallback(() => {
    close();
    // The navigator gives the focus back to what has it now, and the pressed control goes with the tray.
    grabber.current?.focus({ preventScroll: true });
    onOpenNavigator?.();
  });
  // A hosted search opens inside the card, which stays open, and the bar's own query is dropped
  // because the host receives only onClose. Without a host the bar closes and the owner leads on.
  const openWideSearch = () => {
    if (renderWideSearch) {
      feelSelection();
      focusWaitingField();
      search.setQuery("");
      setLayer("wide");
    } else {
      // close comes before the waiting field is focused, since it dismisses the keyboard and may
      // move the focus to the grabber.
      close();
      focusWaitingField();
      onOpenFullSearch?.();
    }
  };

  // A closed or covered bar leaves the back action to others.
  useBackHandler(open && active, close);
  useEffect(() => {
    if (!active) close();
  }, [active, close]);
  // What had the focus may go away with the panel.
  useEffect(() => (expanded ? rescueFocus : undefined), [expanded, rescueFocus]);

  // The wrapper keeps a new onExpandedChange from running the effects again; they report only when
  // a flag changes.
  const report = useLatestCallback((...flags: [boolean, boolean]) => onExpandedChange?.(...flags));
  useEffect(() => report(open, focused && !expanded), [open, focused, expanded, report]);
  // An owner that outlives the bar is told that it is closed.
  useEffect(() => () => report(false, false), [report]);

  // The grabber, tray and field are unmounted while the wide search shows. Among them, a click
  // opens the tray only if it hits the row itself, not a child, with no layer open and the field
  // unfocused.
  return (
    <div className={styles.layer}>
      {open && <Scrim dims label={strings.closeHomeEntry} onPress={close} />}
      <EntryCard
        ref={card}
        follower={follower}
        open={open}
        wide={wide}
        onKeyDown={wide ? undefined : moveByArrowKeys}
      >
        {wide && renderWideSearch ? (
          <WideSearchHost render={renderWideSearch} onClose={close} />
        ) : (
          <>
            <Grabber
              ref={grabber}
              trayOpen={layer === "tray"}
              expanded={expanded}
              onOpenTray={openTray}
              onClose={close}
            />
            {layer === "tray" && (
              <EntryTray
                onWideSearch={(renderWideSearch ?? onOpenFullSearch) && openWideSearch}
                onTimeline={onOpenNavigator && openNavigator}
              />
            )}
            {/* biome-ignore lint/a11y: the row's margin only widens the grabber, which is the control */}
            <div
              className={styles.row}
              data-testid="home-entry-bar"
              onClick={({ target, currentTarget }) =>
                target === currentTarget && !layer && !focused && openTray()
              }
            >
              <div className={styles.well}>
                <SearchField
                  value={search.query}
                  placeholder={strings.search}
                  data-testid="home-search-input"
                  onChangeText={search.setQuery}
                  onFocus={() => {
                    // A keyboard that is already up may send no start, so its present height is
                    // handed over. At 300 the bar takes height 300 and progress 1 at once.
                    follower.engage(keyboard.liveHeight.getSnapshot());
                    // Focusing the field replaces the tray with the hits.
                    setLayer(null);
                    setFocused(true);
                  }}
                  onBlur={() => setFocused(false)}
                />
              </div>
              <Fab
                size="composer"
                accessibilityLabel={strings.newConversation}
                onPress={closeThen(onCreate)}
              />
            </div>
            {open && !layer && (
              <LazyView
                of={lazyViews.searchHits}
                onMissing={close}
                search={search}
                conversations={conversations ?? []}
                onOpen={openResult}
              />
            )}
          </>
        )}
      </EntryCard>
    </div>
  );
}
