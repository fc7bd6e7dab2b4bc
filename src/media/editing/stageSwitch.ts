import { developmentSetting } from "@/platform/developmentSettings";

/**
 * In a development build, the setting "on" puts the media stage in the place of the editors. Whoever loads
 * its code asks `__DEVELOPMENT_BUILD__` as well, so that the release doesn't hold it.
 */
export const mediaStageEnabled = (): boolean => developmentSetting("mediaStage") === "on";
