import type { ReactNode } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { MentionTarget } from "@/message/MarkedText";
import { useRouter } from "@/shell/navigation/navigation";
import {
  MentionOpenContext,
  type MessageMenuSession,
  MessageMenuSessionContext,
  MessageUndoContext,
} from "../cell/contexts";
import { conversationHref } from "../shared/conversationHref";
import type { NavigateTo } from "./navigation/useTargetNavigation";

interface CellContextsProps {
  conversationId: string;
  canUndoRelations: boolean;
  menuSession: MessageMenuSession;
  navigateTo: NavigateTo;
  children: ReactNode;
}

/** What the screen tells every message in it, wherever that is drawn. */
export function CellContexts({
  conversationId,
  canUndoRelations,
  menuSession,
  navigateTo,
  children,
}: CellContextsProps) {
  const router = useRouter();
  const openMention = useLatestCallback((target: MentionTarget) => {
    if (target.conversationId === conversationId) navigateTo(target.messageId);
    else router.push(conversationHref(target.conversationId, target.messageId));
  });
  return (
    <MessageUndoContext value={{ relations: canUndoRelations, merge: false }}>
      <MentionOpenContext value={openMention}>
        <MessageMenuSessionContext value={menuSession}>{children}</MessageMenuSessionContext>
      </MentionOpenContext>
    </MessageUndoContext>
  );
}
