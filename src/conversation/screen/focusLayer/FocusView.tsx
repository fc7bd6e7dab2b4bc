/*
 * Draws the focus that a conversation is in, as a continue focus or a reply focus, and hands it a
 * preview of a message. The outer component supplies the message actions for everything beneath
 * it. The inner one picks the preview, gathers the props that both kinds share, and turns their
 * events into dispatched commands or a new message for the draft session to continue from. A lead
 * reported by the continue focus flows back into the choice of preview.
 */
import { useState } from "react";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useComposerDraftStore } from "@/shell/DatabaseProvider";
import { useWebTexts } from "@/strings/useAppLanguage";
import { focusTexts } from "@/strings/web/focus";
import { MessageActionsContext } from "../../cell/contexts";
import { MessageCell } from "../../cell/MessageCell";
import { ContinueFocus } from "../../focus/ContinueFocus";
import { ReplyFocus } from "../../focus/ReplyFocus";
import { UnavailableOrigin } from "../../focus/UnavailableOrigin";
import { useFocusPreview } from "../../focus/useFocusPreview";
import { type FocusPresentation, focusHasParent } from "../presentation";
import type { ScreenProps } from "../useConversationScreen";

interface FocusViewProps extends ScreenProps {
  focus: FocusPresentation;
}

/** Counts the highlights. A list scrolls to one only as it opens, so each needs a view of its own. */
function useLandingCount(highlightId: string | null): number {
  const [last, setLast] = useState({ highlightId, count: 0 });
  // Setting state during render makes React start over before a child sees the old count. A change
  // to null keeps the count, so using up a highlight doesn't rebuild the view: "a", null, "a"
  // gives 0, 0, 1.
  if (last.highlightId !== highlightId) setLast({ highlightId, count: last.count + (highlightId ? 1 : 0) });
  return last.count;
}

/** The view of one focus, with the preview of its first message for the header. */
function FocusContent({ screen, focus }: FocusViewProps) {
  const { conversationId } = screen;
  const { dispatch, goBack, closeFocus } = screen.commands;
  const session = useComposerDraftStore().session(conversationId);
  const { original } = useWebTexts(focusTexts);
  const continues = focus.kind === "continue-focus";
  const [leadId, setLeadId] = useState<string | null>(null);
  // Otherwise a lead from an earlier continue focus would return as the preview of a later one.
  if (!continues && leadId !== null) setLeadId(null);
  useChangeCauses({ continueLeadId: leadId });
  const landing = useLandingCount(focus.highlightId);

  // The lead wins only in a continue focus with no `returnTo`; until one is reported, the focus's
  // own preview message stands.
  const previewId = (continues && !focus.returnTo && leadId) || focus.previewMessageId;
  const previewed = useFocusPreview(previewId);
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
        accessibilityPrefix={`${original}: `}
      />
    );

  // Stepping back dispatches the branch before the session moves; stepping forward calls the
  // session alone.
  function stepBack(messageId: string) {
    // The steps that follow there belong to another branch.
    dispatch({ type: "branch" });
    session.continueFrom(messageId);
  }

  const onGone = () => dispatch({ type: "focus-gone" });
  const onHighlightEnd = (messageId: string) => dispatch({ type: "highlight-consumed", messageId });
  const shared = {
    conversationId,
    preview,
    highlightId: focus.highlightId,
    anchorId: focus.anchorId,
    onBack: goBack,
    onClose: closeFocus,
    onGone,
    onHighlightEnd,
  };

  if (focus.kind === "continue-focus") {
    return (
      <ContinueFocus
        key={landing}
        {...shared}
        currentId={focus.currentId}
        branches={focus.branches}
        hasParent={focusHasParent(focus)}
        onStepBack={stepBack}
        onStepForward={session.continueFrom}
        onLeadChange={setLeadId}
      />
    );
  }
  // With the target in the key, moving to another reply rebuilds the view even without a new
  // highlight.
  return (
    <ReplyFocus
      key={`${focus.replyTargetId} ${landing}`}
      {...shared}
      originMessageId={focus.replyTargetId}
      parentKind={focus.stack.length > 1 ? "reply" : focus.returnTo && "continue"}
    />
  );
}

export function FocusView({ screen, focus }: FocusViewProps) {
  return (
    <MessageActionsContext value={screen.actions.focusHost}>
      <FocusContent screen={screen} focus={focus} />
    </MessageActionsContext>
  );
}
