import { createSignal } from "@/lib/listen";
import type { Store } from "@/lib/store";
import { HOME } from "@/platform/routing/routePaths";
import type { RouteEntry, Router, RouterState } from "@/platform/routing/router";
import { type RouteModule, type RouteModules, type ScreenAnimation, screenOptionsOf } from "./routeModules";

export interface StagedScreen {
  entry: RouteEntry;
  module: RouteModule;
}

export interface ScreenTransition {
  direction: "open" | "close";
  animation: ScreenAnimation;
  /** The screen that was on top. It stays in view until the transition has settled. */
  fromKey: string;
}

export interface StageState {
  /** The screens that are built, in the order in which they lie on each other. */
  screens: readonly StagedScreen[];
  /** The stack that is shown. It lags behind the router's while a module loads. */
  entries: readonly RouteEntry[];
  transition: ScreenTransition | null;
  loading: boolean;
  failure: { error: unknown } | null;
}

export interface Stage extends Store<StageState> {
  /** Ends the transition, unless another one has begun since. */
  settle(transition: ScreenTransition): void;
}

const EMPTY: StageState = { screens: [], entries: [], transition: null, loading: false, failure: null };

function transitionTo(shown: StageState, to: StagedScreen, alreadyShown: boolean): ScreenTransition | null {
  const from = shown.screens.find(({ entry }) => entry.key === shown.entries.at(-1)?.key);
  if (from?.entry.key === to.entry.key) return shown.transition;
  if (!from || alreadyShown) return null;
  // Every screen lies over the home, also one under which the home wasn't built, as after the intro.
  const closing = to.entry.name === HOME.name || shown.entries.some(({ key }) => key === to.entry.key);
  const animation = closing
    ? screenOptionsOf(from.module, from.entry.params).closeAnimation
    : screenOptionsOf(to.module, to.entry.params).animation;
  return animation === "none"
    ? null
    : { direction: closing ? "close" : "open", animation, fromKey: from.entry.key };
}

/** A screen is built when it first comes to the top. Built ones never change order: a moved element loses its scroll. */
function stage(
  shown: StageState,
  { entries, top, alreadyShown }: RouterState,
  module: RouteModule,
): StageState {
  const built = new Map(shown.screens.map((screen) => [screen.entry.key, screen]));
  const arriving = { entry: top, module };
  const transition = transitionTo(shown, arriving, alreadyShown);
  const beneath = entries.slice(0, -1).flatMap(({ key }) => built.get(key) ?? []);
  const leaves = transition && !entries.some(({ key }) => key === transition.fromKey);
  const leaving = leaves ? (built.get(transition.fromKey) ?? []) : [];
  const upper = transition?.direction === "close" ? [arriving, leaving] : [leaving, arriving];
  return { screens: [...beneath, ...upper.flat()], entries, transition, loading: false, failure: null };
}

/** Follows the router with the screens to draw. A screen arrives only once its module is there. */
export function createStage(router: Router, modules: RouteModules): Stage {
  let state = EMPTY;
  const set = (next: StageState) => {
    state = next;
    changes.emit();
  };

  function follow(): void {
    const wanted = router.state.getSnapshot();
    const module = modules.loaded(wanted.top.name);
    if (module) {
      set(stage(state, wanted, module));
      return;
    }
    set({ ...state, loading: true, failure: null });
    const stillWanted = () => router.state.getSnapshot() === wanted;
    modules.load(wanted.top.name).then(
      () => stillWanted() && follow(),
      (error: unknown) => stillWanted() && set({ ...state, loading: false, failure: { error } }),
    );
  }

  const changes = createSignal(() => {
    follow();
    return router.state.subscribe(follow);
  });

  return {
    subscribe: changes.subscribe,
    getSnapshot: () => state,
    settle(transition) {
      if (state.transition !== transition) return;
      const screens = state.screens.filter(({ entry }) => state.entries.some(({ key }) => key === entry.key));
      set({ ...state, screens, transition: null });
    },
  };
}
