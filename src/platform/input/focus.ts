import { listen, together } from "@/lib/listen";
import { systemTimers } from "../timers";

const KEYLESS_INPUTS = new Set([
  "button",
  "checkbox",
  "color",
  "file",
  "image",
  "radio",
  "range",
  "reset",
  "submit",
]);

/** The element that has the focus; null when none has. */
export function focusedElement(): HTMLElement | null {
  const active = globalThis.document?.activeElement;
  return active && active !== document.body && active instanceof HTMLElement ? active : null;
}

/** Whether a person can type into the element. */
export function isTextField(element: HTMLElement | null): element is HTMLElement {
  if (!element) return false;
  if (element instanceof HTMLInputElement) return !element.readOnly && !KEYLESS_INPUTS.has(element.type);
  return element instanceof HTMLTextAreaElement ? !element.readOnly : element.isContentEditable;
}

/** Calls the listener when elements inside come, go or change `inert`: no event reliably reports a focus lost by that. */
export function observeReachability(
  root: Element,
  listener: () => void,
  { subtree = true } = {},
): () => void {
  const observer = new MutationObserver(listener);
  observer.observe(root, { subtree, childList: true, attributeFilter: ["inert"] });
  return () => observer.disconnect();
}

/** In this time Chromium has usually handed a new focus on to screen readers. */
const FOCUS_TOLD_MS = 100;

/** Runs the task once the focus has stayed where it is for a moment. Returns a function that ends the wait. */
export function whenFocusRests(task: () => void): () => void {
  let cancelTimer = () => {};
  const wait = () => {
    cancelTimer();
    cancelTimer = systemTimers.after(FOCUS_TOLD_MS, () => {
      stop();
      task();
    });
  };
  const stop = together(listen(window, "focusin", wait), () => cancelTimer());
  wait();
  return stop;
}
