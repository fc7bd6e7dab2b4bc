import { createContext, use } from "react";
import type { Href, RouteConfig, RouteParams, Router } from "@/platform/routing/router";
import { createRouteModules, type RouteModules, type RouteTable } from "./routeModules";

export interface AppRouter extends Router {
  /** Loads the code of a screen ahead, so that opening it doesn't wait. */
  preload(href: Href): void;
}

export interface Navigation {
  router: AppRouter;
  modules: RouteModules;
}

/** Joins the route files to a router: `openBrowserRouter` in the app, `createRouter` in a test. */
export function createNavigation(table: RouteTable, open: (config: RouteConfig) => Router): Navigation {
  const modules = createRouteModules(table);
  const router = open({ names: Object.keys(table) });
  const preload = (href: Href) => {
    // Opening the screen tries again, and shows a failure then.
    modules.load(router.resolve(href).name).catch(() => {});
  };
  preload(router.state.getSnapshot().top.pathname);
  return { router: { ...router, preload }, modules };
}

/** Stands above the route stack and above everything else that navigates. */
export const NavigationContext = createContext<Navigation | null>(null);

export const RouteParamsContext = createContext<RouteParams>({});
export const ScreenFocusContext = createContext(true);

export function useNavigation(): Navigation {
  const navigation = use(NavigationContext);
  if (!navigation) throw new Error("the router is used outside NavigationContext");
  return navigation;
}

/** See `createScreenRouter`; null outside the stack of screens. */
export const ScreenRouterContext = createContext<AppRouter | null>(null);

/**
 * The router as one screen uses it: it leads on only while that screen is the top one. By the time of a late answer,
 * or of a second tap, the person may write elsewhere.
 */
export function createScreenRouter(router: AppRouter, screenKey: string): AppRouter {
  const fromTop =
    <Args extends unknown[]>(navigate: (...args: Args) => void) =>
    (...args: Args) => {
      if (router.state.getSnapshot().top.key === screenKey) navigate(...args);
    };
  return {
    ...router,
    push: fromTop(router.push),
    replace: fromTop(router.replace),
    back: fromTop(router.back),
    close: fromTop(router.close),
    setParams: fromTop(router.setParams),
  };
}

/** The router of the caller's screen. The same record for the life of that screen. */
export function useRouter(): AppRouter {
  const { router } = useNavigation();
  return use(ScreenRouterContext) ?? router;
}

/**
 * The parameters of the caller's own screen, also while that is covered or leaving. `Params` is the type
 * that the links to it are built from; an address entered by hand may lack any of them.
 */
export function useRouteParams<Params extends Record<string, string | undefined>>(): Readonly<
  Partial<Params>
> {
  return use(RouteParamsContext) as Partial<Params>;
}

/** Whether the caller's screen is the top one; true outside the stack. */
export function useIsFocused(): boolean {
  return use(ScreenFocusContext);
}
