/** An element for the browser's top layer, which no transform or clip of the screen behind reaches. */
export function createTopLayerElement(): HTMLElement {
  const element = document.createElement("div");
  // Not a modal dialog: that would make a menu opened later inert, and take the focus from a text field.
  element.popover = "manual";
  return element;
}

/**
 * Holds all that is shown, and stays. Chromium tells a screen reader that a layer has gone before it tells where the focus
 * went. Orca then looks for a new place in what held the layer: in the page, that is the focus, which it then never says.
 */
let holder: HTMLElement | undefined;

/** Shows the element beside the frame, above all that were shown before. Returns a function that removes it. */
export function showInTopLayer(element: HTMLElement): () => void {
  if (!holder?.isConnected) holder = document.body.appendChild(document.createElement("div"));
  holder.append(element);
  // Without popovers, the order in the document has the same effect.
  element.showPopover?.();
  return () => element.remove();
}
