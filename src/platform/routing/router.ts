import { createStore, type Store } from "@/lib/store";
import { HOME, type Href, type Route, type RouteConfig, resolveRoute } from "./routePaths";

export type { Href, Route, RouteConfig, RouteParams } from "./routePaths";

export interface RouteEntry extends Route {
  /** The same for as long as the screen is in the stack, and never another screen's. */
  key: string;
}

export interface RouterState {
  /** The stack, the bottom first. Never empty. */
  entries: readonly RouteEntry[];
  top: RouteEntry;
  /** The browser has shown this change itself (its back swipe), so it must not be animated again. */
  alreadyShown: boolean;
}

/** Every operation takes effect at once; the browser's history follows. */
export interface Router {
  state: Store<RouterState>;
  resolve(href: Href): Route;
  push(href: Href): void;
  /** Puts a new screen in place of the top one. */
  replace(href: Href): void;
  /** Closes the top screen, unless it is the only one. */
  back(): void;
  /** Closes that many screens at once; the bottom one always stays. */
  close(count: number): void;
  canGoBack(): boolean;
  /** Changes parameters of the top screen, which stays mounted; undefined removes one. */
  setParams(params: Readonly<Record<string, string | undefined>>): void;
}

export interface RestorableRouter extends Router {
  /** For the history alone: takes over the stack that the person travelled to. */
  restore(entries: readonly RouteEntry[], alreadyShown: boolean): void;
}

/** The history keeps the keys over a reload, after which a counter would give them again. */
const newEntry = (route: Route): RouteEntry => ({
  ...route,
  key: Math.random().toString(36).slice(2),
});

/** Whoever starts deep inside finds the home beneath. */
function withHomeBeneath(entries: readonly RouteEntry[]): readonly RouteEntry[] {
  return entries[0]?.name === HOME.name ? entries : [newEntry(HOME), ...entries];
}

function stateOf(entries: readonly RouteEntry[], alreadyShown: boolean): RouterState {
  const top = entries.at(-1);
  if (!top) throw new RangeError("the stack of screens can't be empty");
  return { entries, top, alreadyShown };
}

/** A stack of screens in memory, from a path or from the entries of an earlier visit. See `openBrowserRouter`. */
export function createRouter(
  config: RouteConfig,
  start: string | readonly RouteEntry[] = "/",
): RestorableRouter {
  const resolve = (href: Href) => resolveRoute(config, href);
  const first = typeof start === "string" ? [newEntry(resolve(start))] : start;
  const state = createStore(stateOf(withHomeBeneath(first), false));
  const entries = () => state.getSnapshot().entries;
  const set = (next: readonly RouteEntry[], alreadyShown = false) => state.set(stateOf(next, alreadyShown));

  function close(count: number): void {
    const kept = Math.max(entries().length - Math.trunc(count), 1);
    if (kept < entries().length) set(entries().slice(0, kept));
  }

  return {
    state,
    resolve,
    push: (href) => set([...entries(), newEntry(resolve(href))]),
    replace(href) {
      const route = resolve(href);
      const beneath = entries().slice(0, -1);
      // A second home on top of the first would make Back seem to do nothing.
      const returnsHome = route.name === HOME.name && beneath.at(-1)?.name === HOME.name;
      const home = returnsHome ? beneath.pop() : undefined;
      set([...beneath, home ? { ...route, key: home.key } : newEntry(route)]);
    },
    back: () => close(1),
    close,
    canGoBack: () => entries().length > 1,
    setParams(params) {
      const { top } = state.getSnapshot();
      const route = resolve({
        pathname: `/${top.name}`.replace(/index$/, ""),
        params: { ...top.params, ...params },
      });
      set([
        ...entries().slice(0, -1),
        route.name === top.name ? { ...route, key: top.key } : newEntry(route),
      ]);
    },
    restore: set,
  };
}
