import { SEARCH_MATCH_END, SEARCH_MATCH_START } from "@/domain";
import { onOneLine } from "./mediaLabels";

export interface SnippetSegment {
  text: string;
  match: boolean;
}

/** Cuts a snippet at its match markers. A marker without its partner is dropped; no segment is empty. */
export function parseSnippet(snippet: string): SnippetSegment[] {
  const segments: SnippetSegment[] = [];
  let rest = snippet;
  for (;;) {
    const start = rest.indexOf(SEARCH_MATCH_START);
    const end = start < 0 ? -1 : rest.indexOf(SEARCH_MATCH_END, start);
    if (end < 0) break;
    segments.push(
      { text: rest.slice(0, start), match: false },
      { text: rest.slice(start + 1, end), match: true },
    );
    rest = rest.slice(end + 1);
  }
  segments.push({
    text: rest.replaceAll(SEARCH_MATCH_START, "").replaceAll(SEARCH_MATCH_END, ""),
    match: false,
  });
  return segments.filter(({ text }) => text !== "");
}

/** The snippet without its markers, on one line. */
export function plainSnippet(snippet: string): string {
  return onOneLine(
    parseSnippet(snippet)
      .map(({ text }) => text)
      .join(""),
  );
}
