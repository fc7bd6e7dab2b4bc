import {
  createContext,
  type ReactNode,
  type Ref,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { animatedStyle, translateY } from "@/design/animation/useAnimatedValue";
import { css, type StyleFragment } from "@/design/css";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import type { PressEvent } from "@/design/pressTracker";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SnapSheet.module.css";
import type { SnapPoint } from "./snapPoints";
import { useSheetMotion } from "./useSheetMotion";

/** The `id` for the heading that names the sheet to screen readers. */
export const SheetTitleIdContext = createContext<string | undefined>(undefined);

export interface SnapSheetHandle {
  /** Starts the closing slide; only the first request counts. */
  close(): void;
}

export interface SnapSheetProps {
  snapPoints: readonly SnapPoint[];
  /** The snap to open at. */
  index?: number;
  /** Whether a drag, the scrim and Back may close the sheet. Its handle always may. */
  enablePanDownToClose?: boolean;
  /** Called in place of closing by these three; it may ask first, and then calls `close`. */
  onLeave?: (close: () => void) => void;
  showGrabber?: boolean;
  /** Called once, after the sheet has slid away and the screen behind takes the focus again. */
  onClose?: () => void;
  backgroundStyle?: StyleFragment;
  children: ReactNode;
  ref?: Ref<SnapSheetHandle>;
}

function ShownSheet({
  snapPoints,
  index = 0,
  enablePanDownToClose: closable = true,
  onLeave,
  showGrabber = true,
  backgroundStyle,
  children,
  ref,
  onGone,
}: Omit<SnapSheetProps, "onClose"> & { onGone: () => void }) {
  const { strings } = useAppLanguage();
  const titleId = useId();
  const dragZone = useRef<HTMLDivElement>(null);
  const motion = useSheetMotion({ snapPoints, index, closable, onLeave, dragZone, onGone });
  const { height, offset, lift, close, leave } = motion;
  useImperativeHandle(ref, () => ({ close }), [close]);

  const scrim = animatedStyle([height, offset], () => ({
    opacity: Math.max(0, 1 - offset.get() / Math.max(1, height.get())),
  }));
  const body = animatedStyle([height, offset, lift], () => ({
    height: `${height.get()}px`,
    bottom: `${lift.get()}px`,
    transform: translateY(offset.get()),
  }));
  /** Where the sheet still rises, a quick finger is after what comes there. */
  function leaveBeside({ currentTarget, nativeEvent }: PressEvent) {
    const restingTop = currentTarget.getBoundingClientRect().bottom - lift.get() - height.get();
    if (offset.get() === 0 || (nativeEvent as MouseEvent).clientY < restingTop) leave();
  }
  return (
    <Layer modal aria-labelledby={titleId} onBack={leave}>
      <Scrim ref={scrim} dims label={strings.close} onPress={leaveBeside} />
      <div ref={body} className={styles.body} style={css(backgroundStyle)} data-testid="js-sheet">
        <div className={styles.content}>
          <SheetTitleIdContext value={titleId}>{children}</SheetTitleIdContext>
        </div>
        <div ref={dragZone} className={styles.dragZone} data-testid="sheet-drag-zone">
          {showGrabber && <div className={styles.grip} data-testid="sheet-grip" />}
        </div>
      </div>
    </Layer>
  );
}

/** The modal sheet that rises from below, stops at its snap points and stands on the keyboard. It opens once. */
export function SnapSheet({ onClose, ...sheet }: SnapSheetProps) {
  const [shown, setShown] = useState(true);
  const reportClosed = useLatestCallback(() => onClose?.());
  useLayoutEffect(() => {
    if (!shown) reportClosed();
  }, [shown, reportClosed]);
  return shown && <ShownSheet {...sheet} onGone={() => setShown(false)} />;
}
