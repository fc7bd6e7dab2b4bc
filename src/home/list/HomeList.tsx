import { type RefObject, useEffect, useState } from "react";
import { Virtualizer } from "virtua";
import { watchPullFrom } from "@/conversation/panels/reveal/revealRules";
import { dayLongBannerEdge, lastingBannerEdge } from "@/design/banner/lastingBanner";
import { css } from "@/design/css";
import { floatingBottom } from "@/design/floatingBottom";
import { GlideRow } from "@/design/motion/GlideRow";
import { NO_CHANGE } from "@/design/motion/listChange";
import { type ListGlide, useListGlide } from "@/design/motion/useListGlide";
import { spacing } from "@/design/theme/tokens";
import { durations } from "@/design/timing";
import { usePressedRows } from "@/design/usePressedRows";
import { useStore } from "@/lib/useStore";
import { observeTouches } from "@/platform/input/touches";
import { systemTimers } from "@/platform/timers";
import { safeAreaInsets } from "@/platform/window";
import type { ConversationRowVM } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { TagMap } from "../tags/useHomeTags";
import styles from "./HomeList.module.css";
import { HomeListItem, type RowHandlers } from "./HomeListItem";
import { useRowFocus } from "./useRowFocus";

/** Only a first guess: larger text makes rows higher, and each is measured. */
const USUAL_ROW_HEIGHT = 82;
/** What the list keeps free above the place where a bar floats, so that its last row can be read. */
const BAR_CLEARANCE = 96;

/** So few rows make room for any banner that outlives its screen: else the home would look empty. More do for one that stays all day. */
const ROWS_THAT_MAKE_ROOM = 2;

/** The list's glide, only while it lasts: rows that scrolling mounts later must not play it again. */
function useFreshGlide(ids: readonly string[]): ListGlide {
  const glide = useListGlide(ids);
  const [ended, setEnded] = useState(glide);
  useEffect(() => systemTimers.after(durations.message, () => setEnded(glide)), [glide]);
  return glide === ended ? { ...glide, ...NO_CHANGE } : glide;
}

/** A finger that pulls the list down there scrolls nothing. */
export const isAtTop = (list: HTMLElement | null): boolean => (list?.scrollTop ?? 0) <= 1;

export interface HomeListProps {
  ref: RefObject<HTMLElement | null>;
  rows: readonly ConversationRowVM[];
  /** The rows whose operation is running. */
  busyIds: readonly string[];
  /** Null outside selection mode. */
  selectedIds: ReadonlySet<string> | null;
  topContentInset: number;
  tagMap: TagMap;
  handlers: RowHandlers;
  /** A finger has pulled the list down from its top. */
  onPullToReveal: () => void;
}

/** The conversations; only those near the window are mounted. */
export function HomeList({
  ref,
  rows: newest,
  busyIds,
  selectedIds,
  topContentInset,
  tagMap,
  handlers,
  onPullToReveal,
}: HomeListProps) {
  const { strings } = useAppLanguage();
  const barBottom = useStore(safeAreaInsets, (insets) => floatingBottom(insets.bottom, spacing.lg));
  const bannerEdge = useStore(newest.length > ROWS_THAT_MAKE_ROOM ? dayLongBannerEdge : lastingBannerEdge);
  // A banner that comes moves the rows as well.
  const { rows, top } = usePressedRows(ref, {
    rows: newest,
    top: Math.max(topContentInset, bannerEdge + spacing.xs),
  });
  const ids = rows.map(({ id }) => id);
  const glide = useFreshGlide(ids);
  const focus = useRowFocus(ref, ids, selectedIds !== null);

  useEffect(() => {
    const list = ref.current;
    if (list)
      return observeTouches(
        list,
        watchPullFrom(() => isAtTop(list), onPullToReveal),
      );
  }, [ref, onPullToReveal]);

  return (
    <section
      ref={ref}
      className={styles.list}
      style={css({
        "--room-above": `${top}px`,
        "--room-below": `${barBottom + BAR_CLEARANCE}px`,
      })}
      aria-label={strings.conversationsPlural}
      data-testid="home-conversation-list"
      {...focus.handlers}
    >
      <Virtualizer
        data={rows}
        itemSize={USUAL_ROW_HEIGHT}
        startMargin={top}
        keepMounted={[focus.currentIndex]}
      >
        {(row, index) => {
          const shift = glide.shifts.get(row.id) ?? 0;
          return (
            <GlideRow
              key={row.id}
              id={row.id}
              shift={shift}
              entering={glide.entering.has(row.id)}
              onHeight={glide.reportHeight}
            >
              <div className={styles.item} data-index={index} data-rising={shift > 0 || undefined}>
                <HomeListItem
                  {...handlers}
                  conversation={row}
                  tags={tagMap[row.id]}
                  busy={busyIds.includes(row.id)}
                  selected={selectedIds?.has(row.id)}
                  tabStop={index === focus.currentIndex}
                />
              </div>
            </GlideRow>
          );
        }}
      </Virtualizer>
    </section>
  );
}
