import { Storage } from "./storage/keyValue";

export type DevelopmentSetting = "channel" | "runtimeVersion" | "timelineBenchmark" | "field" | "mediaStage";

/** What a developer has stored under "orvelline.development.<name>". A release never looks: it answers null. */
export function developmentSetting(name: DevelopmentSetting): string | null {
  return __DEVELOPMENT_BUILD__ ? Storage.getItemSync(`orvelline.development.${name}`) : null;
}

/** While it is on, the app leaves the notebook, its attachments, its folder copy and its journal of drafts alone. */
export const timelineBenchmarkEnabled = developmentSetting("timelineBenchmark") === "1";
