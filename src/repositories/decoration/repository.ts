import type { RepositoryContext } from "../context";
import { createChromeFeatures } from "./chrome";
import { createMentionFeatures } from "./mentions";
import { createTagFeatures } from "./tags";

export type PlanFeatures = ReturnType<typeof createPlanFeatures>;

/** What decorates conversations and messages beyond their text: background, avatar, tags and mentions. */
export function createPlanFeatures(ctx: RepositoryContext) {
  return { ...createChromeFeatures(ctx), ...createTagFeatures(ctx), ...createMentionFeatures(ctx) };
}
