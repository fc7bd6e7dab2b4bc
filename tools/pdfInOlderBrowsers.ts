import type { Plugin } from "vite";

const NO_SPACE_OR_MARK = String.raw`[^\s\p{P}<>]`;
const OF_A_HOST = String.raw`(?:[^\s\p{P}<>]|-){1,63}`;

/** What the PDF library writes in a way that browsers of 2023 don't know, and the same in a way that they do. */
const LINES = [
  {
    // Without `round()`, which came with Chromium 125 and Firefox 118, the pages have no size at all.
    file: "build/pdf.mjs",
    times: 2,
    line: /`round\(down, (var\(--total-scale-factor\) \* \$\{page(?:Width|Height)\}px), var\(--scale-round-[xy]\)\)`/g,
    rewrite: (line: string, exact: string) =>
      `(CSS.supports("width", "round(down, 1px, 1px)") ? ${line} : \`calc(${exact})\`)`,
  },
  {
    // It finds the addresses in a text by sets of characters less others, which came with Chromium 112.
    file: "web/pdf_viewer.mjs",
    times: 1,
    line: String.raw`/\b(?:https?:\/\/|mailto:|www\.)(?:[\S--[\p{P}<>]]|\/|[\S--[\[\]]]+[\S--[\p{P}<>]])+|(?=\p{L})[\S--[@\p{Ps}\p{Pe}<>]]{1,64}@([\S--[[\p{P}--\-]<>]]{1,63}(?:\.[\S--[[\p{P}--\-]<>]]{1,63})+)/gv`,
    rewrite: () =>
      String.raw`/\b(?:https?:\/\/|mailto:|www\.)(?:${NO_SPACE_OR_MARK}|\/|[^\s\[\]]+${NO_SPACE_OR_MARK})+|(?=\p{L})[^\s@\p{Ps}\p{Pe}<>]{1,64}@(${OF_A_HOST}(?:\.${OF_A_HOST})+)/gu`,
  },
];

/** Rewrites these lines, and fails the build when a new version of the library has others. */
export const pdfInOlderBrowsers = (): Plugin => ({
  name: "pdf-in-older-browsers",
  apply: "build",
  transform: {
    filter: { id: /\/pdfjs-dist\/legacy\/(build\/pdf|web\/pdf_viewer)\.mjs$/ },
    handler(code, id) {
      const found = LINES.filter(({ file }) => id.endsWith(file));
      const rewritten = found.reduce((text, { line, rewrite, times }) => {
        let count = 0;
        const next = text.replaceAll(line, (...match: [string, string]) => {
          count += 1;
          return rewrite(...match);
        });
        if (count !== times)
          this.error("The PDF library has changed a line that older browsers need rewritten.");
        return next;
      }, code);
      return { code: rewritten, map: null };
    },
  },
});
