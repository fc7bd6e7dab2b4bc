const EXTENTS = {
  x: ["scrollLeft", "clientWidth", "scrollWidth", "overflowX"],
  y: ["scrollTop", "clientHeight", "scrollHeight", "overflowY"],
} as const;
/** The values of `touch-action` that leave the axis to the browser. */
const LEFT_TO_BROWSER = {
  x: /auto|manipulation|pan-(x|left|right)/,
  y: /auto|manipulation|pan-(y|up|down)/,
};

/**
 * Whether a finger that came down on the target and moves by this much along the axis scrolls something inside the
 * element. What scrolls comes first: each of the app's own drags asks this before it begins.
 */
export function fingerScrolls(element: Element, target: Element, axis: "x" | "y", by: number): boolean {
  const [position, shown, whole, overflow] = EXTENTS[axis];
  for (let box: Element | null = target; box && box !== element; box = box.parentElement) {
    const style = getComputedStyle(box);
    if (!LEFT_TO_BROWSER[axis].test(style.touchAction)) return false;
    const rest = by > 0 ? box[position] : box[whole] - box[shown] - box[position];
    if (rest >= 1 && /auto|scroll/.test(style[overflow])) return true;
  }
  return false;
}
