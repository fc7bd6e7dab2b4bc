/*
 * Holds pages side by side in a scrolling row and keeps the current page, the scroll position and
 * the focus in step. Moves come from two sides: goTo, used by the handle and the arrow keys, sets
 * the page and then scrolls, while a swipe scrolls first and the page follows. A pending target
 * keeps the scroll events of an animated move from being taken for a swipe. Pages other than the
 * current one are inert, so the focus has to be carried along.
 */
import {
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { classes } from "@/design/css";
import { useReduceMotion } from "@/design/useReduceMotion";
import { listen } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useOnChange } from "@/lib/useOnChange";
import { focusedElement, isTextField } from "@/platform/input/focus";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./Pages.module.css";

export const PAGE_DOTS_HEIGHT = 44;

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowLeft: -1 };

/**
 * The browser must not scroll to the focused page by itself, as that would disturb the row's own
 * movement.
 */
function focusPage(row: HTMLElement | null, page: number): void {
  (row?.children[page] as HTMLElement | undefined)?.focus({ preventScroll: true });
}

export interface PagesHandle {
  goTo(page: number, options?: { animated: boolean }): void;
}

interface PagesProps {
  /** The first one gives the height of all. */
  pages: { key: string; content: ReactNode }[];
  hidden: boolean;
  ref: Ref<PagesHandle>;
}

/** Pages side by side, turned by a swipe or the arrow keys, with their dots below. */
export function Pages({ pages, hidden, ref }: PagesProps) {
  const { strings } = useAppLanguage();
  const moves = !useReduceMotion();
  const row = useRef<HTMLDivElement>(null);
  const [page, setPage] = useState(0);
  /** Where an animated move is heading: the pages that it passes don't count. */
  const pending = useRef<number | null>(null);
  const focusFollows = useRef(false);

  // Notes whether the focus is inside the row before the page changes; after the render the old
  // page is inert and it would be too late to ask.
  function show(next: number): void {
    if (next === page) return;
    focusFollows.current = row.current?.contains(focusedElement()) ?? false;
    setPage(next);
  }

  // A position without a page is ignored, so an arrow key at either end does nothing. From page 0
  // to 3 in a row 390 wide, it scrolls to 1170.
  const goTo = useLatestCallback((next: number, { animated }: { animated: boolean } = { animated: true }) => {
    if (!row.current || !pages[next]) return;
    if (next !== page) pending.current = next;
    show(next);
    row.current.scrollTo({
      left: next * row.current.clientWidth,
      behavior: animated && moves ? "smooth" : "instant",
    });
  });
  useImperativeHandle(ref, () => ({ goTo }), [goTo]);

  // Rounding turns the page at the halfway point: 600 in a row 390 wide is 1.54, so page 2. During
  // a move from 0 to 3, positions nearest 1 and 2 are skipped, and reaching 3 clears the target. A
  // width of 0 gives no usable quotient.
  function followScroll({ scrollLeft, clientWidth }: HTMLElement): void {
    const nearest = Math.round(scrollLeft / clientWidth);
    if (hidden || clientWidth === 0 || (pending.current ?? nearest) !== nearest) return;
    pending.current = null;
    show(nearest);
  }

  // The page that had the focus has just become inert.
  useLayoutEffect(() => {
    if (focusFollows.current) focusPage(row.current, page);
    focusFollows.current = false;
  }, [page]);

  // Coming back from hidden, the current page takes the focus, since what had it may be gone.
  useOnChange(hidden, () => {
    if (!hidden) focusPage(row.current, page);
  });

  // On the document, because after opening the focus lies on the panel's heading, outside the pages.
  const turnByKey = useLatestCallback((event: KeyboardEvent) => {
    const step = STEPS[event.key];
    // Leaves the key to whoever handled it already, to shortcuts and to the cursor in a text
    // field.
    if (!step || event.defaultPrevented || event.altKey || event.metaKey || isTextField(focusedElement()))
      return;
    // Covers the hidden state too, as the row's wrapper is inert then: arrows don't turn pages
    // behind a search.
    if (row.current?.closest("[inert]")) return;
    event.preventDefault();
    goTo(page + step);
  });
  useEffect(() => listen(row.current?.ownerDocument, "keydown", turnByKey), [turnByKey]);

  // A touch or wheel during an animated move drops its target, so the page follows the user's
  // scrolling again.
  const takeOver = () => {
    pending.current = null;
  };
  // Pages count from 0 in the code but from 1 for the user, as in the slider's values below.
  const label = `${strings.revealPage} ${page + 1} / ${pages.length}`;
  return (
    <div className={classes(hidden && styles.hidden)} inert={hidden} data-testid="conversation-info-pages">
      <div
        ref={row}
        className={styles.row}
        onScroll={({ currentTarget }) => followScroll(currentTarget)}
        onTouchMove={takeOver}
        onWheel={takeOver}
      >
        {pages.map(({ key, content }, index) => (
          <div key={key} className={styles.page} inert={index !== page} tabIndex={-1}>
            {content}
          </div>
        ))}
      </div>
      <div
        role="slider"
        tabIndex={0}
        aria-label={label}
        aria-valuemin={1}
        aria-valuemax={pages.length}
        aria-valuenow={page + 1}
        className={styles.dots}
        style={{ height: PAGE_DOTS_HEIGHT }}
        data-testid="reveal-page-dots"
      >
        {pages.map(({ key }, index) => (
          <span key={key} className={classes(styles.dot, index === page && styles.current)} />
        ))}
      </div>
    </div>
  );
}
