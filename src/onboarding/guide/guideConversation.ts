import type { DatabaseClient } from "@/repositories/client";
import { readGuide, readOnboardingDone, writeGuide, writeGuideSaid } from "@/shell/firstLaunch/preferences";

type Conversations = Pick<DatabaseClient["conversations"], "getConversation" | "createConversation">;

async function findOrCreate(conversations: Conversations): Promise<string> {
  const guide = readGuide();
  if (guide && !(readOnboardingDone() && guide.step === "done")) {
    // One that can't be read is as good as gone.
    const stored = await conversations.getConversation(guide.conversationId).catch(() => null);
    if (stored && stored.deletedAt === null) return stored.id;
  }
  const { id } = await conversations.createConversation({});
  writeGuide({ conversationId: id, step: "start" });
  writeGuideSaid([]);
  return id;
}

let running: Promise<string> | null = null;

/** The id of the conversation of an unfinished guide, or of a new one. Calls that overlap get the same. */
export function guideConversation(conversations: Conversations): Promise<string> {
  running ??= findOrCreate(conversations).finally(() => {
    running = null;
  });
  return running;
}
