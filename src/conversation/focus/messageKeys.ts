import type { KeyboardEvent } from "react";
import { pageStep, pageTarget } from "../shared/pageKeys";

const messagesIn = (element: HTMLElement) => [
  ...element.querySelectorAll<HTMLElement>("[data-message-id][tabindex]"),
];

const isPlain = ({ defaultPrevented, altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent) =>
  !(defaultPrevented || altKey || ctrlKey || metaKey || shiftKey);

/** For `onKeyDown` of a focus view's list: Page Up and Page Down take the focus along, as in the timeline. */
export function turnPageOfMessages(event: KeyboardEvent<HTMLElement>): void {
  const { currentTarget: scroller, target } = event;
  const step = pageStep(event.key);
  // A menu is drawn elsewhere, but React hands its keys on to here.
  if (!step || !isPlain(event) || !scroller.contains(target as Node)) return;
  const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(scroller);
  const box = scroller.getBoundingClientRect();
  const [top, bottom] = [
    box.top + Number.parseFloat(scrollPaddingTop),
    box.bottom - Number.parseFloat(scrollPaddingBottom),
  ];
  const messages = messagesIn(scroller);
  const places = messages.map((message) => message.getBoundingClientRect());
  const isInView = (place: DOMRect) => place.bottom > top && place.top < bottom;
  const { index, way } = pageTarget(step, {
    edge: step < 0 ? places.findIndex(isInView) : places.findLastIndex(isInView),
    page: bottom - top,
    wayTo(at) {
      const place = places[at];
      if (!place) return null;
      if (place.top < top || place.height > bottom - top) return place.top - top;
      return Math.max(0, place.bottom - bottom);
    },
  });
  messages[index]?.focus({ preventScroll: true });
  if (way === undefined) return;
  event.preventDefault();
  scroller.scrollBy({ top: way, behavior: "instant" });
}

/** For `onKeyDown` of a focus view: the arrows, Home and End go from message to message, as in the timeline. */
export function moveBetweenMessages(event: KeyboardEvent<HTMLElement>): void {
  if (!isPlain(event)) return;
  const view = event.currentTarget;
  if (!view.contains(event.target as Node)) return;
  const messages = messagesIn(view);
  const target = event.target as HTMLElement;
  const at = messages.findLastIndex(
    (message) =>
      message === target || message.compareDocumentPosition(target) & Node.DOCUMENT_POSITION_FOLLOWING,
  );
  const last = messages.length - 1;
  const next = { ArrowUp: at < 0 ? last : at - 1, ArrowDown: at + 1, Home: 0, End: last }[event.key];
  const message = next === undefined ? undefined : messages[next];
  if (!message) return;
  event.preventDefault();
  message.focus({ preventScroll: true });
  message.scrollIntoView({ block: "nearest" });
}
