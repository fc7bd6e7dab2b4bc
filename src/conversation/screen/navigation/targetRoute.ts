import type { FocusKind } from "@/drafts/types";
import type { ConversationTarget, TimelinePlacement, UnavailableTargetReason } from "@/repositories/client";
import { type ConversationPresentation, isBasePresentation } from "../presentation";
import type { PresentationAction } from "../presentationReducer";

/** How a message is reached. */
export type TargetRoute =
  | { kind: "unavailable"; reason: UnavailableTargetReason }
  | { kind: "elsewhere"; conversationId: string }
  | { kind: "focus"; open: PresentationAction }
  /**
   * `inPlace`: a row that is loaded already needs only a scroll.
   * `combinedInto`: the message is shown among the originals of that one.
   */
  | { kind: "timeline"; messageId: string; inPlace: boolean; combinedInto?: string };

interface CurrentScreen {
  conversationId: string;
  presentation: ConversationPresentation;
  relationsOn: boolean;
}

/** The view in which an answer to the message was begun. */
function openDraft(messageId: string, placement: TimelinePlacement, draft: FocusKind): PresentationAction {
  if (draft === "continue")
    return { type: "open-continue-focus", currentId: messageId, branches: true, intent: "browse" };
  const path = placement.kind === "reply-child" ? [...placement.replyPath, messageId] : undefined;
  return { type: "open-reply-focus", originId: messageId, path, intent: "browse" };
}

/**
 * Without a resolution the message is taken for a row of this timeline, which reports when it has none. With a draft
 * the view of that answer opens.
 */
export function routeToTarget(
  messageId: string,
  target: ConversationTarget | null,
  { conversationId, presentation, relationsOn }: CurrentScreen,
  draft?: FocusKind,
): TargetRoute {
  const row: TargetRoute = { kind: "timeline", messageId, inPlace: presentation.kind === "timeline" };
  if (!target) return row;
  if (target.status === "unavailable") return { kind: "unavailable", reason: target.reason };
  if (target.conversationId !== conversationId)
    return { kind: "elsewhere", conversationId: target.conversationId };

  const { placement } = target;
  if (draft && relationsOn && isBasePresentation(presentation))
    return { kind: "focus", open: openDraft(messageId, placement, draft) };
  if (placement.kind === "merge-source")
    return { ...row, inPlace: false, combinedInto: placement.destinationMessageId };
  if (placement.kind === "timeline" || !relationsOn) return row;
  // No focus opens under an edit or an expanded composer, so the row that carries the message is shown.
  if (!isBasePresentation(presentation))
    return { ...row, messageId: target.timelineAnchorMessageId ?? messageId };

  const landing = { intent: "browse", highlightId: messageId } as const;
  return {
    kind: "focus",
    open:
      placement.kind === "reply-child"
        ? {
            type: "open-reply-focus",
            originId: placement.focusOriginMessageId,
            path: placement.replyPath,
            ...landing,
          }
        : {
            type: "open-continue-focus",
            // Its row is the latest step, also where that lies beyond the placement's reach.
            currentId: target.timelineAnchorMessageId ?? placement.focusCurrentMessageId,
            ...landing,
          },
  };
}
