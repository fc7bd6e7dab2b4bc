/*
 * Builds the rows above a message's own content, in a fixed order: the combined message it went
 * into, the messages it was combined from, then the quotes it answers or continues. Connections
 * picks the rows from the layout and the message, and binds their presses to the actions host from
 * the context. CombinedFrom and RelationPreview draw them on a shared BubbleControl. Without a
 * host the rows are still drawn, but get no press handler.
 */
import { useContext } from "react";
import { classes, css } from "@/design/css";
import { Text } from "@/design/Text";
import { MarkedText } from "@/message/MarkedText";
import { RelationRule } from "@/message/RelationRule";
import { formatCombinedFrom } from "@/message/wording";
import type { RelationSummary } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { BubbleControl } from "./BubbleControl";
import styles from "./Connections.module.css";
import { type CellPieceProps, TOOL_LABEL_TEXT } from "./cellLayout";
import { quotedExcerpt, quoteWithMedia } from "./cellSpeech";
import { MessageActionsContext } from "./contexts";
import { QuoteThumb } from "./QuoteThumb";
import { ResourceBubbleHeader } from "./ResourceBubble";

/**
 * An own bubble has its own background, so its rule takes the secondary text colour made for it
 * and not the accent.
 */
const ruleColor = (isOwn: boolean) => `var(--color-${isOwn ? "textOnBubbleOwnSecondary" : "accent"})`;

/**
 * Shared by both kinds of row, so that Connections can hand them the side, the spoken action and
 * the press in the same way.
 */
interface ConnectionProps {
  isOwn: boolean;
  /** Names the press for a screen reader. */
  action: string;
  /**
   * Undefined when there is no host, or when the quoted message is no longer available.
   */
  onPress?: () => void;
}

/** The quote of the message that this one answers or continues. */
function RelationPreview({
  relation,
  isOwn,
  action,
  onPress,
}: ConnectionProps & { relation: RelationSummary }) {
  const { strings } = useAppLanguage();
  // The type decides more than the wording: a reply gets two lines in the excerpt style, a
  // continuation one line in the footnote style under its own label.
  const { type: kind, targetMedia: media } = relation;
  const reply = kind === "reply";
  const quoted = quotedExcerpt(relation);
  // A thumbnail already shows the media, so the excerpt stays as it is; without one, the words
  // have to tell of the media. The result has three cases below: text is drawn, an empty text
  // draws no line, and a missing excerpt says that the original is unavailable.
  const excerpt = media?.thumbKey ? quoted : quoteWithMedia(quoted, media, strings);
  return (
    <BubbleControl
      label={action}
      onPress={onPress}
      className={classes(styles.quote, isOwn && styles.own)}
      testID={reply ? "reply-quote" : "continuation-preview"}
    >
      <RelationRule kind={kind} color={ruleColor(isOwn)} opacity={isOwn ? 0.7 : 1} />
      {media?.thumbKey && <QuoteThumb storageKey={media.thumbKey} count={media.count} />}
      <span className={styles.lines}>
        {!reply && <span style={css(TOOL_LABEL_TEXT)}>{strings.continuedFrom}</span>}
        {excerpt?.text !== "" && (
          <Text
            dir="auto"
            variant={reply ? "excerpt" : "footnote"}
            className={styles.excerpt}
            style={{ "--lines": reply ? 2 : 1 }}
          >
            {excerpt ? <MarkedText {...excerpt} /> : <i>{strings.originalUnavailable}</i>}
          </Text>
        )}
      </span>
    </BubbleControl>
  );
}

/**
 * The label is both shown and spoken, where it comes before the action.
 */
interface CombinedFromProps extends ConnectionProps {
  label: string;
  /**
   * Tells the row for "part of a combined message" from the default one, since a message can have
   * both.
   */
  testID?: string;
}

/** The row that says that a message was combined from others, or went into one. */
function CombinedFrom({ label, isOwn, action, onPress, testID = "merge-provenance" }: CombinedFromProps) {
  return (
    <BubbleControl
      low
      label={`${label}. ${action}`}
      onPress={onPress}
      className={classes(styles.provenance, isOwn && styles.own)}
      testID={testID}
    >
      <RelationRule kind="merge" color={ruleColor(isOwn)} />
      <span style={css(TOOL_LABEL_TEXT)}>{label}</span>
    </BubbleControl>
  );
}

/** What stands above a message's own content: where it came from and what it quotes. */
export function Connections({ cell, layout }: CellPieceProps) {
  const { strings } = useAppLanguage();
  const { message, derivedPanel } = cell;
  // Null where messages are only shown, which the two helpers below turn into an undefined
  // handler.
  const host = useContext(MessageActionsContext);
  const { own, partOf, replyQuote, continuation } = layout;
  // Takes the id of the combined message: for `partOf` that is the destination, for a message that
  // was itself combined its own id.
  const openProvenance = (id: string) => (host ? () => host.openProvenance(id) : undefined);
  // Stricter than openProvenance: the target must also be available, as there is nowhere to go
  // otherwise. The type goes along, so the host knows which relation was followed.
  const openOrigin = ({ targetAvailable, targetMessageId, type }: RelationSummary) =>
    targetAvailable && host ? () => host.openOrigin(targetMessageId, type) : undefined;

  // The two merge rows exclude each other by `derivedPanel`: a panel gets a header with a name and
  // a count, any other cell the one-line row.
  return (
    <>
      {partOf && (
        <CombinedFrom
          label={strings.partOfCombinedMessage}
          isOwn={own}
          action={strings.showCombined}
          onPress={openProvenance(partOf.destinationMessageId)}
          testID="merge-part-of"
        />
      )}
      {message.merge && derivedPanel && (
        <BubbleControl
          label={`${strings.merged}, ${countText(strings, "messages", message.merge.sourceCount)}. ${strings.showOriginals}`}
          onPress={openProvenance(message.id)}
          className={styles.header}
          testID="merge-provenance"
        >
          <ResourceBubbleHeader
            name={strings.merged}
            countLabel={countText(strings, "messages", message.merge.sourceCount)}
          />
        </BubbleControl>
      )}
      {message.merge && !derivedPanel && (
        <CombinedFrom
          label={formatCombinedFrom(message.merge.sourceCount, strings)}
          isOwn={own}
          action={strings.showOriginals}
          onPress={openProvenance(message.id)}
        />
      )}
      {replyQuote && (
        <RelationPreview
          relation={replyQuote}
          isOwn={own}
          action={strings.goToOriginal}
          onPress={openOrigin(replyQuote)}
        />
      )}
      {continuation && (
        <RelationPreview
          relation={continuation}
          isOwn={own}
          action={strings.goToPrevious}
          onPress={openOrigin(continuation)}
        />
      )}
    </>
  );
}
