import { Storage } from "@/platform/storage/keyValue";

const DEVELOPMENT_SWITCH = "orvelline.development.mediaStage";

/**
 * In a development build, "on" under this key puts the media stage in the place of the editors. Whoever loads
 * its code asks `__DEVELOPMENT_BUILD__` as well, so that the release doesn't hold it.
 */
export const mediaStageEnabled = (): boolean =>
  __DEVELOPMENT_BUILD__ && Storage.getItemSync(DEVELOPMENT_SWITCH) === "on";
