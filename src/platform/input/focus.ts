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
