/*
 * Hands the screen's shared state down to its messages through nested contexts: actions, marks,
 * the opening of mentions, the menu session, and the highlighted and lifted messages. Most values
 * pass through from the screen as they are; the marks and the mention handler are made here.
 */
import type { ReactNode } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStoreOf } from "@/lib/useStoreOf";
import type { MentionTarget } from "@/message/MarkedText";
import type { MarkedMessage } from "@/repositories/client";
import { useRouter } from "@/shell/navigation/navigation";
import {
  LiftedMessageContext,
  MentionOpenContext,
  MergeHighlightContext,
  MessageActionsContext,
  MessageMarksContext,
  MessageMenuSessionContext,
} from "../cell/contexts";
import { conversationHref } from "../shared/conversationHref";
import type { ScreenProps } from "./useConversationScreen";

/**
 * A set lets a message look itself up by id without walking the list.
 */
const idsOf = (list: readonly MarkedMessage[]) => new Set(list.map(({ messageId }) => messageId));

/** What every message in the screen gets from it, wherever the message is drawn. */
export function CellContexts({ screen, children }: ScreenProps & { children: ReactNode }) {
  const router = useRouter();
  // New sets are built at each draw, so the context gets what useStoreOf makes of them instead of
  // the sets themselves.
  const marks = useStoreOf({ favorites: idsOf(screen.marks.favorites), pins: idsOf(screen.marks.pins) });
  const openMention = useLatestCallback((target: MentionTarget) => {
    // A mention within this conversation moves the open screen to the message. One of another
    // conversation pushes that conversation's route, so Back can return here.
    if (target.conversationId === screen.conversationId) screen.targets.navigateTo(target.messageId);
    else router.push(conversationHref(target.conversationId, target.messageId));
  });
  return (
    <MessageActionsContext value={screen.actions.host}>
      <MessageMarksContext value={marks}>
        <MentionOpenContext value={openMention}>
          <MessageMenuSessionContext value={screen.menuSession}>
            <MergeHighlightContext value={screen.provenance.highlight}>
              <LiftedMessageContext value={screen.provenance.lifted}>{children}</LiftedMessageContext>
            </MergeHighlightContext>
          </MessageMenuSessionContext>
        </MentionOpenContext>
      </MessageMarksContext>
    </MessageActionsContext>
  );
}
