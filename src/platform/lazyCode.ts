import { createSignal } from "@/lib/listen";
import { runAfterInteractions } from "./idle";

/** A part of the app didn't arrive: the server is out of reach, and the browser keeps no copy yet. */
export class CodeUnavailableError extends Error {
  override name = "CodeUnavailableError";
  constructor(cause: unknown) {
    super("a part of the app couldn't be loaded", { cause });
  }
}

/** Gives a failed load one name. Every browser, and the bundler, words it in its own way. */
export function whenLoaded<Code>(loading: Promise<Code>): Promise<Code> {
  return loading.catch((cause: unknown) => Promise.reject(new CodeUnavailableError(cause)));
}

/** Tells of a part that somebody asked for and that didn't arrive, with the error of its load. */
export const missingCode = createSignal<unknown>();

/**
 * Fetches the code of some background work when the browser has time, and starts the work. Returns a function
 * that ends it, or keeps it from starting.
 */
export function startWhenIdle<Code>(
  load: () => Promise<Code>,
  start: (code: Code) => () => void,
  onFailure: (error: unknown) => void,
): () => void {
  let stop: (() => void) | null = runAfterInteractions(() =>
    load().then((code) => {
      stop &&= start(code);
    }, onFailure),
  );
  return () => {
    stop?.();
    stop = null;
  };
}

/** Whether the page itself could be loaded anew: from the server, or from the copy that works offline. */
export const isPageAvailable = (): Promise<boolean> =>
  fetch("/", { cache: "no-store" }).then(
    ({ ok }) => ok,
    () => false,
  );

/** By name, because the worker's errors reach the page without their class. */
export const isCodeUnavailable = (error: unknown): boolean =>
  error instanceof Error && error.name === "CodeUnavailableError";
