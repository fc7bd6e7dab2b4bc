import { useState } from "react";
import type { RelationRepository } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MessageCell } from "../../cell/MessageCell";
import { ContinueFocus } from "../../focus/ContinueFocus";
import { ReplyFocus } from "../../focus/ReplyFocus";
import { UnavailableOrigin } from "../../focus/UnavailableOrigin";
import { useFocusPreview } from "../../focus/useFocusPreview";
import type { ScreenActions } from "../actions/useScreenActions";
import type { NavigateTo } from "../navigation/useTargetNavigation";
import { type FocusPresentation, focusHasParent } from "../presentation";
import type { ConversationScreenProps } from "../screenProps";
import type { PresentationCommands } from "../usePresentation";

interface FocusViewProps extends Pick<ScreenActions, "onAction" | "onLongPress"> {
  screen: ConversationScreenProps;
  relations: RelationRepository;
  focus: FocusPresentation;
  commands: PresentationCommands;
  canModify: boolean;
  navigateTo: NavigateTo;
}

/** Counts the highlights. A list scrolls to one only as it opens, so each needs a view of its own. */
function useLandingCount(highlightId: string | null): number {
  const [last, setLast] = useState({ highlightId, count: 0 });
  if (last.highlightId !== highlightId) setLast({ highlightId, count: last.count + (highlightId ? 1 : 0) });
  return last.count;
}

/** The view of one focus, with the preview of its first message for the header. */
export function FocusView({
  screen: { conversationId, localUserId, events, messageRepository },
  relations,
  focus,
  commands: { dispatch, goBack, closeFocus, openReplies },
  canModify,
  onAction,
  onLongPress,
  navigateTo,
}: FocusViewProps) {
  const { strings } = useAppLanguage();
  const continues = focus.kind === "continue-focus";
  const [leadId, setLeadId] = useState<string | null>(null);
  if (!continues && leadId !== null) setLeadId(null);
  const landing = useLandingCount(focus.highlightId);

  const previewId = (continues && !focus.returnTo && leadId) || focus.previewMessageId;
  const previewed = useFocusPreview(previewId, messageRepository, events, localUserId);
  const preview =
    previewed === "loading" ? null : previewed === null ? (
      <UnavailableOrigin />
    ) : (
      <MessageCell
        message={previewed}
        focusPreview
        derivedPanel={Boolean(previewed.merge)}
        showQuote={false}
        showContinuationQuote={false}
        showTail={!continues}
        attachedReplyCount={0}
        accessibilityPrefix={`${strings.original} ${strings.message}: `}
        canModify={canModify}
        onAction={onAction}
      />
    );

  const onGone = () => dispatch({ type: "focus-gone" });
  const onHighlightEnd = () => dispatch({ type: "highlight-consumed" });
  const shared = {
    conversationId,
    localUserId,
    events,
    relations,
    preview,
    highlightId: focus.highlightId,
    canModify,
    onAction,
    onLongPress,
    onBack: goBack,
    onClose: closeFocus,
    onGone,
    onHighlightEnd,
    onOpenReplies: openReplies,
  };

  if (focus.kind === "continue-focus") {
    return (
      <ContinueFocus
        key={landing}
        {...shared}
        currentId={focus.currentId}
        hasParent={focusHasParent(focus)}
        onLeadChange={setLeadId}
      />
    );
  }
  return (
    <ReplyFocus
      key={`${focus.replyTargetId} ${landing}`}
      {...shared}
      originMessageId={focus.replyTargetId}
      parentKind={focus.stack.length > 1 ? "reply" : focus.returnTo && "continue"}
      anchorId={focus.anchorId}
      onOpenOrigin={navigateTo}
    />
  );
}
