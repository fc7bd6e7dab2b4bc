/*
 * Renders a combination's result as the body of a bubble that can be scrolled but not otherwise
 * used: the attachments of the sources are flattened into groups, laid out together with the
 * marked text, and followed by a card for the first link.
 */
import { useTheme } from "@/design/theme/useTheme";
import { extractLinks, type MarkedText } from "@/domain";
import { LinkPreviewCard } from "@/media/links/LinkPreviewCard";
import type { MessageViewModel } from "@/message/messageViewModel";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { bubbleLinkStyle } from "../../cell/cellLayout";
import { MergedBubbleBody } from "../../cell/MergedBubbleBody";
import styles from "./MergeResultPreview.module.css";

interface MergeResultBodyProps {
  result: MarkedText;
  sources: readonly MessageViewModel[];
}

/** The text and the attachments of a combination that isn't made yet; it scrolls after twelve lines. */
export function MergeResultBody({ result, sources }: MergeResultBodyProps) {
  const { strings } = useAppLanguage();
  const linkStyle = bubbleLinkStyle(useTheme(), false);
  // A source's own attachments come before those it got from an earlier combination. One with two
  // photos and one merged group gives two groups; one with text alone gives none.
  const groups = sources.flatMap(({ id, text, assets, mergedAssets = [] }) =>
    assets?.length ? [{ messageId: id, text, assets }, ...mergedAssets] : mergedAssets,
  );
  // Undefined if the text has no link, and then no card is shown. Further links stay plain links
  // in the text.
  const [link] = extractLinks(result.text);
  return (
    <section
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
      tabIndex={0}
      aria-label={strings.combinedMessage}
      className={styles.body}
      data-testid="merge-result-body"
    >
      <MergedBubbleBody {...result} selectable={false} linkify linkStyle={linkStyle} assets={groups} inert />
      {link && (
        <LinkPreviewCard url={link.url} own={false} textColor="textPrimary" secondaryColor="textSecondary" />
      )}
    </section>
  );
}
