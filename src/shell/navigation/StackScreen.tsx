import { type ComponentType, memo, useEffect, useRef, useState } from "react";
import { listen } from "@/lib/listen";
import { announce } from "@/platform/announce";
import { focusedElement, isTextField, observeReachability } from "@/platform/input/focus";
import { keysLeadNow, typesAtOnce } from "@/platform/input/whoLeads";
import type { RouteEntry } from "@/platform/routing/router";
import { frameElement } from "@/platform/window";
import {
  createScreenRouter,
  RouteParamsContext,
  ScreenFocusContext,
  ScreenRouterContext,
  useNavigation,
} from "./navigation";
import styles from "./RouteStack.module.css";

export type ScreenPlace = "top" | "departing" | "covered";

interface StackScreenProps {
  entry: RouteEntry;
  Content: ComponentType;
  place: ScreenPlace;
}

/**
 * Gives the focus to the screen itself, and has a screen reader say which one that is. A page that has just come is read
 * out anyway.
 */
function focusScreen(screen: HTMLElement): void {
  screen.focus({ preventScroll: true });
  const title = screen.querySelector("h1")?.textContent;
  if (title && keysLeadNow()) announce(title);
}

/** Gives the focus to what had it when the screen was covered, else to the screen itself. */
function takeFocus(screen: HTMLElement, last: HTMLElement | null): void {
  const current = focusedElement();
  // The screen has placed the focus itself, or a field outside the stack holds the keyboard up for it.
  if (screen.contains(current) || (isTextField(current) && !current.closest("[inert]"))) return;
  const raisesKeyboard = isTextField(last) && !typesAtOnce();
  if (!raisesKeyboard) last?.focus({ preventScroll: true });
  if (!screen.contains(focusedElement())) focusScreen(screen);
}

/** A modal layer that came with the screen can't give it the focus back: what had it before is covered now. */
function takeFocusAfterLayers(screen: HTMLElement): (() => void) | undefined {
  const frame = frameElement();
  if (!frame?.inert) return undefined;
  const stop = observeReachability(
    frame,
    () => {
      if (frame.inert) return;
      stop();
      if (!focusedElement()) focusScreen(screen);
    },
    { subtree: false },
  );
  return stop;
}

/**
 * Calls back once the top screen has the focus itself: at its arrival, or when the layer that came with it has
 * gone. Not if one of its controls has the focus before. Returns a function that ends the wait.
 */
export function onScreenFocused(listener: () => void): () => void {
  const frame = frameElement();
  const stop = listen(frame, "focusin", check);
  function check() {
    const focused = focusedElement();
    if (!focused || !frame?.contains(focused) || focused.closest("[inert]")) return;
    stop();
    if (focused.matches("[data-place]")) listener();
  }
  check();
  return stop;
}

/** For a control that is about to go: the screen on top takes the focus over, unless a text field has it. */
export function passFocusToScreen(): void {
  const focused = focusedElement();
  const screen = focused?.ownerDocument.querySelector<HTMLElement>('[data-place="top"]');
  if (!isTextField(focused)) screen?.focus({ preventScroll: true });
}

/** A `ref` for what may be removed while the focus is in it. */
export function passFocusOnLeaving(element: HTMLElement | null): (() => void) | undefined {
  return element ? () => void (element.contains(focusedElement()) && passFocusToScreen()) : undefined;
}

// The compiler can't keep the elements of a list, and covered screens must not render with every push.
export const StackScreen = memo(function StackScreen({ entry, Content, place }: StackScreenProps) {
  const screen = useRef<HTMLDivElement>(null);
  const lastFocused = useRef<HTMLElement | null>(null);
  const isTop = place === "top";
  const { router } = useNavigation();
  const [ownRouter] = useState(() => createScreenRouter(router, entry.key));

  useEffect(() => {
    if (!isTop || !screen.current) return undefined;
    takeFocus(screen.current, lastFocused.current);
    return takeFocusAfterLayers(screen.current);
  }, [isTop]);

  return (
    <div
      ref={screen}
      className={styles.screen}
      data-place={place}
      data-route={entry.name}
      inert={!isTop}
      tabIndex={-1}
      onFocusCapture={({ currentTarget, target }) => {
        // Events of a layer that the screen opened arrive here too, through its portal.
        if (currentTarget.contains(target)) lastFocused.current = target;
      }}
    >
      <RouteParamsContext value={entry.params}>
        <ScreenFocusContext value={isTop}>
          <ScreenRouterContext value={ownRouter}>
            <Content />
          </ScreenRouterContext>
        </ScreenFocusContext>
      </RouteParamsContext>
    </div>
  );
});
