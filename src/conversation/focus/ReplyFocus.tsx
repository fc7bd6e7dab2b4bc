/*
 * Shows a message and its direct replies in the shared focus shell, from the state that
 * `useRelationFocus` loads. Only the "ready" state has rows to show; "gone" is passed on to
 * `onGone` while the shell goes on showing its loading notice. The reply count is also the shell's
 * follow key, so a rise in it makes the list follow the addition. Reading further pages goes
 * through `MoreReplies`, which keeps the list where it stands.
 */
import { useLayoutEffect } from "react";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { MessageViewModel } from "@/message/messageViewModel";
import { formatReplyCount } from "@/message/wording";
import { useDatabase } from "@/shell/DatabaseProvider";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { focusTexts } from "@/strings/web/focus";
import { MessageCell } from "../cell/MessageCell";
import { useFocusAnchor } from "./contexts";
import type { FocusViewProps } from "./focusProps";
import { CountedCell, FocusAnchorRow, FocusDateSeparator, FocusLead } from "./focusRows";
import styles from "./focusRows.module.css";
import { ThoughtFocusShell } from "./ThoughtFocusShell";
import { UnavailableOrigin } from "./UnavailableOrigin";
import { useGoneReport } from "./useGoneReport";
import { useRelationFocus } from "./useRelationFocus";

export interface ReplyFocusProps extends FocusViewProps {
  originMessageId: string;
  /** The kind of focus from which this one was opened; null for the timeline. */
  parentKind: "reply" | "continue" | null;
}

function Origin({ origin }: { origin: MessageViewModel | null }) {
  const { strings } = useAppLanguage();
  // A null origin can still have replies, so only the lead is replaced by the notice and the rows
  // below it stay.
  if (!origin) return <UnavailableOrigin />;
  // The cell gets a copy with a reply count of 0, as the replies are listed right below. The view
  // model itself is left unchanged, since others may hold it.
  return (
    <>
      <FocusDateSeparator current={origin.createdAt} />
      <MessageCell
        message={{ ...origin, directReplyCount: 0 }}
        lead="reply"
        derivedPanel={Boolean(origin.merge)}
        accessibilityPrefix={`${strings.replyingTo}: `}
      />
    </>
  );
}

interface MoreRepliesProps {
  /**
   * Disables the button, so that a second press can't ask for a page while one is on its way.
   */
  loading: boolean;
  onPress: () => void;
}

/** Offers the replies after those that are loaded. Give each page a button of its own: they are read on from there. */
function MoreReplies({ loading, onPress }: MoreRepliesProps) {
  const { strings } = useAppLanguage();
  // The layout effect does nothing on mounting but hand `stay` to React as its cleanup.
  // `ReplyFocus` keys the button by the next cursor's id, so a new cursor unmounts the old button
  // and `stay` runs in that same commit, before the paint. Without the key the button would live
  // on, and `stay` wouldn't run between pages.
  const { stay } = useFocusAnchor();
  // As the button goes: until then, the list may have come to its end again.
  useLayoutEffect(() => stay, [stay]);
  return (
    <Pressable className={styles.more} disabled={loading} onPress={onPress}>
      <Text color="accent" align="center">
        <span className="backed">{strings.showMoreReplies}</span>
      </Text>
    </Pressable>
  );
}

/** One message with its direct replies. Give each origin an instance of its own. */
export function ReplyFocus({
  conversationId,
  originMessageId,
  preview,
  parentKind,
  highlightId,
  anchorId,
  onBack,
  onClose,
  onGone,
  onHighlightEnd,
}: ReplyFocusProps) {
  const { strings } = useAppLanguage();
  const spoken = useWebTexts(focusTexts);
  const { relations, events, localUserId } = useDatabase();
  // Both ids decide which row is sought and anchored, but only `highlightId` lights its cell. With
  // no highlight and an anchor of "b", the list opens at "b" and no cell is lit. With neither, it
  // starts at its end.
  const opensAt = highlightId ?? anchorId;
  const { state, loadMore, retry } = useRelationFocus({
    relations,
    events,
    conversationId,
    originMessageId,
    localUserId,
    soughtId: opensAt,
  });
  useGoneReport(state.status === "gone", onGone);

  // Null while loading, after an error and when gone, so what follows needs one check only.
  const ready = state.status === "ready" ? state : null;
  // The 0 before loading never reaches the list's comparison: the shell mounts `FocusList` only
  // when ready, so it begins at the loaded count. Going from 0 to 12 by loading is no addition,
  // while 12 to 13 is.
  const replyCount = ready?.replyCount ?? 0;
  // Before the state is ready this words a count of 0. The title leaves it out until then, and the
  // shell neither reports nor announces it.
  const count = formatReplyCount(replyCount, strings);
  const wayBack = { reply: strings.backToPreviousReplies, continue: strings.backToThought };
  // The shell compares `backLabel` with `strings.back` to tell whether a parent focus exists. That
  // exact string gives a back button, named by `wayBack`, beside the close button; any other text
  // leaves only the close button, which then takes the accessibility label. Each reply is dated
  // against the one before it, and the first against the origin. Its spoken number comes from its
  // place among the loaded rows, but the count from `replyCount`: the third row of 12 replies gets
  // 3 and 12, even if fewer are loaded.
  return (
    <ThoughtFocusShell
      testID="relation-focus"
      variant="reply"
      title={ready ? `${strings.repliesTitle} · ${count}` : strings.repliesTitle}
      countLabel={count}
      announcement={`${strings.repliesTitle}. ${count}.`}
      backLabel={parentKind ? strings.back : strings.done}
      backAccessibilityLabel={parentKind ? wayBack[parentKind] : strings.closeReplies}
      loadingLabel={strings.loadingReplies}
      status={state.status === "gone" ? "loading" : state.status}
      followKey={replyCount}
      anchoringHighlight={opensAt !== null}
      preview={preview}
      onRetry={retry}
      onBack={onBack}
      onClose={onClose}
    >
      {ready && (
        <div className={styles.cluster} data-testid="relation-focus-cluster">
          <FocusLead>
            <div data-testid="reply-current-context">
              <Origin origin={ready.origin} />
            </div>
          </FocusLead>
          {ready.replies.map((reply, index) => (
            <FocusAnchorRow key={reply.id} highlighted={reply.id === opensAt}>
              <FocusDateSeparator
                current={reply.createdAt}
                previous={(ready.replies[index - 1] ?? ready.origin)?.createdAt}
              />
              <CountedCell
                onHighlightEnd={onHighlightEnd}
                message={reply}
                derivedPanel={Boolean(reply.merge)}
                showQuote={false}
                highlighted={reply.id === highlightId}
                accessibilityPrefix={`${fillTemplate(spoken.reply, { n: index + 1, count: replyCount })}: `}
              />
            </FocusAnchorRow>
          ))}
          {ready.nextCursor && (
            <MoreReplies key={ready.nextCursor.id} loading={ready.loadingMore} onPress={loadMore} />
          )}
        </div>
      )}
    </ThoughtFocusShell>
  );
}
