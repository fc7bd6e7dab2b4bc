import type { RouteModule, RouteTable } from "@/shell/navigation/routeModules";

const screens = import.meta.glob<RouteModule>([
  "./**/*.tsx",
  "!./_layout.tsx",
  "!./__diagnostics/design.tsx",
  "!./**/*.test.tsx",
]);

/** Every screen by the name of its file; each is loaded when it is first needed. */
export const routeTable: RouteTable = {
  ...Object.fromEntries(
    Object.entries(screens).map(([file, load]) => [file.slice("./".length, -".tsx".length), load]),
  ),
  ...(__DEVELOPMENT_BUILD__ ? { "__diagnostics/design": () => import("./__diagnostics/design") } : {}),
};
