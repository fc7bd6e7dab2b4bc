import { memo, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { BackdropColorProvider, NO_SHEET_EDGE, SheetEdgeContext } from "@/design/panes/paneContexts";
import { useTheme } from "@/design/theme/useTheme";
import { endTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { systemTimers } from "@/platform/timers";
import { safeAreaInsets } from "@/platform/window";
import styles from "./ResourceSheet.module.css";
import { useSheetDepth } from "./SheetDepth";
import { SnapSheet, type SnapSheetHandle } from "./SnapSheet";
import type { SnapPoint } from "./snapPoints";

const TRANSITION_ENDS_AFTER_MS = 700;

export interface ResourceSheetControls {
  /** Closes the sheet with its slide. */
  close(): void;
}

export interface ResourceSheetProps {
  /** Turning it false closes the sheet. To show it again, mount a new one. */
  open?: boolean;
  /** Called once, after the sheet has slid away, whatever closed it. */
  onDismiss: () => void;
  /** Whether a drag, the scrim and Back may close it. */
  dismissible?: boolean;
  /** Called in place of closing by these three; it may ask first, and then calls `close`. */
  onLeave?: (close: () => void) => void;
  snapPoints: readonly SnapPoint[];
  initialIndex?: number;
  showHandle?: boolean;
  /** Whether the screen behind recedes. */
  recede?: boolean;
  children: (controls: ResourceSheetControls) => ReactNode;
}

/** The background of every resource sheet. */
export function useSheetSurface(): string {
  return useTheme().colors.surfaceContainerLow;
}

interface ContentProps {
  draw: ResourceSheetProps["children"];
  controls: ResourceSheetControls;
  frozen: boolean;
}

/** Once frozen it keeps what it last drew, although its owner may have cleared the data behind it. */
const Content = memo(
  ({ draw, controls }: ContentProps) => draw(controls),
  (drawn, next) => next.frozen && !drawn.frozen,
);

/** The modal sheet of every screen. */
export function ResourceSheet({
  open = true,
  onDismiss,
  dismissible = true,
  onLeave,
  snapPoints,
  initialIndex = 0,
  showHandle = true,
  recede = true,
  children,
}: ResourceSheetProps) {
  const sheet = useRef<SnapSheetHandle>(null);
  const [closingByContent, setClosingByContent] = useState(false);
  const [closed, setClosed] = useState(false);
  const close = useLatestCallback(() => setClosingByContent(true));
  const frozen = closingByContent || !open;
  useLayoutEffect(() => {
    if (frozen) sheet.current?.close();
  }, [frozen]);

  const depth = useSheetDepth();
  const recedes = recede && !frozen && !closed;
  useEffect(() => (recedes ? depth.enter() : undefined), [recedes, depth]);

  useLayoutEffect(() => stepTransition("sheet_mounted"), []);
  useEffect(() => {
    stepTransition("sheet_content_laid_out");
    return systemTimers.after(TRANSITION_ENDS_AFTER_MS, () => endTransition());
  }, []);

  const surface = useSheetSurface();
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  return (
    <SnapSheet
      ref={sheet}
      snapPoints={snapPoints}
      index={initialIndex}
      enablePanDownToClose={dismissible}
      onLeave={onLeave}
      showGrabber={showHandle}
      backgroundStyle={{ backgroundColor: surface, boxShadow: "var(--shadow-sheet)" }}
      onClose={() => {
        setClosed(true);
        onDismiss();
      }}
    >
      <div
        className={styles.content}
        style={{ paddingBottom: bottomInset }}
        inert={frozen}
        data-testid="resource-sheet-content"
      >
        <BackdropColorProvider value={surface}>
          <SheetEdgeContext value={NO_SHEET_EDGE}>
            <Content draw={children} controls={{ close }} frozen={frozen} />
          </SheetEdgeContext>
        </BackdropColorProvider>
      </div>
    </SnapSheet>
  );
}
