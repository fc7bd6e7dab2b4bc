/*
 * Holds the light and the dark value of each colour role. The light record is the source of the
 * role names and the dark one is typed by them, so a role missing there fails type checking. The
 * theme test counts the keys and compares them in order, so a new role goes to the same place in
 * both records and raises the count there.
 */
import { palette } from "./tokens";

interface Surfaces {
  surface: string;
  surfaceElevated: string;
}

/**
 * The container roles are aliases within a mode: the low one equals the elevated surface, the
 * other the surface itself.
 */
function surfaceRoles({ surface, surfaceElevated }: Surfaces) {
  return { surface, surfaceElevated, surfaceContainerLow: surfaceElevated, surfaceContainer: surface };
}

/**
 * Stands outside the record because `viewerBar` reads `surface` again, and an object literal can't
 * refer to its own entries.
 */
const lightSurfaces = { surface: "#EFE9DF", surfaceElevated: "#FBF8F0" };
/**
 * In the dark record, `spatialBackdrop` and `bubbleResource` repeat these two values as literals
 * and don't follow a change here.
 */
const darkSurfaces = { surface: "#211E1B", surfaceElevated: "#302B28" };

// Only #RRGGBB and rgba(R, G, B, A) may stand here, because the colour functions parse them.
// `fieldInset` is the one exception: a list of shadows.
export const lightColors = {
  background: palette.paper,
  ...surfaceRoles(lightSurfaces),
  spatialBackdrop: "#B4AEA5",
  fieldFill: "rgba(52, 36, 20, 0.10)",
  fieldInset: "inset 0 2px 5px rgba(52, 36, 20, 0.28), inset 0 -1px 0 rgba(255, 255, 255, 0.55)",
  glassPlate: "rgba(249, 245, 240, 0.62)",
  bubbleLightOwn: "#7A130B",
  bubbleLightOther: "#B3A58D",
  bubbleRim: "rgba(255, 243, 232, 0.55)",
  surfacePressed: "#E5DACD",
  textPrimary: palette.ink,
  textSecondary: "#625D57",
  textOnAccent: "#FFFFFF",
  textOnBubbleOwn: palette.white,
  textOnBubbleOwnSecondary: palette.white,
  accent: palette.interfaceRed,
  accentFill: palette.interfaceRed,
  accentSoft: "#F5DBD4",
  accentText: "#922016",
  danger: "#B9231A",
  separator: "#D8CFC3",
  border: "#8C8278",
  scrim: "rgba(0, 0, 0, 0.34)",
  shadow: "rgba(0, 0, 0, 0.18)",
  bubblePrimary: palette.interfaceRed,
  bubbleSecondary: "#E8DFD0",
  bubbleResource: "#E8DFD0",
  bubblePreview: "#E0D6C4",
  bubbleControlOverlay: "rgba(0, 0, 0, 0.18)",
  markerFill: "#FFE566",
  markerText: "#1D1700",
  mentionFill: "#A6E8A0",
  mentionText: "#10240F",
  highlight: palette.interfaceRed,
  marker: "#FFE66B",
  onMarker: "#2A2200",
  tintPin: "#B45309",
  tintPinSoft: "rgba(180, 83, 9, 0.14)",
  tintFavorite: "#A16207",
  tintFavoriteSoft: "rgba(161, 98, 7, 0.14)",
  tintMedia: "#4D7C0F",
  tintMediaSoft: "rgba(77, 124, 15, 0.14)",
  tintInfo: "#B8506A",
  tintInfoSoft: "rgba(184, 80, 106, 0.14)",
  tintAction: "#A33A7F",
  cameraBackdrop: "#000000",
  cameraControlFill: "rgba(0, 0, 0, 0.5)",
  cameraControlText: "#FFFFFF",
  viewerBar: lightSurfaces.surface,
  viewerStage: palette.paper,
};

export type ColorRole = keyof typeof lightColors;
/**
 * Plain strings rather than `typeof lightColors`, whose palette entries have literal types:
 * `background` would accept nothing but "#F7F2E8", which the dark record doesn't hold.
 */
export type ThemeColors = Readonly<Record<ColorRole, string>>;

/**
 * `accentFill` can't equal `accent` here: the contrast test wants 4.5 for the white
 * `textOnAccent`, which reaches only about 2.6 on #FF7669. In both records the four translucent
 * tint roles repeat the channels of their tint by hand, as rgba(255, 160, 90, 0.18) does those of
 * #FFA05A, so change them together.
 */
export const darkColors: ThemeColors = {
  background: palette.ink,
  ...surfaceRoles(darkSurfaces),
  spatialBackdrop: "#211E1B",
  fieldFill: "rgba(255, 255, 255, 0.12)",
  fieldInset: "inset 0 2px 6px rgba(0, 0, 0, 0.65), inset 0 -1px 0 rgba(255, 255, 255, 0.08)",
  glassPlate: "rgba(48, 43, 40, 0.72)",
  bubbleLightOwn: "#E0674F",
  bubbleLightOther: "#5E564E",
  bubbleRim: "rgba(255, 228, 218, 0.40)",
  surfacePressed: "#3B3530",
  textPrimary: palette.white,
  textSecondary: "#C4BBB1",
  textOnAccent: "#FFFFFF",
  textOnBubbleOwn: palette.white,
  textOnBubbleOwnSecondary: palette.white,
  accent: "#FF7669",
  accentFill: "#B9231A",
  accentSoft: "#482923",
  accentText: "#FFB0A6",
  danger: "#FF7669",
  separator: "#514A44",
  border: "#9C9085",
  scrim: "rgba(0, 0, 0, 0.62)",
  shadow: "rgba(0, 0, 0, 0.5)",
  bubblePrimary: "#B9231A",
  bubbleSecondary: "#292521",
  bubbleResource: "#302B28",
  bubblePreview: "#3A3430",
  bubbleControlOverlay: "rgba(0, 0, 0, 0.18)",
  markerFill: "#F2D54A",
  markerText: "#1D1700",
  mentionFill: "#9BE59B",
  mentionText: "#10240F",
  highlight: "#FF7669",
  marker: "#E8C93A",
  onMarker: "#1F1A00",
  tintPin: "#FFA05A",
  tintPinSoft: "rgba(255, 160, 90, 0.18)",
  tintFavorite: "#F2CA52",
  tintFavoriteSoft: "rgba(242, 202, 82, 0.18)",
  tintMedia: "#A3D44F",
  tintMediaSoft: "rgba(163, 212, 79, 0.18)",
  tintInfo: "#F08CA0",
  tintInfoSoft: "rgba(240, 140, 160, 0.18)",
  tintAction: "#E08BC4",
  cameraBackdrop: "#000000",
  cameraControlFill: "rgba(0, 0, 0, 0.5)",
  cameraControlText: "#FFFFFF",
  viewerBar: darkSurfaces.surface,
  viewerStage: palette.ink,
};
