import type { KeyboardEvent, MouseEvent, PointerEvent, SyntheticEvent } from "react";
import { listen, together } from "@/lib/listen";
import { isTextField } from "@/platform/input/focus";
import { claimPress } from "@/platform/input/pointers";
import { systemTimers } from "@/platform/timers";
import { keepTextFocus } from "./layers/keepTextFocus";

export type PressEvent = SyntheticEvent<HTMLElement>;

export interface PressOptions {
  /** Runs in the task of the click, so that sharing, copying and file pickers are still allowed. */
  onPress?: (event: PressEvent) => void;
  onPressIn?: (event: PressEvent) => void;
  /** Follows every `onPressIn`, also when a scroll takes the press away. */
  onPressOut?: () => void;
  /** A held press, a right click, the menu key or Shift+F10. No `onPress` follows it. */
  onLongPress?: () => void;
  delayLongPress?: number;
  disabled?: boolean;
}

interface Press {
  /** Absent when a key is held. */
  down?: globalThis.PointerEvent;
  element: HTMLElement;
  cleanUp?: () => void;
}

const LONG_PRESS_MS = 500;
/** How far a pointer may wander and still count as held. */
const PRESS_SLOP = 10;
const CONTROLS = 'a[href], button:not([aria-disabled="true"]), input, textarea, select, label';

/** Events that a pressable has taken. Unlike stopping them, this leaves them to the gestures around it. */
const taken = new WeakSet<Event>();

/**
 * The press state of one element. It is kept as the attribute `data-pressed`, so that stylesheets
 * draw the pressed look without React.
 */
export function createPressTracker(options: () => PressOptions) {
  let press: Press | null = null;

  /** The innermost enabled pressable takes an event. React also bubbles events out of portals; those aren't ours. */
  function take(event: PressEvent): boolean {
    const target = event.target as HTMLElement;
    if (options().disabled || taken.has(event.nativeEvent)) return false;
    if (!event.currentTarget.contains(target) || isTextField(target)) return false;
    taken.add(event.nativeEvent);
    return true;
  }

  function begin(event: PressEvent, pointer?: Omit<Press, "element">) {
    press = { element: event.currentTarget, ...pointer };
    press.element.toggleAttribute("data-pressed", true);
    options().onPressIn?.(event);
  }

  function end() {
    if (!press) return;
    press.element.toggleAttribute("data-pressed", false);
    press.cleanUp?.();
    press = null;
    options().onPressOut?.();
  }

  function longPress() {
    const { onLongPress } = options();
    // The claim also keeps the release from clicking whatever the long press has opened under the finger.
    if (onLongPress && (!press?.down || claimPress(press.down))) onLongPress();
  }

  function onPointerDown(down: PointerEvent<HTMLElement>) {
    // A second finger means a pinch, and another button a menu.
    end();
    if (down.button !== 0 || !down.isPrimary || !take(down)) return;
    const page = down.currentTarget.ownerDocument;
    const cancelHold = systemTimers.after(options().delayLongPress ?? LONG_PRESS_MS, longPress);
    const onMove = (move: globalThis.PointerEvent) => {
      if (Math.hypot(move.clientX - down.clientX, move.clientY - down.clientY) <= PRESS_SLOP) return;
      cancelHold();
      if (move.pointerType === "touch") end();
    };
    const cleanUp = together(
      cancelHold,
      listen(page, "pointermove", onMove, { capture: true }),
      listen(page, ["pointerup", "pointercancel"], end, { capture: true }),
      listen(down.currentTarget, "pointerleave", end),
    );
    begin(down, { down: down.nativeEvent, cleanUp });
  }

  function onClick(event: MouseEvent<HTMLElement>) {
    const control = (event.target as Element).closest(CONTROLS);
    const onInnerControl = control !== event.currentTarget && event.currentTarget.contains(control);
    if (!onInnerControl && take(event)) options().onPress?.(event);
  }

  /** A right click or the menu key; phones send it too, while a finger is still held. */
  function onContextMenu(event: MouseEvent<HTMLElement>) {
    if (!options().onLongPress || !take(event)) return;
    event.preventDefault();
    longPress();
  }

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    const element = event.currentTarget;
    if (event.target !== element || event.defaultPrevented || options().disabled) return;
    if (event.key === "F10" && event.shiftKey && options().onLongPress) {
      event.preventDefault();
      longPress();
    } else if ((event.key === "Enter" || event.key === " ") && !event.ctrlKey && !event.metaKey) {
      // A button clicks itself, once for every repeat of a held Enter; any other element must be clicked here.
      const isButton = element.localName === "button";
      if (!isButton || event.repeat) event.preventDefault();
      if (event.repeat) return;
      end();
      begin(event);
      if (!isButton) element.click();
    }
  }

  /** Also on blur: when the focus leaves while the key is down, its release goes elsewhere. */
  function endKeyPress() {
    if (!press?.down) end();
  }

  const handlers = {
    onPointerDown,
    onMouseDown: keepTextFocus,
    onClick,
    onContextMenu,
    onKeyDown,
    onKeyUp: endKeyPress,
    onBlur: endKeyPress,
  };
  return { end, handlers };
}
