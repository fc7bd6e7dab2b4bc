import type { KeyboardEvent } from "react";

/** For `onKeyDown` of a focus view: the arrows, Home and End go from message to message, as in the timeline. */
export function moveBetweenMessages(event: KeyboardEvent<HTMLElement>): void {
  if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return;
  const view = event.currentTarget;
  // A menu is drawn elsewhere, but React hands its keys on to here.
  if (!view.contains(event.target as Node)) return;
  const messages = [...view.querySelectorAll<HTMLElement>("[data-message-id][tabindex]")];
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
