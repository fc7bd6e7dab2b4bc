import { useEffect, useRef, useState } from "react";
import {
  composerIsGrowing,
  onComposerGrowthPlanned,
  onComposerGrowthSettled,
} from "@/design/motion/composerGrowth";
import { traceGeometry } from "@/diagnostics/geometryTrace";
import { countRender } from "@/diagnostics/performanceProbes";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import { CONVERSATION_HEADER_HEIGHT } from "./header/ConversationHeader";
import { readMeasuredGeometry, rememberMeasuredGeometry } from "./measuredGeometry";

/** The heights that the header and the dock hide of the timeline, remembered so that it reopens without a jump. */
export function useScreenGeometry(conversationId: string) {
  const inset = useStore(safeAreaInsets, (insets) => insets.top);
  const leastHeader = inset + CONVERSATION_HEADER_HEIGHT;
  const [remembered] = useState(() => readMeasuredGeometry(conversationId, inset));
  const [measuredHeader, setMeasuredHeader] = useState<number | null>(null);
  const [measuredDock, setMeasuredDock] = useState<number | null>(null);
  const header = measuredHeader ?? remembered?.header ?? leastHeader;
  const dock = measuredDock ?? remembered?.dock ?? 0;
  const laidOutDock = useRef(0);
  // What waits to be sent is read only after the composer is there. Measured before, the dock would then rise over the
  // newest message.
  const [composerFilled, setComposerFilled] = useState(!remembered);

  const onHeaderHeight = useLatestCallback((height: number) => {
    if (!(height >= leastHeader)) return;
    traceGeometry("header_layout", { height, safeTop: inset });
    countRender("why_header");
    setMeasuredHeader(height);
  });

  const onDockHeight = useLatestCallback((height: number) => {
    if (!(height > 0)) return;
    laidOutDock.current = height;
    if (composerIsGrowing()) return;
    if (height !== measuredDock) countRender("why_dock");
    // Set even if this height is the one drawn now: React may still hold another one, from the end of a growth.
    setMeasuredDock(height);
  });

  // While a section of the composer opens, the list gets its final height once, not a new one at every frame.
  useEffect(
    () =>
      together(
        onComposerGrowthPlanned((change) => {
          const laidOut = laidOutDock.current;
          if (laidOut > 0) setMeasuredDock((height) => Math.max(0, (height || laidOut) + change));
        }),
        onComposerGrowthSettled(() => onDockHeight(laidOutDock.current)),
      ),
    [onDockHeight],
  );

  useEffect(() => {
    rememberMeasuredGeometry(conversationId, { header, dock, inset });
  }, [conversationId, header, dock, inset]);

  return {
    safeTop: inset,
    header,
    dock,
    headerMeasured: measuredHeader !== null,
    dockMeasured: measuredDock !== null,
    onHeaderHeight,
    /** Undefined while the remembered height is the better one. */
    onDockHeight: composerFilled ? onDockHeight : undefined,
    /** The composer holds again what it held when the conversation was left. */
    onComposerFilled: () => setComposerFilled(true),
  };
}
