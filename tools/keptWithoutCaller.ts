// Kept without a caller: these belong to their module's interface, though the app doesn't use them today.
// `knip` counts this list as their user. Whatever else nothing uses fails `npm test`.

export { getComposerRestingHeight } from "@/composer/inputHeights";
export { feelError } from "@/design/haptics";
export { useComposerGrowing } from "@/design/motion/composerGrowth";
export { pressedFill } from "@/design/press";
export { elevationShadow, etchedBorder, insetFieldStyle, materialFinish } from "@/design/theme/finish";
export { SEARCH_MEDIA_SCOPES } from "@/domain";
export { assetThumbUri } from "@/media/files/thumbnails";
export { useLinkPreview } from "@/media/links/useLinkPreview";
export { headingFontSizes } from "@/message/markStyle";
export { withAssets } from "@/repositories/assets/attachments";

// Only tests call these.

export { animateBarPart } from "@/design/motion/layoutMotion";
export { reorderShifts } from "@/design/motion/listChange";
export { pressedMorph } from "@/design/press";
export {
  EXPECTED_BASELINE_10_RUNTIME,
  EXPECTED_BASELINE_11_RUNTIME,
  EXPECTED_BASELINE_13_RUNTIME,
  EXPECTED_BASELINE_14_RUNTIME,
} from "@/diagnostics/labGate";
export { firstGrapheme, headingLabel, normalizeCustomColor } from "@/domain";
export { ComposerNativeLab } from "@/labs/composer/ComposerNativeLab";
export { ThoughtFocusComposerLab } from "@/labs/thoughtFocus/ThoughtFocusComposerLab";
export { centeredCrop } from "@/media/editing/imageEdits";
export { xToMs } from "@/media/editing/video/trimRange";
export { ProfileSidebarButton } from "@/profile/drawer/ProfileSidebarButton";
export { NoCallout } from "@/surfaces/callouts/useCallout";
export { supportsEarlyChoose, supportsNativeContextMenu } from "@/surfaces/preview/messageActionsModule";
