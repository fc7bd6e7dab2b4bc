/**
 * Simulates a gesture of several fingers by dispatching a pointer event and then a touch event for
 * each step. The steps share a map of the fingers that are down, which fills `touches` and
 * supplies the last place of a finger that lifts or is cancelled. Each step returns the same
 * object, so calls can be chained.
 */
interface Fingers {
  put(finger: number, x: number, y: number): Fingers;
  move(finger: number, x: number, y: number): Fingers;
  lift(finger: number): Fingers;
  cancel(finger: number): Fingers;
}

/** Plays several fingers on an element, with the pointer and the touch events that a browser sends for them. */
export function fingersOn(target: Element): Fingers {
  const down = new Map<number, Touch>();
  let primary = 0;

  function send(pointerType: string, touchType: string, identifier: number, at?: [x: number, y: number]) {
    const before = down.get(identifier);
    const [clientX, clientY] = at ?? [before?.clientX, before?.clientY];
    const touch = new Touch({ identifier, target, clientX, clientY });
    // Must come before the map changes. After putting 1 and 2 and lifting 1, a new finger 3 isn't
    // primary, because 2 is still down.
    if (down.size === 0) primary = identifier;
    if (at) down.set(identifier, touch);
    else down.delete(identifier);
    const pointer = { pointerId: identifier, isPrimary: identifier === primary, pointerType: "touch" };
    target.dispatchEvent(new PointerEvent(pointerType, { bubbles: true, clientX, clientY, ...pointer }));
    target.dispatchEvent(
      new TouchEvent(touchType, { bubbles: true, touches: [...down.values()], changedTouches: [touch] }),
    );
    return fingers;
  }

  const fingers: Fingers = {
    put: (finger: number, x: number, y: number) => send("pointerdown", "touchstart", finger, [x, y]),
    move: (finger: number, x: number, y: number) => send("pointermove", "touchmove", finger, [x, y]),
    lift: (finger: number) => send("pointerup", "touchend", finger),
    cancel: (finger: number) => send("pointercancel", "touchcancel", finger),
  };
  return fingers;
}
