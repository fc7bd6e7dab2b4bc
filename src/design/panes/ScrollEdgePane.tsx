import { type ReactNode, useRef } from "react";
import { useLaidOutHeight } from "../useLaidOutHeight";
import { EdgeBlur } from "./EdgeBlur";
import { useBackdropColor, useSheetEdge } from "./paneContexts";
import styles from "./panes.module.css";
import { ScrollEdgeContent, ScrollEdgeScope, type ViewProps } from "./ScrollEdgeScope";

const ASSUMED_HEADER_HEIGHT = 56;
const TOP_BLUR_REACH = 16;
const BOTTOM_BLUR_REACH = 28;

interface ScrollEdgePaneProps extends Omit<ViewProps, "children"> {
  header?: ReactNode;
  /** The scrolling content, which starts below `headerHeight` and ends above `bottomInset`. */
  children: (headerHeight: number, bottomInset: number) => ReactNode;
  /** Whether the top edge is softened. */
  backdrop?: boolean;
  blurTop?: boolean;
}

/** Content that scrolls beneath a floating header, with softened edges. */
export function ScrollEdgePane({
  header,
  children,
  backdrop = true,
  blurTop = false,
  ...scope
}: ScrollEdgePaneProps) {
  const headerView = useRef<HTMLDivElement>(null);
  const headerHeight = useLaidOutHeight(headerView) ?? ASSUMED_HEADER_HEIGHT;
  const edge = useSheetEdge();
  const color = useBackdropColor();
  return (
    <ScrollEdgeScope {...scope}>
      {/* First in the document, so that the Tab key and screen readers reach it before a long list. */}
      <div
        ref={headerView}
        className={styles.header}
        style={{ paddingTop: edge.top }}
        data-testid="scroll-edge-pane-header"
      >
        <div className="pass">{header}</div>
      </div>
      <ScrollEdgeContent>{children(headerHeight, edge.bottom)}</ScrollEdgeContent>
      {edge.bottom > 0 && (
        <EdgeBlur edge="bottom" height={edge.bottom + BOTTOM_BLUR_REACH} color={color} fade />
      )}
      {backdrop && <EdgeBlur height={headerHeight + TOP_BLUR_REACH} color={color} fade={!blurTop} />}
    </ScrollEdgeScope>
  );
}
