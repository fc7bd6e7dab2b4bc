import { flushSync } from "react-dom";

/** Puts a finger, or a pen, on the element. Its events are a second apart, so a release has no speed. */
export function touch(element: Element, pointerType: "touch" | "pen" = "touch") {
  const { left, top } = element.getBoundingClientRect();
  let time = 0;
  let moved = { dx: 0, dy: 0 };
  const send = (type: string) => {
    const place = { clientX: left + moved.dx, clientY: top + moved.dy };
    const pointer = { isPrimary: true, pointerType, pointerId: pointerType === "pen" ? 2 : 1 };
    const event = new PointerEvent(type, { bubbles: true, ...pointer, ...place });
    time += 1000;
    Object.defineProperty(event, "timeStamp", { value: time });
    flushSync(() => element.dispatchEvent(event));
  };
  send("pointerdown");
  const finger = {
    /** Distances count from where the finger went down. */
    move(dx: number, dy: number) {
      moved = { dx, dy };
      send("pointermove");
      return finger;
    },
    lift: () => send("pointerup"),
    cancel: () => send("pointercancel"),
  };
  return finger;
}
