import type { ReactNode } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { MentionTarget } from "@/message/MarkedText";
import { useRouter } from "@/shell/navigation/navigation";
import { MentionOpenContext, MessageActionsContext, MessageMenuSessionContext } from "../cell/contexts";
import { conversationHref } from "../shared/conversationHref";
import type { ScreenProps } from "./useConversationScreen";

/** What the screen tells every message in it, wherever that is drawn. */
export function CellContexts({ screen, children }: ScreenProps & { children: ReactNode }) {
  const router = useRouter();
  const openMention = useLatestCallback((target: MentionTarget) => {
    if (target.conversationId === screen.conversationId) screen.targets.navigateTo(target.messageId);
    else router.push(conversationHref(target.conversationId, target.messageId));
  });
  return (
    <MessageActionsContext value={screen.actions.host}>
      <MentionOpenContext value={openMention}>
        <MessageMenuSessionContext value={screen.menuSession}>{children}</MessageMenuSessionContext>
      </MentionOpenContext>
    </MessageActionsContext>
  );
}
