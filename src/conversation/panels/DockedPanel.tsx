/*
 * Frames a title, an optional trailing control and a body as a modal panel at the bottom of the
 * screen. The close button, the scrim and the layer's back action all call the `close` of
 * `useDockMotion`, and content given as a function receives the same one, so the exit is played
 * whichever way is taken. The height limit follows the viewport and the keyboard, and when it
 * changes, the focused field is scrolled back into view.
 */
import { type ReactNode, useEffect, useLayoutEffect, useRef } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes, css } from "@/design/css";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { useViewport } from "@/design/layers/viewport";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { endTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { systemTimers } from "@/platform/timers";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./DockedPanel.module.css";
import { useDockMotion } from "./useDockMotion";

const MAX_HEIGHT_SHARE = 0.78;
/**
 * How long the transition's measurement runs on after the panel has been laid out.
 */
const PROBE_TAIL_MS = 700;

/** `close` plays the exit and then calls the panel's `onClose`. */
type PanelContent = ReactNode | ((panel: { close(): void }) => ReactNode);

interface DockedPanelProps {
  title: string;
  /** Called once the panel has gone from view; the owner unmounts it then. */
  onClose(): void;
  trailing?: PanelContent;
  children: PanelContent;
  testID?: string;
}

/**
 * React runs layout effects before the other effects of the same mount, so "panel_mounted" is
 * recorded ahead of "panel_laid_out". Both have empty dependencies and so do not repeat when the
 * panel renders again.
 */
function useOpeningProbe(): void {
  useLayoutEffect(() => stepTransition("panel_mounted"), []);
  useEffect(() => {
    stepTransition("panel_laid_out");
    return systemTimers.after(PROBE_TAIL_MS, () => endTransition());
  }, []);
}

/** A browser shows the focused field when the keyboard comes, but not when the panel shrinks after that. */
function revealFocus(body: HTMLElement): void {
  const field = body.querySelector(":focus");
  if (!field) return;
  // How far the field's lower edge, with a small gap, lies below the visible body. An edge at 520,
  // a gap of 8 and a body ending at 500 give 28 to scroll. A field that is already in view gives a
  // negative number, which the next line turns into 0 so that the body never scrolls back.
  const hidden = field.getBoundingClientRect().bottom + spacing.sm - body.getBoundingClientRect().bottom;
  body.scrollTop += Math.max(0, hidden);
}

/** A small modal panel that rises from the bottom edge, and floats above the keyboard while that is up. */
export function DockedPanel({ title, onClose, trailing, children, testID }: DockedPanelProps) {
  const { strings } = useAppLanguage();
  const { scrimRef, panelRef, close } = useDockMotion(onClose);
  const { height, insets } = useViewport();
  const keyboardHeight = useSheetKeyboardHeight();
  useOpeningProbe();

  const floats = keyboardHeight > 0;
  const roomAboveKeyboard = floats ? height - keyboardHeight - insets.top - spacing.lg : height;
  // The smaller limit wins. In a viewport of 800 the share allows 624; a keyboard of 300, a top
  // inset of 50 and a gap of 16 leave 434, so the panel then shrinks to 434.
  const maxHeight = Math.min(Math.round(height * MAX_HEIGHT_SHARE), roomAboveKeyboard);
  const body = useRef<HTMLDivElement>(null);
  // Runs once the new limit is in the DOM but before the browser paints, so the field is measured
  // against the new height and the jump is not seen.
  useLayoutEffect(() => {
    if (body.current) revealFocus(body.current);
  }, [maxHeight]);
  // Lets plain nodes and functions be used alike for the trailing control and the body.
  const draw = (content: PanelContent) => (typeof content === "function" ? content({ close }) : content);

  return (
    <Layer modal onBack={close} aria-label={title}>
      <Scrim ref={scrimRef} dims label={strings.close} onPress={close} testID={testID && `${testID}-scrim`} />
      <div
        ref={panelRef}
        className={classes(styles.panel, floats && styles.floating)}
        style={css({ maxHeight, "--keyboard": `${keyboardHeight}px` })}
        data-testid={testID}
      >
        <div className={styles.header}>
          <NativeGlassButton
            symbol="close"
            label={strings.close}
            onPress={close}
            testID={`${testID ?? "docked-panel"}-close`}
          />
          <Text as="h2" variant="headline" lines={1} cap={1.6} align="center" className={styles.title}>
            {title}
          </Text>
          <div className={styles.trailing}>{draw(trailing)}</div>
        </div>
        <div ref={body} className={styles.body}>
          {draw(children)}
        </div>
      </div>
    </Layer>
  );
}
