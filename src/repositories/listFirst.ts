import { systemTimers } from "@/platform/timers";
import type { ConversationListRepository } from "./conversations/conversationList";

function waitingFor<Members extends object>(ready: () => Promise<void>, members: Members): Members {
  const entries = Object.entries(members).map(([name, member]) => [
    name,
    typeof member === "function"
      ? (...args: unknown[]) => ready().then(() => member(...args))
      : waitingFor(ready, member),
  ]);
  return Object.fromEntries(entries);
}

/**
 * The same members, of which only the home's list is served before `prepare` has succeeded: a start waits for
 * that read alone. A failed `prepare` fails the call, and the next call tries it again.
 */
export function withListFirst<Members extends { conversationList: ConversationListRepository }>(
  members: Members,
  prepare: () => Promise<void>,
): Members {
  let prepared: Promise<void> | null = null;
  const ready = () => {
    prepared ??= prepare().catch((error: unknown) => {
      prepared = null;
      throw error;
    });
    return prepared;
  };
  const waiting = waitingFor(ready, members);
  const listConversations: ConversationListRepository["listConversations"] = (options) => {
    if (prepared) return waiting.conversationList.listConversations(options);
    // While the page draws the rows. The call that needs it reports a failure.
    systemTimers.after(0, () => ready().catch(() => {}));
    return members.conversationList.listConversations(options);
  };
  return { ...waiting, conversationList: { ...waiting.conversationList, listConversations } };
}
