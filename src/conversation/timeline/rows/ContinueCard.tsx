/*
 * Draws a continuation card as one pressable surface: a header with the step count, the root's
 * thumbnail or text, the row's own attachments and latest text, and a footer. The words come ready
 * from `continueCardWords`, so the markup is left to decide whether a part is drawn. Pressing the
 * card opens the whole thought through the host in `MessageActionsContext`, and the card's popover
 * and the corner button share one set of menu settings. Direct replies are summed up below the
 * card, outside its width limit.
 */
import { useContext } from "react";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { radius, size } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { AttachmentGrid } from "@/media/tiles/AttachmentGrid";
import type { MessageActionId } from "@/message/actions";
import { MessageBubbleTail } from "@/message/bubble/BubbleShape";
import { TAIL_ROOM } from "@/message/bubble/outline";
import { RelationRule } from "@/message/RelationRule";
import { presentNoon } from "@/platform/presentDay";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MESSAGE_CONTAINER_PADDING_VERTICAL } from "../../cell/cellLayout";
import { MessageActionsContext, useMessageMarkState } from "../../cell/contexts";
import { MessagePopover } from "../../cell/MessagePopover";
import { QuoteThumb } from "../../cell/QuoteThumb";
import { ReplySummary } from "../../cell/ReplySummary";
import { ResourceBubbleHeader, ResourceBubbleRow } from "../../cell/ResourceBubble";
import { TargetHighlight } from "../../cell/TargetHighlight";
import { useMessageActions } from "../../cell/useMessageActions";
import styles from "./ContinueCard.module.css";
import type { RowProps } from "./rowProps";
import { continueCardWords } from "./rowWords";

/** A message that continues another, drawn as a card for the whole thought that ends in it. */
export function ContinueCard(props: RowProps) {
  const { row, canvasWidth } = props;
  // A null host leaves the card readable but passive: its trigger is disabled, the corner button
  // isn't drawn, and the reply summary gets no `onPress`.
  const host = useContext(MessageActionsContext);
  const language = useAppLanguage();
  const { strings } = language;
  // `presentNoon` is read as a store, so a change of it renders the card again and the footer's
  // time is worded against the new value.
  const words = continueCardWords(row, language, useStore(presentNoon));
  const marks = useMessageMarkState(row.id);
  // Both popovers spread this object, which keeps the card and the corner button offering the same
  // actions with the same anchor. `useMessageActions` is a hook, so it has to run on every render,
  // also when the host is null.
  const menu = {
    enabled: host !== null,
    anchorKey: row.id,
    actions: useMessageActions(row, marks),
    // The row is bound here, so a popover passes on just the chosen action's id.
    onSelect: (action: MessageActionId) => host?.run(row, action),
  };
  // The corner button stands beside the card's trigger and not inside it, which keeps a press on
  // the options apart from a press on the card. The attachment grid does lie inside the trigger,
  // but it is `inert`: its tiles take neither focus nor presses, and a press there reaches the
  // card. The grid's condition is a ternary because `row.assets?.length &&` would render the
  // number 0 for an empty array.
  return (
    <>
      <div
        className={styles.canvas}
        style={{ maxWidth: canvasWidth }}
        data-testid="continue-card-canvas"
        data-message-id={row.id}
      >
        <div className={styles.column}>
          <ResourceBubbleRow>
            <div style={{ paddingLeft: TAIL_ROOM }}>
              <MessagePopover {...menu}>
                <MessageMenuTrigger
                  label={words.label}
                  hint={strings.showWholeThought}
                  disabled={!host}
                  onPress={() => host?.openThought(row.id)}
                  className={styles.card}
                  style={{ paddingBlock: MESSAGE_CONTAINER_PADDING_VERTICAL }}
                  testID="continue-card"
                >
                  <MessageBubbleTail color="var(--color-bubbleResource)" isOwn={false} />
                  <ResourceBubbleHeader name={strings.continuedResource} countLabel={words.count} />
                  <div className={styles.root}>
                    <RelationRule kind="continuation" color="var(--color-accent)" solid />
                    {words.thumb && <QuoteThumb {...words.thumb} />}
                    {words.root && (
                      <Text variant="excerpt" color="textSecondary" lines={2} className={styles.rootText}>
                        {words.root}
                      </Text>
                    )}
                  </div>
                  {row.assets?.length ? (
                    <div inert>
                      <AttachmentGrid assets={row.assets} tileRadius={radius.md} />
                    </div>
                  ) : null}
                  {words.latest && (
                    <Text lines={3} className={styles.latest}>
                      {words.latest}
                    </Text>
                  )}
                  <Text variant="caption" color="textSecondary" cap={2} align="end" className={styles.footer}>
                    {words.footer}
                  </Text>
                  {props.highlighted && (
                    <TargetHighlight messageId={row.id} onEnd={props.onHighlightEnd} tail="left" />
                  )}
                </MessageMenuTrigger>
              </MessagePopover>
            </div>
          </ResourceBubbleRow>
        </div>
        {menu.enabled && (
          <div className={styles.corner}>
            <MessagePopover {...menu} openOnLongPress={false}>
              <Pressable label={strings.continuationOptions} aria-haspopup="menu" className={styles.options}>
                <span className={styles.glyph}>
                  <NativeControlIcon name="more" size={size.icon.md} />
                </span>
              </Pressable>
            </MessagePopover>
          </div>
        )}
      </div>
      {row.directReplyCount > 0 && (
        <ReplySummary
          count={row.directReplyCount}
          excerpt={row.replyCluster?.latestReply.excerpt}
          isOwn={false}
          onPress={host ? () => host.openReplies(row.id) : undefined}
        />
      )}
    </>
  );
}
