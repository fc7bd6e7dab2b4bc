import {
  type HTMLAttributes,
  type ReactNode,
  type Ref,
  type SyntheticEvent,
  useEffect,
  useState,
} from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { classes, css, type StyleFragment } from "./css";
import styles from "./Pressable.module.css";
import { createPressTracker, type PressOptions } from "./pressTracker";

export interface PressState {
  pressed: boolean;
}

type HitSlop = number | Partial<Record<"top" | "right" | "bottom" | "left", number>>;

export interface PressableProps
  extends PressOptions,
    Omit<HTMLAttributes<HTMLElement>, "style" | "children" | "onClick"> {
  /**
   * The pressed look: "opacity" dims, "morph" also shrinks, "fill" paints `--pressed-fill` (`surfacePressed`
   * unless set). It is "none" by default when `style` is a function. A stylesheet can draw its own on
   * `[data-pressed]`, and draws the disabled look on `[aria-disabled="true"]`. All but "none" also show
   * hover; a stylesheet gets that by composing `hover-tint`.
   */
  feedback?: "opacity" | "morph" | "fill" | "none";
  /** "div" for an element that holds other controls, which a button may not. */
  as?: "button" | "div";
  label?: string;
  hint?: string;
  /** Widens the area that takes presses, without moving anything. */
  hitSlop?: HitSlop;
  testID?: string;
  /** Given as functions, these two cost a redraw on every press. */
  style?: StyleFragment | ((state: PressState) => StyleFragment);
  children?: ReactNode | ((state: PressState) => ReactNode);
  ref?: Ref<HTMLElement>;
}

function slopInset(slop: HitSlop): string {
  const edges = typeof slop === "number" ? [slop] : [slop.top, slop.right, slop.bottom, slop.left];
  return edges.map((edge = 0) => `${-edge}px`).join(" ");
}

type Handler = (event: SyntheticEvent) => void;

/** The tracker's handlers, each after the caller's own of the same name. */
function afterOwn<Handlers extends object>(own: object, handlers: Handlers): Handlers {
  const joined = Object.entries(handlers).map(([name, handler]: [string, Handler]) => {
    const first = (own as Record<string, Handler | undefined>)[name];
    const both: Handler = (event) => {
      first?.(event);
      handler(event);
    };
    return [name, first ? both : handler];
  });
  return Object.fromEntries(joined);
}

/** A button for touch, mouse and keyboard that never takes the focus from a text field. */
export function Pressable({
  onPress,
  onPressIn,
  onPressOut,
  onLongPress,
  delayLongPress,
  disabled = false,
  feedback,
  as = "button",
  label,
  hint,
  hitSlop,
  testID,
  className,
  style,
  children,
  ref,
  ...rest
}: PressableProps) {
  const [pressed, setPressed] = useState(false);
  const computesStyle = typeof style === "function";
  const redraws = computesStyle || typeof children === "function";
  const options = useLatestCallback(
    (): PressOptions => ({
      onPress,
      onLongPress,
      delayLongPress,
      disabled,
      onPressIn(event) {
        if (redraws) setPressed(true);
        onPressIn?.(event);
      },
      onPressOut() {
        setPressed(false);
        onPressOut?.();
      },
    }),
  );
  const [tracker] = useState(() => createPressTracker(options));
  // A press ends when its control goes away or is disabled under the finger.
  useEffect(() => (disabled ? undefined : tracker.end), [tracker, disabled]);

  const Tag = as as "button";
  const look = feedback ?? (computesStyle ? "none" : "opacity");
  return (
    <Tag
      type={as === "button" ? "button" : undefined}
      role={as === "button" ? undefined : "button"}
      // Not the `disabled` attribute: a press on such a button takes the focus from a text field.
      aria-disabled={disabled || undefined}
      tabIndex={disabled ? -1 : 0}
      aria-label={label}
      aria-description={hint}
      data-testid={testID}
      {...rest}
      {...afterOwn(rest, tracker.handlers)}
      ref={ref as Ref<HTMLButtonElement>}
      className={classes(
        styles.pressable,
        styles[look],
        look !== "none" && "hover-tint",
        hitSlop !== undefined && styles.slop,
        className,
      )}
      style={css(
        hitSlop !== undefined && { "--hit-slop": slopInset(hitSlop) },
        computesStyle ? style({ pressed }) : style,
      )}
    >
      {typeof children === "function" ? children({ pressed }) : children}
    </Tag>
  );
}
