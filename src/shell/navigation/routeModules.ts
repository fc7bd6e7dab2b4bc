import type { ComponentType } from "react";
import { together } from "@/lib/listen";
import { beginInteraction } from "@/platform/idle";
import { whenLoaded } from "@/platform/lazyCode";
import type { RouteParams } from "@/platform/routing/router";
import { systemTimers } from "@/platform/timers";

/** "default" comes from the side, "modal" from below. */
export type ScreenAnimation = "default" | "modal" | "none";

export interface ScreenOptions {
  animation?: ScreenAnimation;
  /** How the screen leaves, when that isn't the way it came. */
  closeAnimation?: ScreenAnimation;
}

/** What a route file exports. */
export interface RouteModule {
  default: ComponentType;
  screenOptions?: ScreenOptions | ((params: RouteParams) => ScreenOptions);
}

/** From the name of a route file, such as "conversation/[id]", to the loading of its module. */
export type RouteTable = Readonly<Record<string, () => Promise<RouteModule>>>;

export interface RouteModules {
  loaded(name: string): RouteModule | undefined;
  /** Loads a module once; after a failure the next call tries again. */
  load(name: string): Promise<RouteModule>;
}

/** For a file that never comes. */
const LONGEST_HOLD_MS = 10_000;

export function createRouteModules(table: RouteTable): RouteModules {
  const modules = new Map<string, RouteModule>();
  const loads = new Map<string, Promise<RouteModule>>();

  async function fetchModule(name: string): Promise<RouteModule> {
    const load = table[name];
    if (!load) throw new RangeError(`there is no route file "${name}"`);
    const module = await whenLoaded(load());
    modules.set(name, module);
    return module;
  }

  return {
    loaded: (name) => modules.get(name),
    load(name) {
      const running = loads.get(name);
      if (running) return running;
      const started = fetchModule(name);
      loads.set(name, started);
      // On a slow line the screen would share it with all that waits for an idle browser.
      const endInteraction = beginInteraction();
      const endHold = together(endInteraction, systemTimers.after(LONGEST_HOLD_MS, endInteraction));
      started.catch(() => loads.delete(name)).then(endHold);
      return started;
    },
  };
}

export function screenOptionsOf(module: RouteModule, params: RouteParams): Required<ScreenOptions> {
  const given =
    typeof module.screenOptions === "function" ? module.screenOptions(params) : module.screenOptions;
  const animation = given?.animation ?? "default";
  return { animation, closeAnimation: given?.closeAnimation ?? animation };
}
