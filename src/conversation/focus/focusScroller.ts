/*
 * Measures and scrolls one focus view's list for the follow logic. Sizes, offsets and the reader's
 * own scrolling are passed to `follow`, which gets callbacks to scroll with and a clock. The
 * methods share the scroller, the lead and the last content height through the closure. Until
 * `attach` has set the scroller, positions come out null and scrolls do nothing. `host` is asked
 * at each use, so a changed header or dock height counts from the next measurement on.
 */
import { spacing } from "@/design/theme/tokens";
import { listen, together } from "@/lib/listen";
import { monotonicNow, nextFrame } from "@/platform/idle";
import { keyboard } from "@/platform/keyboard/keyboard";
import { laidOutBottom, observeSize } from "@/platform/measure";
import { offsetOfUnfolded } from "../timeline/scroll/bodyToggle";
import { watchUserScroll } from "../timeline/scroll/userScroll";
import type { FocusAnchor } from "./contexts";
import { createFocusFollow } from "./focusFollow";

export interface FocusScrollerHost {
  headerHeight: number;
  dockInset: number;
  moves: boolean;
  /**
   * Called at every check of the lead, whether or not the value has changed.
   */
  onPreviewShown(shown: boolean): void;
}

/** Measures and scrolls a focus view's list, whose only child is its content and is positioned. */
export function createFocusScroller(anchoring: boolean, host: () => FocusScrollerHost) {
  let scroller: HTMLElement | null = null;
  let lead: HTMLElement | null = null;
  // The height last reported by the size observer, which `addedAbove` needs as the height before
  // the addition.
  let contentHeight = 0;

  /** The bottom edge within the content, by the layout alone: the rows' entrance moves what is drawn. */
  function bottomOf(element: HTMLElement): number | null {
    const content = scroller?.firstElementChild;
    return content ? laidOutBottom(element, content) : null;
  }

  function scrollToEnd(animated: boolean): void {
    scroller?.scrollTo({
      top: scroller.scrollHeight,
      behavior: animated && host().moves ? "smooth" : "instant",
    });
  }
  const follow = createFocusFollow(
    { scrollToEnd, scrollTo: (top) => scroller?.scrollTo({ top }), now: monotonicNow },
    anchoring,
  );

  function checkLead(): void {
    // With a header of 60 and a lead that ends at 300, the preview shows from a `scrollTop` of 241
    // on. Without a lead it is reported as hidden.
    const leadBottom = lead && bottomOf(lead);
    const { headerHeight, onPreviewShown } = host();
    onPreviewShown(
      scroller !== null && leadBottom !== null && scroller.scrollTop + headerHeight > leadBottom,
    );
  }

  const anchor: FocusAnchor = {
    anchorTo(row) {
      const bottom = bottomOf(row);
      const height = scroller?.clientHeight ?? 0;
      if (bottom === null) return follow.anchor(null, height);
      // The list runs on under the header and the dock, where the row would not be seen.
      const { headerHeight, dockInset } = host();
      // Both candidates say where the viewport's bottom edge should lie in the content. In a
      // viewport of 600 with a header of 60, a dock of 80 and gaps of 8 and 16, a row of 100 that
      // ends at 1000 gives 1088 against 1424, so its end shows. A row of 700 gives 824, so its top
      // shows.
      const showingTop = bottom - row.offsetHeight - spacing.lg - headerHeight + height;
      follow.anchor(Math.min(bottom + spacing.sm + dockInset, showingTop), height);
    },
    reportLead(element) {
      lead = element;
      checkLead();
    },
    stay: follow.stay,
    addedAbove() {
      follow.stay();
      // Must run once the new rows are laid out but before the observer updates `contentHeight`:
      // growth from 2000 to 2600 then scrolls by 600, and what was being read stays put.
      scroller?.scrollBy({ top: (scroller.firstElementChild?.clientHeight ?? 0) - contentHeight });
    },
  };

  return {
    anchor,
    viewportChanged: follow.viewportChanged,

    /** To be called before the message's body folds or unfolds. */
    bodyToggled(messageId: string, collapsing: boolean): void {
      const row = scroller?.querySelector<HTMLElement>(`[data-message-id="${messageId}"]`);
      if (!scroller || !row) return;
      const { scrollTop: offsetY, clientHeight: viewportHeight } = scroller;
      // Taken before the fold, since by the next frame the old edge can't be measured.
      const before = bottomOf(row);
      follow.stay();
      nextFrame(() => {
        const bottom = bottomOf(row);
        if (bottom === null || before === null) return;
        // Keeps the row's bottom edge where it was on the screen: at offset 1200, an edge that
        // moves from 1500 to 900 gives 600.
        if (collapsing) return scroller?.scrollTo({ top: offsetY + bottom - before });
        const { headerHeight, dockInset, moves } = host();
        const insets = { top: headerHeight, bottom: dockInset };
        const edges = { top: bottom - row.offsetHeight, bottom };
        const top = offsetOfUnfolded(edges, { offsetY, viewportHeight, insets });
        if (top !== null) scroller?.scrollTo({ top, behavior: moves ? "smooth" : "instant" });
      });
    },

    /** Scrolls to the end on the next frame, unless the returned function is called first. */
    followAddition(): () => void {
      // Cancelling stops the scroll below, but `follow` has been told by then.
      follow.followNextChange();
      return nextFrame(() => scrollToEnd(true));
    },

    attach(element: HTMLElement, content: HTMLElement): () => void {
      scroller = element;
      return together(
        observeSize(content, ({ height }) => {
          contentHeight = height;
          follow.contentChanged(height);
          checkLead();
        }),
        listen(element, "scroll", () => {
          // This `contentHeight` is the scroller's whole scroll height and hides the outer one,
          // which holds that of the content element.
          const { scrollTop: offsetY, scrollHeight: contentHeight, clientHeight: viewportHeight } = element;
          follow.scrolled({ offsetY, contentHeight, viewportHeight, bottomInset: 0 });
          checkLead();
        }),
        watchUserScroll(element, {
          onStart(source) {
            follow.userScrollStarted();
            if (source === "touch") keyboard.dismiss();
          },
          onEnd: follow.userScrollEnded,
        }),
      );
    },
  };
}
