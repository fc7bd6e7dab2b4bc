import { useLayoutEffect, useRef, useState } from "react";
import { animateElement } from "@/design/animation/animateElement";
import { classes } from "@/design/css";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { useViewport } from "@/design/layers/viewport";
import { Pressable } from "@/design/Pressable";
import { Text, type TextProps } from "@/design/Text";
import { durations, easeOut } from "@/design/timing";
import { useLaidOutHeight } from "@/design/useLaidOutHeight";
import { useReduceMotion } from "@/design/useReduceMotion";
import styles from "./CalloutSurface.module.css";
import { ARROW_SIZE, placeCallout } from "./calloutPlacement";
import type { CalloutSpec } from "./useCallout";

/** The same in every language. */
const DISMISS_LABEL = "Close";

const ENTRANCE = { opacity: [0, 1], transform: ["scale(0.86)", "none"] };

const LEAST_SCALE = 0.75;
/** In a large font, wrapped words stay as small as a line may become: else the longest would be broken in two. */
const WRAPPED_CAP = 1.2;
const MOST_LINES = 8;

/** Whether that was enough. */
function shrinkToFit(words: HTMLElement): boolean {
  words.style.fontSize = "";
  // A pixel to spare, because both widths are rounded.
  const share = ((words.parentElement?.clientWidth ?? 0) - 1) / words.offsetWidth;
  if (share < LEAST_SCALE) return false;
  if (share < 1) words.style.fontSize = `${share}em`;
  return true;
}

/**
 * One line that shrinks to three quarters of its size before it wraps: a question may name a long title, and in some
 * languages its verb comes last. Fitted each time that `width` changes.
 */
function FittedLine({ children, width, ...text }: TextProps & { children: string; width: number }) {
  const words = useRef<HTMLSpanElement>(null);
  const [wraps, setWraps] = useState(false);
  useLayoutEffect(() => {
    if (words.current && !wraps) setWraps(!shrinkToFit(words.current));
  }, [children, width, wraps]);
  return (
    <Text {...text} cap={wraps ? WRAPPED_CAP : text.cap} lines={wraps ? MOST_LINES : 1}>
      <span ref={words}>{children}</span>
    </Text>
  );
}

interface CalloutSurfaceProps {
  callout: CalloutSpec;
  dismiss: () => void;
}

/** A card of actions whose arrow points at the control that asked for it. */
export function CalloutSurface({ callout, dismiss }: CalloutSurfaceProps) {
  const { anchor, title, message, compact = false, actions, onSelect } = callout;
  const card = useRef<HTMLDivElement>(null);
  const height = useLaidOutHeight(card);
  const { left, top, width, below, arrowLeft } = placeCallout(anchor, height, useViewport(), compact);
  const moves = !useReduceMotion();
  useLayoutEffect(() => {
    if (!moves || !card.current) return;
    return animateElement(card.current, ENTRANCE, { duration: durations.standard, easing: easeOut });
  }, [moves]);

  const asks = actions.some(({ destructive }) => destructive);
  const transformOrigin = `${arrowLeft + ARROW_SIZE / 2}px ${below ? "top" : "bottom"}`;
  return (
    <Layer testID="callout" role={asks ? "alertdialog" : "dialog"} aria-label={title} onBack={dismiss}>
      <Scrim label={DISMISS_LABEL} onPress={dismiss} testID="callout-scrim" />
      <div
        ref={card}
        className={classes(styles.card, compact && styles.compact)}
        style={{ left, top, width, transformOrigin }}
      >
        <div
          className={below ? styles.arrowUp : styles.arrowDown}
          style={{ left: arrowLeft, width: ARROW_SIZE, height: ARROW_SIZE }}
        />
        <div role="alert" aria-label={[title, message].filter(Boolean).join(". ")} className={styles.box}>
          {compact ? (
            <FittedLine variant="headline" cap={1.6} width={width}>
              {title}
            </FittedLine>
          ) : (
            <Text variant="headline" cap={1.6}>
              {title}
            </Text>
          )}
          {!compact && message && (
            <Text variant="callout" color="textSecondary" cap={1.6}>
              {message}
            </Text>
          )}
          {actions.map((action) => (
            <Pressable
              key={action.id}
              label={action.title}
              feedback="fill"
              className={styles.action}
              testID={`callout-action-${action.id}`}
              onPress={() => {
                onSelect(action.id);
                dismiss();
              }}
            >
              <FittedLine
                variant="headline"
                // In the dark, `danger` is too faint on the button's fill.
                color={action.destructive ? "accentText" : undefined}
                cap={1.4}
                width={width}
              >
                {action.title}
              </FittedLine>
            </Pressable>
          ))}
        </div>
      </div>
    </Layer>
  );
}
