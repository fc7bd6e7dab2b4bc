import type { TextRange } from "@/domain";
import type { SourceAssets } from "@/repositories/client";
import { storedSummaries } from "./storedSummaries";

/** Stands between the sources of a new combined text. */
export const MERGE_SEPARATOR = "\n\n";

/** A stretch of a combined text, and where it begins in the whole. */
export interface MergedBlock {
  part: string;
  start: number;
}

/** The stretches between blank lines; always at least one. */
export function mergedBlocks(text: string): MergedBlock[] {
  const blocks: MergedBlock[] = [];
  let start = 0;
  for (const separator of text.matchAll(/\n[ \t]*\n+/g)) {
    blocks.push({ part: text.slice(start, separator.index), start });
    start = separator.index + separator[0].length;
  }
  return [...blocks, { part: text.slice(start), start }];
}

/** The block without its first line, when that only announces attachments. */
export function withoutSummaryLine(block: MergedBlock, summaries: readonly string[]): MergedBlock {
  const [line] = block.part.split("\n", 1);
  if (!line || !summaries.includes(line)) return block;
  const part = block.part.slice(line.length + 1);
  return { part, start: block.start + block.part.length - part.length };
}

/** The groups by the index of the block that announces them; one that none announces goes to the last. */
export function anchorMergedAssets(
  text: string,
  blocks: readonly MergedBlock[],
  groups: readonly SourceAssets[],
): Map<number, SourceAssets[]> {
  const anchored = new Map<number, SourceAssets[]>();
  // The line of a source that was deleted since still stands there, and only the text below tells it from another.
  const all = groups.flatMap(storedSummaries);
  const someAreGone =
    blocks.filter((block) => withoutSummaryLine(block, all) !== block).length > groups.length;
  let position = 0;
  for (const group of groups) {
    const summaries = storedSummaries(group);
    const body = group.text.trim();
    const wholes = summaries.map((summary) => (body ? `${summary}\n${body}` : summary) + MERGE_SEPARATOR);
    const find = (wanted: readonly string[]) =>
      wanted
        .flatMap((part) => rangeOf(text + MERGE_SEPARATOR, part, position) ?? [])
        .sort((a, b) => a.start - b.start || b.end - a.end)[0];
    const found = (someAreGone && find(wholes)) || find(summaries);
    const index = found ? blocks.findLastIndex(({ start }) => start <= found.start) : blocks.length - 1;
    position = found?.end ?? position;
    anchored.set(index, [...(anchored.get(index) ?? []), group]);
  }
  return anchored;
}

function rangeOf(text: string, wanted: string, from: number): TextRange | null {
  const start = wanted === "" ? -1 : text.indexOf(wanted, from);
  return start < 0 ? null : { start, end: start + wanted.length };
}

/** Where one source stands in a combined text, each being looked for after the one before it and then anywhere. */
export function mergedSourceRange(text: string, sources: readonly string[], index: number): TextRange | null {
  let position = 0;
  for (const [at, source] of sources.entries()) {
    const range = rangeOf(text, source, position) ?? rangeOf(text, source, 0);
    if (at === index) return range;
    position = range?.end ?? position;
  }
  return null;
}
