import { createContext, type RefObject, useContext } from "react";
import type { Rect } from "@/platform/window";
import type { MenuAction } from "./menuAction";
import type { Spotlight } from "./menuPlacement";

/** One opening of a menu. The host compares sessions by identity. */
export interface ContextMenuSession {
  /** In the frame's coordinates, measured once. */
  anchor: Rect;
  /** Present for a long-press menu. */
  spotlight?: Spotlight;
  actions: readonly MenuAction[];
  select(id: string): void;
  /** Called exactly once, whatever ended the menu. */
  closed(): void;
}

export interface ContextMenuControls {
  present(session: ContextMenuSession): void;
  dismiss(session: ContextMenuSession): void;
}

export const ContextMenuContext = createContext<ContextMenuControls | null>(null);

/** The controls of the nearest host, or null without one. */
export function useContextMenuControls(): ContextMenuControls | null {
  return useContext(ContextMenuContext);
}

/** The slot for the element by which a long-press menu stands. */
export const MenuAnchorContext = createContext<RefObject<HTMLElement | null> | null>(null);

/** What a long press on a `MessageMenuTrigger` does in place of its own `onLongPress`. */
export const MessageMenuTriggerContext = createContext<(() => void) | null>(null);
