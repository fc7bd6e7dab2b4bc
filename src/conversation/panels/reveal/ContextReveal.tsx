import {
  type ReactNode,
  type RefObject,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from "react";
import { flushSync } from "react-dom";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { screenAtRest } from "@/design/banner/banners";
import { tabStops } from "@/design/layers/focus";
import { Pressable } from "@/design/Pressable";
import { NATIVE_DRAWER_SURFACES } from "@/design/panes/paneColors";
import { useStatusBarColor } from "@/design/theme/statusBar";
import { spacing } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { durations, easeOut } from "@/design/timing";
import { useBackHandler } from "@/design/useBackHandler";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import { listen } from "@/lib/listen";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { observeTouches } from "@/platform/input/touches";
import { keyboard } from "@/platform/keyboard/keyboard";
import type { Point } from "@/platform/measure";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import {
  NativeSurfaceForeground,
  NativeSurfaceHost,
  NativeSurfaceRevealed,
} from "@/surfaces/host/NativeSurfaceHost";
import { RevealCloseScrim } from "@/surfaces/host/RevealCloseScrim";
import styles from "./ContextReveal.module.css";
import { CARD_SCALE, revealGeometry, watchPull } from "./revealRules";
import type { RevealController } from "./useRevealController";

/** The height to draw now: it glides from one target to the next, but jumps from and to nothing. */
function useRevealHeight(target: number, animate: boolean): number {
  const height = useAnimatedValue(target);
  useLayoutEffect(() => {
    if (!animate || target <= 0 || height.get() <= 0 || height.get() === target) height.set(target);
    else height.timing(target, { duration: durations.standard, easing: easeOut });
  }, [height, target, animate]);
  return useSyncExternalStore(height.subscribe, () => Math.round(height.get()));
}

interface ContextRevealProps {
  controller: RevealController;
  contextId: string;
  /** Names the panel. */
  heading: string;
  /** The height of `revealed`; while it is 0 the surface waits. */
  contentHeight: number;
  /** Takes the focus after the closing, or its first control does. */
  returnFocusRef: RefObject<HTMLElement | null>;
  revealed: ReactNode;
  /** The screen, which becomes the card. */
  children: ReactNode;
  /** Whether a finger that comes down now and pulls would scroll the screen back instead. */
  scrolls?: (finger: Point) => boolean;
  /** The prefix of the parts' identifiers. */
  testID: string;
}

/** A panel behind a screen, which a pull or the controller uncovers by sliding the screen down as a card. */
export function ContextReveal(props: ContextRevealProps) {
  const { controller, heading, contentHeight, returnFocusRef, scrolls, testID } = props;
  const { enabled, open, presented, requestOpen, requestClose, closeSettled } = controller;
  const { strings } = useAppLanguage();
  const { mode } = useTheme();
  const reducedMotion = useReduceMotion();
  const reducedTransparency = useReduceTransparency();
  const insets = useStore(safeAreaInsets);
  const ground = NATIVE_DRAWER_SURFACES[mode].android;
  useStatusBarColor(presented ? ground : null);
  const instance = useId();
  const viewport = useRef<HTMLDivElement>(null);
  const title = useRef<HTMLHeadingElement>(null);

  const [height, setHeight] = useState(0);
  const revealedHeight = useRevealHeight(contentHeight, presented && !reducedMotion) + spacing.sm;
  const { fraction, bottom } = revealGeometry(height, revealedHeight, insets.top, insets.bottom);

  const pullable = enabled && !presented;
  useEffect(() => {
    if (pullable && viewport.current)
      return observeTouches(viewport.current, watchPull(insets.top, requestOpen, scrolls));
  }, [pullable, insets.top, requestOpen, scrolls]);
  useBackHandler(presented, requestClose);

  // A surface that never came to rest open reports no close either, and the screen would stay covered.
  const hasOpened = useRef(false);
  useEffect(() => {
    if (presented && !open && !hasOpened.current) closeSettled();
  }, [presented, open, closeSettled]);

  // What one types right after the closing would go nowhere while the card still moves, so a key brings it to rest.
  const [hurried, setHurried] = useState(false);
  useOnChange(open, () => setHurried(false));
  useEffect(() => {
    if (!presented || open) return;
    function settle({ key }: KeyboardEvent) {
      if (key === "Escape") return;
      flushSync(() => {
        setHurried(true);
        closeSettled();
      });
    }
    // On the window, to come before the listeners on the document that take the key to its field.
    return listen(viewport.current?.ownerDocument.defaultView, "keydown", settle, { capture: true });
  }, [presented, open, closeSettled]);

  useOnChange(presented, () => {
    screenAtRest.emit();
    if (presented) return keyboard.dismiss();
    const target = returnFocusRef.current;
    if (target) (tabStops(target)[0] ?? target).focus({ preventScroll: true });
  });

  // The card has just become inert, and with it whatever had the focus.
  const surfaceOpen = open && contentHeight > 0;
  useLayoutEffect(() => {
    if (surfaceOpen) title.current?.focus({ preventScroll: true });
  }, [surfaceOpen]);

  return (
    <div ref={viewport} className={styles.viewport} data-testid={`${testID}-viewport`}>
      <NativeSurfaceHost
        surface="context-reveal"
        contextId={`${instance}:${props.contextId}`}
        open={surfaceOpen}
        gestureEnabled={enabled}
        revealDirection="down"
        revealFraction={fraction}
        cardScale={CARD_SCALE}
        cornerRadius={24}
        snapThreshold={presented ? 0.7 : 0.5}
        velocityThreshold={350}
        interactiveRegion="grip"
        material="system"
        reducedMotion={reducedMotion || (hurried && !open)}
        reducedTransparency={reducedTransparency}
        colorScheme={mode}
        progressEvents="none"
        className={styles.clear}
        testID={`${testID}-host`}
        onLayout={(size) => setHeight(size.height)}
        onCommit={({ to }) => (to === "open" ? requestOpen() : requestClose())}
        onOpen={() => {
          hasOpened.current = true;
        }}
        onClose={() => {
          hasOpened.current = false;
          if (!controller.isOpen()) closeSettled();
        }}
      >
        <NativeSurfaceRevealed
          aria-label={heading}
          style={{
            backgroundColor: ground,
            padding: `${insets.top}px ${insets.right}px ${bottom}px ${insets.left}px`,
          }}
          testID={`${testID}-revealed`}
        >
          <div className={styles.panel} data-testid={`${testID}-panel`}>
            <h2 ref={title} tabIndex={-1} className={styles.heading}>
              {heading}
            </h2>
            {props.revealed}
          </div>
          {presented && (
            <Pressable className={styles.close} onPress={requestClose}>
              {strings.close}
            </Pressable>
          )}
        </NativeSurfaceRevealed>
        <NativeSurfaceForeground
          className={presented ? styles.card : styles.clear}
          testID={`${testID}-foreground`}
        >
          <div className={styles.content} inert={presented}>
            {props.children}
          </div>
          {presented && <RevealCloseScrim label={heading} onPress={requestClose} />}
        </NativeSurfaceForeground>
      </NativeSurfaceHost>
    </div>
  );
}
