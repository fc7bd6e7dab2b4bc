/*
 * Places the conversation in a native surface's foreground and the focus view in the part that is
 * revealed behind it. The controller says whether the surface is open. A press outside the view or
 * a commit to "closed" goes to its `dismiss`, and the host's `onClose` to its `closed`.
 */
import type { ReactNode } from "react";
import { keepTextFocus } from "@/design/layers/keepTextFocus";
import { useTheme } from "@/design/theme/useTheme";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import {
  NativeSurfaceForeground,
  NativeSurfaceHost,
  NativeSurfaceRevealed,
} from "@/surfaces/host/NativeSurfaceHost";
import styles from "./NativeThoughtFocus.module.css";
import type { NativeFocusController } from "./useNativeThoughtFocus";

interface NativeThoughtFocusProps {
  controller: NativeFocusController;
  /**
   * Apart from the controller's `open`: when false, the revealed content is inert and the gesture
   * is off, even if the surface is still open.
   */
  active: boolean;
  /** The conversation. */
  foreground: ReactNode;
  /** The focus view, or nothing around an edit's bubble. */
  children: ReactNode;
  fallback: ReactNode;
  /**
   * Called for an implementation other than "native", and for any native action except
   * "unsupported-prop". Both can happen to one surface, so it must bear repeated calls.
   */
  onUnavailable(): void;
}

/** Shows a focus on the native surface. It fills its positioned parent, and so reaches behind the dock. */
export function NativeThoughtFocus({
  controller,
  active,
  foreground,
  children,
  fallback,
  onUnavailable,
}: NativeThoughtFocusProps) {
  // These are called without the controller as `this`, and `dismiss` also receives the click event
  // as an argument when the outside is pressed.
  const { contextId, open, dismiss, closed } = controller;
  const reducedTransparency = useReduceTransparency();
  // The element that catches presses outside is a sibling before the children, not their parent. A
  // click within the view therefore never bubbles to `dismiss`.
  return (
    <NativeSurfaceHost
      surface="focus-surface"
      contextId={contextId}
      open={open}
      reducedMotion={useReduceMotion()}
      reducedTransparency={reducedTransparency}
      colorScheme={useTheme().mode}
      material={reducedTransparency ? "opaque" : "system"}
      progressEvents="none"
      gestureEnabled={active && open}
      fallback={fallback}
      className={styles.clear}
      testID="native-thought-focus"
      onImplementation={(implementation) => implementation !== "native" && onUnavailable()}
      onNativeAction={({ action }) => action !== "unsupported-prop" && onUnavailable()}
      onCommit={({ to }) => to === "closed" && dismiss()}
      onClose={closed}
    >
      <NativeSurfaceForeground className={styles.clear} testID="native-focus-conversation">
        {foreground}
      </NativeSurfaceForeground>
      <NativeSurfaceRevealed inert={!active} testID="native-focus-content">
        <div
          aria-hidden
          className="fill"
          onMouseDown={keepTextFocus}
          onClick={dismiss}
          data-testid="native-focus-outside"
        />
        {children}
      </NativeSurfaceRevealed>
    </NativeSurfaceHost>
  );
}
