/*
 * Draws a combined text block by block, with a dotted rule before each block but the first. The
 * blocks keep their offsets in the whole text, and BlockText uses these to cut the marks and the
 * highlight to its block. Attachments are anchored to blocks by index; a block that has some loses
 * the line that named them and is followed by their grids.
 */
import { classes, type StyleFragment } from "@/design/css";
import { radius } from "@/design/theme/tokens";
import { sliceMarks, type TextMark, type TextRange } from "@/domain";
import { AttachmentGrid } from "@/media/tiles/AttachmentGrid";
import { DottedRule } from "@/message/DottedRule";
import { MarkedText } from "@/message/MarkedText";
import type { SourceAssets } from "@/repositories/client";
import styles from "./MergedBubbleBody.module.css";
import { anchorMergedAssets, type MergedBlock, mergedBlocks, withoutSummaryLine } from "./mergedText";
import { storedSummaries } from "./storedSummaries";

export interface MergedBubbleBodyProps {
  text: string;
  /** Of the whole text, as is `highlight`. */
  marks?: readonly TextMark[];
  /**
   * May span several blocks; each then lights up its own share.
   */
  highlight?: TextRange | null;
  selectable: boolean;
  linkify?: boolean;
  linkStyle?: StyleFragment;
  /** Those of each source that has any. */
  assets?: readonly SourceAssets[];
  /** The attachments take no presses. */
  inert?: boolean;
}

/**
 * Gets the whole body and not a cut text, because marks and highlight count from the start of the
 * whole.
 */
function BlockText({ block, body }: { block: MergedBlock; body: MergedBubbleBodyProps }) {
  const { text, marks = [], highlight, linkify, linkStyle } = body;
  const blockEnd = block.start + block.part.length;
  // Slices text and marks by the same range, so that the marks still fit the run.
  const run = (start: number, end: number) => (
    <MarkedText
      text={text.slice(start, end)}
      marks={sliceMarks(marks, { start, end })}
      linkify={linkify}
      linkStyle={linkStyle}
    />
  );
  // The overlap of highlight and block. With a highlight of 5 to 15, a block at 0 to 3 gives 5 and
  // 3, so it stays plain; a block at 5 to 8 gives 5 and 8 and is lit whole. No highlight makes
  // `to` at most 0, which is plain too.
  const from = Math.max(highlight?.start ?? 0, block.start);
  const to = Math.min(highlight?.end ?? 0, blockEnd);
  if (from >= to) return run(block.start, blockEnd);
  return (
    <>
      {run(block.start, from)}
      <mark className={styles.highlight} data-testid="merged-source-highlight">
        {run(from, to)}
      </mark>
      {run(to, blockEnd)}
    </>
  );
}

/** A combined text as blocks between dotted rules, each source's attachments in place of the line that names them. */
export function MergedBubbleBody(body: MergedBubbleBodyProps) {
  const { text, selectable, assets = [], inert = false } = body;
  const blocks = mergedBlocks(text);
  const anchored = anchorMergedAssets(text, blocks, assets);
  // Gathered from all sources, as the line to remove is matched against any of them.
  const summaries = assets.flatMap(storedSummaries);
  return (
    <div className={styles.column} data-testid="merged-bubble-body">
      {blocks.map((whole, index) => {
        const groups = anchored.get(index);
        // May leave an empty part. The paragraph is then left out, but an empty block without
        // attachments still gets one.
        const block = groups ? withoutSummaryLine(whole, summaries) : whole;
        return (
          <div key={whole.start} className={styles.column}>
            {index > 0 && <DottedRule testID="merge-block-separator" />}
            {(block.part !== "" || !groups) && (
              <p dir="auto" className={classes(styles.text, "text-body", selectable && "selectable")}>
                <BlockText block={block} body={body} />
              </p>
            )}
            {groups?.map(({ messageId, assets }) => (
              <div key={messageId} inert={inert} data-testid="merged-assets">
                <AttachmentGrid assets={assets} tileRadius={radius.md} />
              </div>
            ))}
          </div>
        );
      })}
    </div>
  );
}
