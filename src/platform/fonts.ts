import { createStore, type Store } from "@/lib/store";

/** One file of a font: the letters that it covers and the weights that it stands for. */
export interface FontSource {
  readonly url: string;
  readonly unicodeRange: string;
  readonly weight: string;
}

export type FontState = "loading" | "loaded" | "failed";

const states = createStore<ReadonlyMap<string, FontState>>(new Map());

/** The state of every font that was asked for, by load name. */
export const fontStates: Store<ReadonlyMap<string, FontState>> = states;

function setState(name: string, state: FontState): void {
  states.set(new Map(states.getSnapshot()).set(name, state));
}

async function register(name: string, sources: readonly FontSource[]): Promise<void> {
  for (const { url, unicodeRange, weight } of sources) {
    document.fonts.add(new FontFace(name, `url("${url}")`, { unicodeRange, weight, display: "swap" }));
  }
  // This fetches the Latin letters; the browser fetches another script's file when a text first needs it.
  await document.fonts.load(`1em "${name}"`, "a");
}

/** Loads a font under a family name, once; it stays registered for the life of the page. */
export function loadFont(name: string, sources: readonly FontSource[]): void {
  if (states.getSnapshot().has(name)) return;
  setState(name, "loading");
  register(name, sources).then(
    () => setState(name, "loaded"),
    () => setState(name, "failed"),
  );
}
