import { createSignal, listen } from "@/lib/listen";
import { createStore, type Store } from "@/lib/store";
import { isCompositionKey } from "../input/textEditing";

/** Answers true when it has consumed the press. */
export type BackHandler = () => boolean;

/**
 * A "layer" lies above every screen, and so above what a "screen" itself holds open, whichever of them came first. What
 * opens over a layer, such as an editor's question, names neither and goes on top.
 */
export type BackOwner = "layer" | "screen";

const handlers: { handler: BackHandler; owner: BackOwner | undefined }[] = [];
const anyHandler = createStore(false);

/** True while there is a handler; the history then keeps a guard entry for the back button to take. */
export const hasBackHandlers: Store<boolean> = anyHandler;

// Its subscriptions also decide how long the Escape key is listened to.
const unconsumedPresses = createSignal(() =>
  listen<KeyboardEvent>(globalThis.window, "keydown", (event) => {
    // During a composition, Escape belongs to the input method.
    if (event.key !== "Escape" || event.defaultPrevented || isCompositionKey(event) || event.repeat) return;
    event.preventDefault();
    pressBack();
  }),
);

/**
 * Puts a handler on top of the stack that the back button and Escape go through, but a screen's beneath all layers.
 * Returns a function that removes it.
 */
export function addBackHandler(handler: BackHandler, owner?: BackOwner): () => void {
  const registration = { handler, owner };
  const stopListening = unconsumedPresses.subscribe(() => {});
  const lowestLayer = owner === "screen" ? handlers.findIndex((other) => other.owner === "layer") : -1;
  handlers.splice(lowestLayer < 0 ? handlers.length : lowestLayer, 0, registration);
  anyHandler.set(true);
  return () => {
    if (!handlers.includes(registration)) return;
    handlers.splice(handlers.indexOf(registration), 1);
    stopListening();
    anyHandler.set(handlers.length > 0);
  };
}

/** Calls the listener for each press that no handler consumed. It is there for the router. */
export function onUnconsumedBack(listener: () => void): () => void {
  return unconsumedPresses.subscribe(listener);
}

/** Offers a press to the handlers, from the top, until one has consumed it or `isOver` says so, and answers whether it is. */
export function offerBack(isOver = (consumed: boolean) => consumed): boolean {
  return handlers.toReversed().some((standing) => handlers.includes(standing) && isOver(standing.handler()));
}

/** One press of Back: the handlers first, else the router. */
export function pressBack(): void {
  if (!offerBack()) unconsumedPresses.emit();
}
