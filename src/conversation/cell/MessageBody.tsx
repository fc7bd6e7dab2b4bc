/*
 * Chooses how a message's text is drawn and hands the same cell, layout and link style to the
 * choice. A merge in a derived panel goes to MergedBubbleBody, a text with dividers becomes
 * paragraphs and rules, and the rest is one paragraph that can be clamped. Interactive cells get
 * live links, while read-only ones have selectable text, except in a focus preview.
 */
import { useContext } from "react";
import { classes, css, type StyleFragment } from "@/design/css";
import { useTheme } from "@/design/theme/useTheme";
import { type DividerSegment, splitDividers } from "@/domain";
import { DottedRule } from "@/message/DottedRule";
import { MarkedText } from "@/message/MarkedText";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { COLLAPSED_MESSAGE_LINES } from "./bodyCollapse";
import { bubbleLinkStyle, type CellPieceProps } from "./cellLayout";
import { MergeHighlightContext, useMentionOpen } from "./contexts";
import { MergedBubbleBody } from "./MergedBubbleBody";
import styles from "./MessageBody.module.css";
import { mergedSourceRange } from "./mergedText";
import { useMentions } from "./useMentions";

/**
 * Indexed by the layout's `jumbo`: 0 or nothing is body text, 1 to 3 the emoji sizes.
 */
const TEXT_STYLES = ["text-body", "text-emojiOne", "text-emojiTwo", "text-emojiThree"];
const PREVIEW_LINES = 2;

interface BodyProps extends CellPieceProps {
  linkStyle: StyleFragment;
}

function CombinedBody({ cell: { message }, layout: { interactive }, linkStyle }: BodyProps) {
  // The context names one message, so its source is lit just in the cell whose id matches.
  const source = useContext(MergeHighlightContext);
  const lit = source?.messageId === message.id;
  return (
    <MergedBubbleBody
      text={message.text}
      marks={message.marks}
      highlight={lit ? mergedSourceRange(message.text, source.sources, source.index) : null}
      selectable={!interactive}
      linkify={interactive}
      linkStyle={linkStyle}
      assets={message.mergedAssets}
    />
  );
}

function DividedText({
  segments,
  layout: { interactive },
  linkStyle,
}: BodyProps & { segments: DividerSegment[] }) {
  const { strings } = useAppLanguage();
  // Segments have no id of their own, so their place in the text serves as the key.
  const numbered = segments.map((segment, place) => ({ segment, place }));
  return (
    <div className={styles.divided} data-testid="message-divided-text">
      {numbered.map(({ segment, place }) =>
        segment.kind === "text" ? (
          <p
            key={place}
            dir="auto"
            className={classes(styles.text, "text-body", !interactive && "selectable")}
          >
            <MarkedText
              text={segment.text}
              marks={segment.marks}
              linkify={interactive}
              linkStyle={linkStyle}
            />
          </p>
        ) : (
          <div key={place} className={styles.divider} data-testid={`message-divider-${segment.style}`}>
            <hr
              aria-label={strings.divider}
              className={segment.style === "solid" ? styles.solid : "visually-hidden"}
            />
            {segment.style === "dotted" && <DottedRule color="currentColor" opacity={1} />}
          </div>
        ),
      )}
    </div>
  );
}

function SingleText({ cell, layout, linkStyle, folded }: BodyProps & { folded: boolean }) {
  const { message, focusPreview, canvasWidth } = cell;
  // Read from the id as well as the text, because mentions are stored apart from the message and
  // can arrive after it is drawn.
  const mentions = useMentions(message.id, message.text);
  const openMention = useMentionOpen();
  // A preview may belong to an interactive layout, but its links must not open.
  const live = layout.interactive && !focusPreview;
  // A preview's two lines win over the fold. Undefined leaves the text unclamped.
  const lines = focusPreview ? PREVIEW_LINES : folded ? COLLAPSED_MESSAGE_LINES : undefined;
  // Links are drawn in three cases: a live cell, a preview, and a read-only row with a canvas
  // width. In the last two they are inert. A read-only cell without a width shows the address as
  // plain text.
  return (
    <p
      dir="auto"
      className={classes(
        styles.text,
        TEXT_STYLES[layout.jumbo ?? 0],
        layout.jumbo && styles.bare,
        lines !== undefined && "clamp-lines",
        !layout.interactive && !focusPreview && "selectable",
      )}
      style={css({ "--lines": lines, "--cap": focusPreview ? 2 : undefined })}
    >
      <MarkedText
        text={message.text}
        marks={message.marks}
        linkify={live || focusPreview || canvasWidth !== undefined}
        linksInert={!live}
        linkStyle={linkStyle}
        mentions={mentions}
        onOpenMention={openMention}
      />
    </p>
  );
}

/** A message's text: as the blocks of a combined message, cut by its dividers, or in one piece. */
export function MessageBody({ cell, layout, folded }: CellPieceProps & { folded: boolean }) {
  const { message, derivedPanel, focusPreview } = cell;
  // Calls useTheme before the first return, since a hook has to run in every draw.
  const body = { cell, layout, linkStyle: bubbleLinkStyle(useTheme(), layout.own) };
  // Needs both: a merged message outside a panel goes on as ordinary text.
  if (derivedPanel && message.merge) return <CombinedBody {...body} />;
  // The line clamp works on a single paragraph, so a folded or previewed text isn't split, and its
  // dividers stay in the text until it unfolds. A jumbo text isn't split either.
  const segments = focusPreview || folded || layout.jumbo ? null : splitDividers(message.text, message.marks);
  return segments ? <DividedText {...body} segments={segments} /> : <SingleText {...body} folded={folded} />;
}
