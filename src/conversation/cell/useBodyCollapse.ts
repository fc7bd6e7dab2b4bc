import { useContext, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { animateGrowth } from "@/design/motion/layoutMotion";
import { useTheme } from "@/design/theme/useTheme";
import { headingLevel } from "@/domain";
import { observeSize } from "@/platform/measure";
import { fontScale, reduceMotion } from "@/platform/window";
import {
  COLLAPSED_MESSAGE_LINES,
  type Cut,
  cutOf,
  estimatedLineCount,
  LIKELY_COLLAPSIBLE_LINES,
  LONG_MESSAGE_CHARS,
} from "./bodyCollapse";
import type { MessageCellProps } from "./cellProps";
import { MessageBodyToggleContext } from "./contexts";

/** Unlike other messages, a combined one stays unfolded when it is scrolled away and back. */
const expandedPanels = new Set<string>();

/** Whether one message's body is cut short, and its toggle. `contentRef` goes on the element inside the clip. */
export function useBodyCollapse({ message, derivedPanel, focusPreview, highlighted }: MessageCellProps) {
  const { id, text, marks, mergedAssets } = message;
  const { lineHeight } = useTheme().type.body;
  const reportToggle = useContext(MessageBodyToggleContext);
  const contentRef = useRef<HTMLDivElement>(null);
  const [expanded, setExpanded] = useState(() => Boolean(derivedPanel) && expandedPanels.has(id));

  const long = !focusPreview && !derivedPanel && text.length > LONG_MESSAGE_CHARS;
  const clippable = !focusPreview && !long && !(derivedPanel && mergedAssets?.length);
  const estimate = estimatedLineCount(text);
  // The estimate knows neither a wide window nor that a long address is drawn short.
  const likely = estimate > LIKELY_COLLAPSIBLE_LINES;
  const [cut, setCut] = useState<Cut | null>(likely ? "between-lines" : null);

  useLayoutEffect(() => {
    const content = contentRef.current;
    if (!clippable || !content) return;
    const judge = (height: number) => setCut(cutOf(height, lineHeight, fontScale.getSnapshot(), likely));
    // An observer's answer is drawn a frame late. Only a body that may well overflow is worth a layout now.
    if (estimate > COLLAPSED_MESSAGE_LINES / 2) judge(content.offsetHeight);
    return observeSize(content, ({ height }) => judge(height));
  }, [clippable, estimate, likely, lineHeight]);

  function toggle() {
    animateGrowth(reduceMotion.getSnapshot());
    reportToggle(id, expanded);
    setExpanded(!expanded);
    if (!derivedPanel) return;
    if (expanded) expandedPanels.delete(id);
    else expandedPanels.add(id);
  }

  // What several headings add may come to whole lines, but not at the cut.
  const hasHeading = marks?.some(({ type }) => headingLevel(type) > 0);

  const hasToggle = long || (clippable && cut !== null);
  const unfold = useEffectEvent(() => {
    if (!expanded) toggle();
  });
  // What one was led to may stand in the folded part.
  useLayoutEffect(() => {
    if (highlighted && hasToggle) unfold();
  }, [highlighted, hasToggle]);

  return {
    contentRef,
    expanded,
    /** Cut after ten lines of text, with an ellipsis. */
    folded: long && !expanded,
    /** Cut at the height of ten lines. */
    clipped: clippable && !expanded,
    /** The clip goes through a line. */
    torn: clippable && !expanded && (cut === "through-line" || (cut !== null && hasHeading)),
    hasToggle,
    toggle,
  };
}
