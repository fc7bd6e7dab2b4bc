// Which signs of a text a Markdown reader would take for formatting. Only those get a backslash.
import { extractLinks } from "./links";
import { TEXT_MARKS, type TextMark } from "./markTypes";
import type { TextRange } from "./text";

const SPECIAL = /([*_~`])\1*|==+|\](?=[(:])|<(?=[A-Za-z/!?])|&(?=#?\w+;)|\\(?=[!-/:-@[-`{-~]|$)/g;
const ADDRESS = /(https?:\/\/[^\s<>]+)/i;
const PUNCTUATION = /[\p{P}\p{S}]/u;
const LETTER = /[\p{L}\p{N}]/u;

const withBackslashes = (signs: string) => signs.replace(/./g, "\\$&");
const isBlank = (unit: string | undefined) => unit === undefined || /\s/.test(unit);

/** "snake_case" is no emphasis. */
const isWithinWord = (text: string, start: number, end: number) =>
  text[start] === "_" && LETTER.test(text[start - 1] ?? "") && LETTER.test(text[end] ?? "");

/** The signs that enclose something: "~5 km" needs no backslash, "5~6, 7~8" does. */
export function signsThatCount(text: string, marks: readonly TextMark[]): ReadonlySet<string> {
  const counting = new Set<string>();
  for (const { type } of marks) {
    const { markdown } = TEXT_MARKS[type];
    if (typeof markdown === "string") counting.add(markdown.charAt(0));
  }
  const opened = new Set<string>();
  for (const { 0: run, index } of text.matchAll(SPECIAL)) {
    const sign = run.charAt(0);
    const end = index + run.length;
    if (isWithinWord(text, index, end)) continue;
    if (opened.has(sign) && (sign === "`" || !isBlank(text[index - 1]))) counting.add(sign);
    if (sign === "`" || !isBlank(text[end])) opened.add(sign);
  }
  return counting;
}

/** Signs between a letter and punctuation enclose nothing, so that punctuation is left outside. */
export function withoutOuterPunctuation(line: string, { start, end }: TextRange): TextRange {
  while (start < end && PUNCTUATION.test(line.charAt(start)) && LETTER.test(line.charAt(start - 1)))
    start += 1;
  while (start < end && PUNCTUATION.test(line.charAt(end - 1)) && LETTER.test(line.charAt(end))) end -= 1;
  return { start, end };
}

/**
 * A part of a line between two marks' bounds. A sign that touches a mark's own always counts; one between blanks
 * never does.
 */
export function escapeWords(
  line: string,
  { start, end }: TextRange,
  counting: ReadonlySet<string>,
  isMarked: boolean,
): string {
  const escapeSigns = (part: string, partStart: number) =>
    part.replace(SPECIAL, (signs, delimiter: string | undefined, offset: number) => {
      if (delimiter === undefined && !signs.startsWith("=")) return withBackslashes(signs);
      const from = partStart + offset;
      const to = from + signs.length;
      const [blankBefore, blankAfter] = [isBlank(line[from - 1]), isBlank(line[to])];
      const touches =
        (from === start && (isMarked || !blankBefore)) || (to === end && (isMarked || !blankAfter));
      const encloses =
        counting.has(signs.charAt(0)) &&
        !(signs[0] !== "`" && blankBefore && blankAfter) &&
        !isWithinWord(line, from, to);
      return touches || encloses ? withBackslashes(signs) : signs;
    });

  let at = start;
  return line
    .slice(start, end)
    .split(ADDRESS)
    .map((part, index) => {
      const partStart = at;
      at += part.length;
      const escaped = escapeSigns(part, partStart);
      const address = index % 2 === 1 && escaped !== part ? extractLinks(part)[0]?.url : undefined;
      // A backslash within would become part of the address.
      return address
        ? `<${address}>${escapeSigns(part.slice(address.length), partStart + address.length)}`
        : escaped;
    })
    .join("");
}

const ITEM = /^([-*]|(\d{1,9})[.)])\s+(?=\S)/;
/** Also the line below a table's head, which would hide the cells that have no column. */
const RULE = /^[|:\s]*[-=][-=|:\s]*$|^([*_])(?:\s*\1)*\s*$/;
const OPENER = /^(?:#(?=#{0,5}(?:\s|$))|\+(?=\s|$)|>|```+(?!.*`)|~~~+)/;

function escapeOpener(line: string): string {
  if (RULE.test(line))
    return line.replace(/^([|:\s]*)([-=])|[*_]/g, (signs) => `${signs.slice(0, -1)}\\${signs.slice(-1)}`);
  return line.replace(OPENER, withBackslashes);
}

const escapeMarker = (line: string) => line.replace(/^(?:\d{1,9}(?=[.)])|(?=[-*]))(?=\S(?:\s|$))/, "$&\\");

/**
 * Takes the written lines of a block in turn, and escapes what would begin another one. A list stays a list where
 * a reader counts it as the text does. `follows` says what must part the line from the one before it: nothing, a
 * forced line break, or an empty line.
 */
export function createLineGuard() {
  /** The items around the line, each with the column of its words. */
  const items: { column: number; number: number | null }[] = [];
  let previous: "blank" | "item" | "words" = "blank";

  return (line: string): { text: string; follows: "line" | "gap" | null } => {
    const words = line.trimStart();
    if (words === "") {
      previous = "blank";
      return { text: "", follows: null };
    }
    let indent = line.slice(0, -words.length).replaceAll("\t", "    ").length;
    let sibling: (typeof items)[number] | undefined;
    while ((items.at(-1)?.column ?? 0) > indent) sibling = items.pop();
    const around = items.at(-1)?.column ?? 0;
    // Further in, the words would be code.
    if (previous !== "words") indent = Math.min(indent, around + 3);

    const item = RULE.test(words) ? null : ITEM.exec(words);
    const number = item?.[2] === undefined ? null : Number(item[2]);
    const isCounted =
      number === null || (String(number) === item?.[2] && (sibling?.number ?? number - 1) === number - 1);
    let text: string;
    let follows: "line" | "gap" | null = previous === "blank" ? null : "line";
    if (item && isCounted) {
      const marker = item[1] as string;
      items.push({ column: indent + marker.length + 1, number });
      // A second one, as in the date "2. 5.", would begin a list within the list.
      const rest = escapeMarker(escapeOpener(words.slice(item[0].length)));
      text = `${marker} ${rest}`;
      previous = "item";
    } else {
      if (sibling && follows) follows = "gap";
      text = escapeMarker(escapeOpener(words));
      previous = "words";
    }
    return { text: " ".repeat(indent) + text, follows };
  };
}
