/** The backgrounds of drawers, by the theme's mode. Drawers take the "android" entry. */
export const NATIVE_DRAWER_SURFACES = {
  light: { android: "#F7F7FB", ios: "#F7F7FB" },
  dark: { android: "#1C1C1E", ios: "#1C1C1E" },
} as const;

/** The stripes that the scroll-edge lab draws under a header. */
export const SCROLL_EDGE_DIAGNOSTIC_PALETTE = ["#C74430", "#DBA63A", "#347D68", "#427CC4"] as const;
