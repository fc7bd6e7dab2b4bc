import { createContext, useContext } from "react";

/** Called with the count label of the focus view that is ready, and with null whenever none is. */
export const FocusCountReportContext = createContext<((label: string | null) => void) | null>(null);

/** How much of a focus view's bottom the composer's dock covers. */
export const FocusDockInsetContext = createContext(0);

/** Called with the height of the focus header. */
export const FeedbackHeaderContext = createContext<((height: number) => void) | null>(null);

export interface FocusAnchor {
  /** Scrolls to the row, if the list is still waiting for one. */
  anchorTo(row: HTMLElement): void;
  /** Names the element whose scrolling away shows the preview; null once it is gone. */
  reportLead(lead: HTMLElement | null): void;
  /** What grows next is read from where the list stands, not from its new end. */
  stay(): void;
  /** To call before the paint when rows were added above those in sight, which stay in their place. */
  addedAbove(): void;
}

export const FocusAnchorContext = createContext<FocusAnchor>({
  anchorTo() {},
  reportLead() {},
  stay() {},
  addedAbove() {},
});

export function useFocusAnchor(): FocusAnchor {
  return useContext(FocusAnchorContext);
}
