import { conversationHref } from "@/conversation/shared/conversationHref";
import type { Href } from "@/platform/routing/router";
import type { DatabaseClient } from "@/repositories/client";
import {
  readStorageMode,
  writeFirstChatId,
  writeOnboardingDone,
  writeStorageMode,
} from "@/shell/firstLaunch/preferences";

/** Ends the first launch in a new, empty conversation, or on the home when none can be made. Never rejects. */
export async function finishIntro(
  conversations: Pick<DatabaseClient["conversations"], "createConversation">,
  replaceRoute: (href: Href) => void,
  { skip }: { skip: boolean },
): Promise<void> {
  if (skip && readStorageMode() !== "local") writeStorageMode("undecided");
  writeOnboardingDone(true);
  try {
    const { id } = await conversations.createConversation({});
    writeFirstChatId(id);
    replaceRoute(conversationHref(id));
  } catch {
    replaceRoute("/");
  }
}
