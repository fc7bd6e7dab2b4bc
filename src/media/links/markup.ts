import { Parser } from "htmlparser2";

const MAX_HEAD_LENGTH = 200_000;
/** No head is nested, and the parser takes seconds for a page of tags that are only opened. */
const MAX_DEPTH = 100;

/** By their names in lower case, decoded. */
export type Attributes = Readonly<Record<string, string>>;

export interface PageHead {
  title: string;
  /** In the page's order. */
  meta: Attributes[];
  link: Attributes[];
  base: Attributes[];
}

/** Reads what stands before the end of a page's head. */
export function readHead(page: string): PageHead {
  const head: PageHead = { title: "", meta: [], link: [], base: [] };
  let depth = 0;
  let titles = 0;
  let inTitle = false;
  const parser = new Parser({
    onopentag(name, attributes) {
      depth += 1;
      if (name === "body" || depth > MAX_DEPTH) parser.pause();
      if (name === "meta" || name === "link" || name === "base") head[name].push(attributes);
      if (name === "title") inTitle = ++titles === 1;
    },
    ontext(text) {
      if (inTitle) head.title += text;
    },
    onclosetag(name) {
      depth -= 1;
      if (name === "title") inTitle = false;
      if (name === "head") parser.pause();
    },
  });
  parser.write(page.slice(0, MAX_HEAD_LENGTH));
  return head;
}

/** On one line and cut; null when nothing is left. */
export function clean(text: string | undefined, maxLength: number): string | null {
  const line = (text ?? "").replace(/\s+/g, " ").trim();
  return line.slice(0, maxLength).replace(/[\ud800-\udbff]$/, "") || null;
}
