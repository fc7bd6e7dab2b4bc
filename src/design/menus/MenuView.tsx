import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { measureInFrame } from "@/platform/measure";
import type { Rect } from "@/platform/window";
import { classes, css, type StyleFragment } from "../css";
import { keepTextFocus } from "../layers/keepTextFocus";
import { radius } from "../theme/tokens";
import { useReduceMotion } from "../useReduceMotion";
import styles from "./MenuView.module.css";
import type { MenuAction } from "./menuAction";
import { type ContextMenuSession, MenuAnchorContext, useContextMenuControls } from "./menuSession";

const LIFT_SCALE = 1.035;

export interface MenuViewHandle {
  /** Opens the menu in the same task; does nothing while it is open, or without a host. */
  show(): void;
}

export interface MenuViewProps {
  /** Read when the menu opens. */
  actions: readonly MenuAction[];
  /** Gets the id of the chosen entry. Comes before `onCloseMenu`, both in the task of the press. */
  onPressAction?: (id: string) => void;
  /** Gets a way to measure the trigger's place in the layout, which its lift doesn't change. */
  onOpenMenu?: (measureTrigger: () => Rect | null) => void;
  onCloseMenu?: () => void;
  /** The menu opens only through `show`, by the `MessageMenuTrigger` inside, which stays clear and is lifted. */
  shouldOpenOnLongPress?: boolean;
  style?: StyleFragment;
  className?: string;
  testID?: string;
  /** For a tap menu, a button that carries the label, such as `<Pressable label aria-haspopup="menu">`. */
  children: ReactNode;
  ref?: Ref<MenuViewHandle>;
}

/** The trigger of an anchored menu. */
export function MenuView({
  actions,
  onPressAction,
  onOpenMenu,
  onCloseMenu,
  shouldOpenOnLongPress = false,
  style,
  className,
  testID,
  children,
  ref,
}: MenuViewProps) {
  const host = useContextMenuControls();
  const moves = !useReduceMotion();
  const outer = useRef<HTMLDivElement>(null);
  const anchorSlot = useRef<HTMLElement>(null);
  const openSession = useRef<ContextMenuSession>(null);
  const [lifted, setLifted] = useState(false);

  const select = useLatestCallback((id: string) => onPressAction?.(id));
  const closed = useLatestCallback(() => {
    openSession.current = null;
    setLifted(false);
    onCloseMenu?.();
  });
  const show = useLatestCallback(() => {
    if (!host || openSession.current) return;
    const anchor = measureInFrame(anchorSlot.current ?? outer.current);
    if (!anchor) return;
    const spotlight = shouldOpenOnLongPress
      ? { radius: radius.bubble, scale: moves ? LIFT_SCALE : 1 }
      : undefined;
    const session = { anchor, spotlight, actions, select, closed };
    openSession.current = session;
    onOpenMenu?.(() => measureInFrame(outer.current));
    setLifted(shouldOpenOnLongPress);
    host.present(session);
  });
  useImperativeHandle(ref, () => ({ show }), [show]);
  useEffect(
    () => () => {
      if (openSession.current) host?.dismiss(openSession.current);
    },
    [host],
  );

  const tapHandlers = shouldOpenOnLongPress ? null : { onClick: show, onMouseDown: keepTextFocus };
  return (
    <div ref={outer} className={className} style={css(style)} data-testid={testID} {...tapHandlers}>
      {shouldOpenOnLongPress ? (
        <div
          className={classes(styles.content, moves && (lifted ? styles.lifted : styles.moves))}
          style={moves && lifted ? { scale: LIFT_SCALE } : undefined}
        >
          <MenuAnchorContext value={anchorSlot}>{children}</MenuAnchorContext>
        </div>
      ) : (
        children
      )}
    </div>
  );
}
