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

/** Sends a start on to where the first launch stands. Answers whether the home stays in the stack. */
export async function routeStart(
  repository: ConversationListRepository,
  router: Navigator,
  isCurrent: IsCurrent,
): Promise<boolean> {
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
  if (!rows || !isCurrent()) return true;

  if (readIntroReplay()) {
    replayIntro(router);
    return true;
  }
  const route = firstChatRoute({ ...stored, conversationCount: rows.length });
  if (route === "intro") {
    router.replace("/intro");
    return false;
  }
  if (route === "chat" && !stored.guide && stored.chatId) {
    router.replace(conversationHref(stored.chatId));
    return false;
  }
  if (rows.length > 0) writeOnboardingDone(true);
  return true;
}
