import { useEffect, useState } from "react";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useOnChange } from "@/lib/useOnChange";
import { type MessageViewModel, toMessageViewModel } from "@/message/messageViewModel";
import { RelationRule } from "@/message/RelationRule";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useIsFocused } from "@/shell/navigation/navigation";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useFocusAnchor } from "./contexts";
import type { FocusViewProps } from "./focusProps";
import { CountedCell, FocusAnchorRow, FocusDateSeparator, FocusLead } from "./focusRows";
import styles from "./focusRows.module.css";
import { ThoughtFocusShell } from "./ThoughtFocusShell";
import { useGoneReport } from "./useGoneReport";
import { useLineage } from "./useLineage";

export interface ContinueFocusProps extends FocusViewProps {
  currentId: string;
  /** Stays at the current step, also where later ones follow. */
  branches?: boolean;
  /** Back leads to another focus. */
  hasParent?: boolean;
  /** Called with the last step that is left when the current one has gone. */
  onStepBack?: (messageId: string) => void;
  /** Called with a later step that is back. */
  onStepForward?: (messageId: string) => void;
  /** Called with the first step, unless that was deleted, and again whenever another one takes its place. */
  onLeadChange?: (messageId: string) => void;
}

interface EarlierStepsProps {
  /** The first step that is shown. */
  firstId: string | undefined;
  onPress: (() => void) | null;
}

/** Leads to the steps above the first one. Those that come leave what is in sight where it is. */
function EarlierSteps({ firstId, onPress }: EarlierStepsProps) {
  const { strings } = useAppLanguage();
  const { addedAbove } = useFocusAnchor();
  const [pressedAt, setPressedAt] = useState<string>();
  useOnChange(firstId, (before) => {
    if (before === pressedAt) addedAbove();
  });
  if (!onPress) return null;
  return (
    <Pressable
      className={styles.more}
      disabled={pressedAt === firstId}
      onPress={() => {
        setPressedAt(firstId);
        onPress();
      }}
    >
      <Text variant="footnote" color="accent" align="center">
        <span className="backed">{strings.earlierStepsNotShown}</span>
      </Text>
    </Pressable>
  );
}

interface StepProps extends Pick<FocusViewProps, "onHighlightEnd"> {
  /** Null for a step that was deleted. */
  message: MessageViewModel | null;
  /** From 1 to `total`. */
  position: number;
  total: number;
  current: boolean;
  highlighted: boolean;
}

function Step({ message, position, total, current, ...cell }: StepProps) {
  const { strings, tag } = useAppLanguage();
  const prefix = `${strings.step} ${position} ${strings.of} ${total}${current ? `, ${strings.current}` : ""}: `;
  if (!message) {
    return (
      <Text
        as="p"
        variant="excerpt"
        color="textSecondary"
        align="center"
        className={styles.missingStep}
        testID="lineage-step"
      >
        <span className="visually-hidden">{prefix + strings.originalUnavailable.toLocaleLowerCase(tag)}</span>
        <span aria-hidden>
          <span className="backed">{strings.originalUnavailable}</span>
        </span>
      </Text>
    );
  }
  const leads = position === 1;
  const step = (
    <div data-testid={current ? "lineage-current" : "lineage-step"}>
      <CountedCell
        {...cell}
        message={message}
        centered
        lead={leads ? "continue" : undefined}
        derivedPanel={Boolean(message.merge)}
        showQuote={false}
        showContinuationQuote={false}
        accessibilityPrefix={prefix}
      />
    </div>
  );
  return leads ? <FocusLead>{step}</FocusLead> : step;
}

/** A continued thought: the steps that lead up to a message, oldest first, and that message. */
export function ContinueFocus({
  conversationId,
  currentId,
  preview,
  highlightId,
  anchorId,
  branches = false,
  hasParent = false,
  onBack,
  onClose,
  onGone,
  onStepBack,
  onStepForward,
  onLeadChange,
  onHighlightEnd,
}: ContinueFocusProps) {
  const { strings } = useAppLanguage();
  const { localUserId } = useDatabase();
  const opensAt = highlightId ?? anchorId;
  const { lineage, reload, readEarlier } = useLineage(conversationId, currentId, opensAt);
  const loaded = typeof lineage === "string" ? null : lineage;
  const nodes = loaded?.nodes ?? [];
  const lastLeft = nodes.findLast((node) => node.available);
  const isHere = loaded?.conversationId === conversationId && lastLeft !== undefined;
  useGoneReport(typeof lineage !== "string" && !isHere, onGone);
  // While the steps of another message are read, those of the last one are still shown.
  const isRead = isHere && loaded.messageId === currentId;
  const isLeft = lastLeft?.messageId === currentId;
  const goesOnFrom = isRead ? (isLeft && !branches ? loaded.latestId : lastLeft.messageId) : currentId;
  /** The step that the view has gone on from by itself. */
  const [foundId, setFoundId] = useState<string>();
  const changeStep = useLatestCallback((id: string) => {
    setFoundId(id);
    if (isLeft) onStepForward?.(id);
    else onStepBack?.(id);
  });
  // Beneath another screen the step waits: the words of that screen's field might go along.
  const active = useIsFocused();
  useEffect(() => {
    if (active && goesOnFrom !== currentId) changeStep(goesOnFrom);
  }, [active, goesOnFrom, currentId, changeStep]);

  const leadId = nodes[0]?.available ? nodes[0].messageId : null;
  const reportLead = useLatestCallback((id: string) => onLeadChange?.(id));
  useEffect(() => {
    if (leadId !== null) reportLead(leadId);
  }, [leadId, reportLead]);

  const available = nodes.filter((node) => node.available).length;
  const count = countText(strings, "messages", available);
  const unloaded = lineage === "error" ? "error" : "loading";
  return (
    <ThoughtFocusShell
      testID="continue-focus"
      variant="continue"
      title={`${strings.continuedThought} · ${available}`}
      countLabel={count}
      announcement={`${strings.continuedThought}. ${count}.`}
      backLabel={hasParent ? strings.back : strings.done}
      backAccessibilityLabel={hasParent ? strings.backToPreviousReplies : strings.closeThought}
      loadingLabel={strings.loadingThought}
      status={loaded ? "ready" : unloaded}
      // Only a step that was written here is followed: while another is back, somebody may be reading further up.
      followKey={lastLeft?.messageId === foundId ? 0 : (lastLeft?.message?.createdAt ?? 0)}
      anchoringHighlight={opensAt !== null}
      preview={preview}
      onRetry={reload}
      onBack={onBack}
      onClose={onClose}
    >
      <EarlierSteps firstId={nodes[0]?.messageId} onPress={loaded?.hasMoreBefore ? readEarlier : null} />
      {nodes.map(({ messageId, message }, index) => (
        <FocusAnchorRow key={messageId} highlighted={messageId === opensAt}>
          {message && (
            <FocusDateSeparator
              current={message.createdAt}
              previous={nodes.slice(0, index).findLast((node) => node.message)?.message?.createdAt}
            />
          )}
          {index > 0 && (
            <div className={styles.rule}>
              <RelationRule kind="continuation" color="var(--color-separator)" />
            </div>
          )}
          <Step
            onHighlightEnd={onHighlightEnd}
            message={message && toMessageViewModel(message, localUserId)}
            position={index + 1}
            total={nodes.length}
            current={messageId === currentId}
            highlighted={messageId === highlightId}
          />
        </FocusAnchorRow>
      ))}
    </ThoughtFocusShell>
  );
}
