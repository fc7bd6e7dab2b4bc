import { conversationHref } from "@/conversation/shared/conversationHref";
import { updatesChannel } from "@/diagnostics/flags";
import type { IsCurrent } from "@/lib/generation";
import type { Router } from "@/platform/routing/router";
import type { ConversationListRepository } from "@/repositories/client";
import { firstChatRoute } from "@/shell/firstLaunch/firstChatRoute";
import {
  readFirstChatId,
  readGuide,
  readIntroReplay,
  readIntroSheetPending,
  readOnboardingDone,
  writeIntroReplay,
  writeIntroSheetPending,
  writeOnboardingDone,
} from "@/shell/firstLaunch/preferences";

type Navigator = Pick<Router, "push" | "replace">;

const isStaging = () => updatesChannel() === "preview";

/** Whether a start is sure to stay on the home, without asking the database. */
export function firstLaunchIsOver(): boolean {
  return readOnboardingDone() || isStaging();
}

/** Serves a request to see the intro again, and forgets it, so that the next start doesn't serve it too. */
export function replayIntro(router: Navigator): void {
  writeIntroReplay(false);
  router.push({ pathname: "/intro", params: { replay: "1" } });
}

/** Leaving the intro's sheet, in whichever way, ends the first launch. */
export function finishIntroSheet(): void {
  writeOnboardingDone(true);
  writeIntroSheetPending(false);
  writeIntroReplay(false);
}

/** What the home's route draws: the home, the intro's sheet over it, or nothing where the start is elsewhere. */
export type StartView = "home" | "sheet" | "nothing";

/** Sends a start on to where the first launch stands. */
export async function routeStart(
  repository: ConversationListRepository,
  router: Navigator,
  isCurrent: IsCurrent,
): Promise<StartView> {
  const done = readOnboardingDone();
  const stored = {
    done,
    staging: isStaging(),
    guide: !done && readGuide() !== null,
    sheet: readIntroSheetPending(),
    chatId: readFirstChatId(),
  };
  const decided = Object.values(stored).some(Boolean);
  const rows = await (decided
    ? []
    : repository.listConversations({ includeArchived: true }).catch(() => null));
  if (!rows || !isCurrent()) return "home";

  if (readIntroReplay()) {
    replayIntro(router);
    return "home";
  }
  const route = firstChatRoute({ ...stored, conversationCount: rows.length });
  if (route === "home" && rows.length > 0) writeOnboardingDone(true);
  if (route === "home" || route === "sheet") return route;

  if (route === "intro") router.replace("/intro");
  else router.replace(stored.guide || !stored.chatId ? "/onboarding" : conversationHref(stored.chatId));
  return "nothing";
}
