import { createStore, type Store } from "@/lib/store";
import { focusedElement } from "@/platform/input/focus";
import { fingerWrites, keysLead } from "@/platform/input/whoLeads";
import { createTopLayerElement, showInTopLayer } from "@/platform/topLayer";
import { frameElement } from "@/platform/window";
import { tabStops } from "./focus";

interface OpenLayer {
  element: HTMLElement;
  modal: boolean;
  /** Who gets the focus back. */
  opener: HTMLElement | null;
}

/** From the bottom to the top. */
const stack: OpenLayer[] = [];

const anyLayer = createStore(false);
/** Whether something lies over the screens. */
export const screensCovered: Store<boolean> = anyLayer;

/** What holds the top layer, or else the screens. */
export const topElement = (): HTMLElement | null => stack.at(-1)?.element ?? frameElement();

function updateInertLayers(): void {
  const topModal = stack.findLastIndex((layer) => layer.modal);
  frameElement()?.toggleAttribute("inert", topModal >= 0);
  for (const [index, { element }] of stack.entries()) element.inert = index < topModal;
  anyLayer.set(stack.length > 0);
}

function remove(layer: OpenLayer): void {
  if (!stack.includes(layer)) return;
  stack.splice(stack.indexOf(layer), 1);
  for (const other of stack) {
    if (layer.element.contains(other.opener)) other.opener = layer.opener;
  }
  updateInertLayers();
}

/** One element of the stack of layers. It can be opened again after it was closed. */
export function createLayer(className: string) {
  const element = createTopLayerElement();
  element.className = className;
  let focusedAtClose: HTMLElement | null = null;

  return {
    element,
    isOnTop: () => stack.at(-1)?.element === element,

    /** Puts the layer on top. Returns a function that closes it and gives the focus back, unless it has moved on already. */
    open(modal: boolean): () => void {
      const layer = { element, modal, opener: focusedElement() };
      const hide = showInTopLayer(element);
      stack.push(layer);
      updateInertLayers();
      return () => {
        const focused = focusedElement();
        focusedAtClose = element.contains(focused) ? focused : null;
        hide();
        remove(layer);
        if (focusedAtClose || (modal && !focused)) layer.opener?.focus({ preventScroll: true });
      };
    },

    /** Gives touches, keys and the focus back while the layer is still drawn. The returned function takes that back. */
    leave(): () => void {
      const layer = stack.find((open) => open.element === element);
      if (!layer) return () => {};
      const heldFocus = element.contains(focusedElement());
      remove(layer);
      element.inert = true;
      if (heldFocus) layer.opener?.focus({ preventScroll: true });
      return () => {
        element.inert = false;
        if (!element.isConnected) return;
        stack.push(layer);
        updateInertLayers();
      };
    },

    /**
     * Moves the focus in, unless the content has taken it. Under a finger only a modal layer takes it from a text
     * field, because the soft keyboard would go. Keys and screen readers begin at the first control.
     */
    takeFocus(root: HTMLElement, modal: boolean): void {
      if (element.contains(focusedElement()) || (!modal && fingerWrites())) return;
      const firstControl = keysLead() ? tabStops(root)[0] : undefined;
      (focusedAtClose ?? firstControl ?? root).focus({ preventScroll: true });
    },
  };
}
