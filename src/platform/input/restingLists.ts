import { listen, together } from "@/lib/listen";

/** `virtua` names its element in no way. A selector for its style would be judged anew at every change of any style. */
const isVirtualList = (element: Element) =>
  element instanceof HTMLElement && element.style.contain.includes("size");

/**
 * `virtua` lets no press through to its rows until 150 ms after the last scroll event, and a quick tap on a list that
 * rests already would do nothing. This marks the lists that rest, and a style gives their rows back to the finger.
 * While a list still glides, the finger only stops it. Returns a function that ends it.
 */
export function markRestingLists(): () => void {
  const mark = (rests: boolean) => (event: Event) => {
    if (!(event.target instanceof Element)) return;
    for (const child of event.target.children)
      child.toggleAttribute("data-rests", rests && isVirtualList(child));
  };
  const options = { capture: true, passive: true };
  return together(
    listen(window, "scroll", mark(false), options),
    listen(window, "scrollend", mark(true), options),
  );
}
