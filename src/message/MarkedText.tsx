import type { MouseEvent } from "react";
import { css, type StyleFragment } from "@/design/css";
import { useTheme } from "@/design/theme/useTheme";
import type { TextMark } from "@/domain";
import type { MentionView } from "@/repositories/client";
import styles from "./MarkedText.module.css";
import { themedMarkStyle } from "./markStyle";
import { openLink } from "./openLink";
import { type TextPiece, textPieces } from "./textPieces";

export interface MentionTarget {
  messageId: string;
  conversationId: string;
}

export interface MarkedTextProps {
  text: string;
  marks?: readonly TextMark[];
  /** Finds the web addresses in the text and draws them as links. */
  linkify?: boolean;
  /** Links keep their look, but open nothing. */
  linksInert?: boolean;
  linkStyle?: StyleFragment;
  mentions?: readonly MentionView[];
  onOpenMention?: ((target: MentionTarget) => void) | null;
}

interface LinkProps {
  piece: TextPiece;
  link: NonNullable<TextPiece["link"]>;
  style: StyleFragment;
  inert: boolean;
}

function Link({ piece, link, style, inert }: LinkProps) {
  const textDecorationLine = piece.types.includes("strike") ? "underline line-through" : "underline";
  const look = { className: styles.link, style: css(style, { textDecorationLine }) };
  if (inert) {
    return (
      <span {...look} data-testid="message-link">
        {piece.text}
      </span>
    );
  }
  const open = (event: MouseEvent) => {
    event.preventDefault();
    void openLink(link.url);
  };
  return (
    <a
      {...look}
      href={link.url}
      rel="noopener noreferrer"
      draggable={false}
      aria-label={link.shortened ? link.url : undefined}
      data-testid="message-link"
      onClick={open}
    >
      {piece.text}
    </a>
  );
}

interface MentionProps {
  label: string;
  mention: MentionView;
  style: StyleFragment;
  onOpen: MarkedTextProps["onOpenMention"];
}

function Mention({ label, mention, style, onOpen }: MentionProps) {
  const { available, conversationId, targetMessageId } = mention;
  const open =
    available && onOpen && conversationId !== null
      ? () => onOpen({ messageId: targetMessageId, conversationId })
      : undefined;
  return (
    <span
      {...(available && { role: "link", "aria-label": label })}
      {...(open && { tabIndex: 0, onClick: open, onKeyDown: (event) => event.key === "Enter" && open() })}
      className={styles.mention}
      style={css(style, {
        color: "var(--color-mentionText)",
        backgroundColor: "var(--color-mentionFill)",
        opacity: available ? 1 : 0.6,
      })}
      data-testid="message-mention"
    >
      {/* Spaces that don't break, or one of them stays behind as a green sliver at a line's end. */}
      {`\u00a0${label}\u00a0`}
    </span>
  );
}

/**
 * A text with its marks, links and mentions, as elements for a text element of the caller's. No words stand bare
 * beside them: a browser's add-on that puts elements round words would take those from React.
 * A long press on a link or mention is left to the pressable around the text.
 */
export function MarkedText({
  text,
  marks,
  linkify = false,
  linksInert = false,
  linkStyle,
  mentions,
  onOpenMention,
}: MarkedTextProps) {
  const theme = useTheme();
  return textPieces(text, marks ?? [], linkify, mentions ?? []).map((piece) => {
    const { start, link, mention } = piece;
    if (!link && !mention && piece.types.length === 0) return <span key={start}>{piece.text}</span>;
    const style = themedMarkStyle(piece.types, theme);
    if (mention) {
      return (
        <Mention key={start} label={piece.text} mention={mention} style={style} onOpen={onOpenMention} />
      );
    }
    if (link) {
      // Under a marker's own text colour only the marker's fill is legible.
      const marker = piece.types.includes("highlight") && {
        color: style.color,
        backgroundColor: style.backgroundColor,
      };
      const linkLook = { ...style, ...linkStyle, ...marker };
      return <Link key={start} piece={piece} link={link} style={linkLook} inert={linksInert} />;
    }
    return (
      <span key={start} style={css(style)}>
        {piece.text}
      </span>
    );
  });
}
