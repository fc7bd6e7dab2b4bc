import type { Plugin } from "postcss";

const SHEET = "pdfjs-dist/legacy/web/pdf_viewer.css";
const CONTAINER = ".pdf-pages";

/** What draws pages, their text and their links. The rest dresses editors, dialogs and side bars that we lack. */
const NEEDED = /^(:root$|\.(pdfViewer|textLayer|annotationLayer)\b|\[data-main-rotation)/;

/** The PDF library's style sheet is written for a page of its own. This keeps it inside the box of the pages. */
export const confinePdfStyles: Plugin = {
  postcssPlugin: "confine-pdf-styles",
  Once(sheet) {
    if (!sheet.source?.input.file?.replaceAll("\\", "/").includes(SHEET)) return;
    sheet.each((node) => {
      if (node.type !== "rule") return void node.remove();
      const needed = node.selectors.filter((selector) => NEEDED.test(selector));
      if (needed.length === 0) return void node.remove();
      node.selectors = needed.map((selector) =>
        selector === ":root" ? CONTAINER : `${CONTAINER} ${selector}`,
      );
    });
    // Its icons and cursors belong to those editors too.
    sheet.walkDecls((declaration) => {
      if (declaration.value.includes("images/")) declaration.remove();
    });
  },
};
