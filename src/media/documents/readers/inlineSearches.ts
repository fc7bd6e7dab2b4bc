/**
 * What the inline scan looks ahead for. Each search remembers what it has passed, because a plain pattern tried
 * at every position takes the square of the line's length: 40,000 "[" took seconds. All three must be asked at
 * positions that only grow.
 */
import { DOCUMENT_MAX_CHARS } from "../documentModel";

/** The position of the pattern's next match, or the line's length. */
function nextOf(line: string, pattern: RegExp): (from: number) => number {
  let found = -1;
  return (from) => {
    if (from > found) {
      pattern.lastIndex = from;
      found = pattern.exec(line)?.index ?? line.length;
    }
    return found;
  };
}

/** For the position of a "]": where the `(destination "title")` after it ends, or -1. */
export function destinationEndSearch(line: string) {
  const nextStop = nextOf(line, /[)\s]/g);
  const ending = /(?:\s+"[^"]*")?\)/y;
  let last = { stop: -1, end: -1 };
  return (closing: number): number => {
    if (line[closing + 1] !== "(") return -1;
    const stop = nextStop(closing + 2);
    if (stop !== last.stop) {
      ending.lastIndex = stop;
      last = { stop, end: ending.test(line) ? ending.lastIndex : -1 };
    }
    return last.end;
  };
}

/** For the position of a "<": that of the ">" which ends its web address, or -1. */
export function addressEndSearch(line: string) {
  const nextStop = nextOf(line, /[>\s]/g);
  const scheme = /<https?:\/\/[^>\s]/y;
  return (opening: number): number => {
    scheme.lastIndex = opening;
    if (!scheme.test(line)) return -1;
    const stop = nextStop(opening);
    return line[stop] === ">" ? stop : -1;
  };
}

export function runEnd(line: string, start: number): number {
  let end = start + 1;
  while (line[end] === line[start]) end += 1;
  return end;
}

/** A span of code takes two runs and shows a unit at least, so these reach far beyond a document's limit. */
const MAX_RUNS = 4 * DOCUMENT_MAX_CHARS;

/** For a run of backticks: where the next run of at least its length begins if it is just as long, else -1. */
export function codeEndSearch(line: string) {
  const starts: number[] = [];
  const lengths: number[] = [];
  /** For each run the next that is longer, so that a search leaps over the short ones. */
  const nextLonger: number[] = [];
  const waiting: number[] = [];
  for (let start = line.indexOf("`"); start >= 0 && starts.length < MAX_RUNS; ) {
    const length = runEnd(line, start) - start;
    while (length > (lengths[waiting.at(-1) ?? -1] ?? length))
      nextLonger[waiting.pop() as number] = starts.length;
    waiting.push(starts.length);
    starts.push(start);
    lengths.push(length);
    nextLonger.push(-1);
    start = line.indexOf("`", start + length);
  }

  let ahead = 0;
  return (start: number, end: number): number => {
    while ((starts[ahead] ?? end) < end) ahead += 1;
    const length = end - start;
    let run = ahead;
    while ((lengths[run] ?? length) < length) run = nextLonger[run] as number;
    return lengths[run] === length ? (starts[run] as number) : -1;
  };
}
