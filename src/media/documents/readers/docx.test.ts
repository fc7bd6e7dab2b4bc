/*
 * Runs `readDocx` on small Word files built in memory and compares text, marks and refusals. The
 * first table covers the content of the body, the next how parts are found, and the last the files
 * that are refused. Marks are written as a type with a start and an exclusive end, counted in the
 * resulting text.
 */
import { expect, test } from "vitest";
import {
  wordParagraph as p,
  wordRun as r,
  withListedSize,
  wordFile,
  wordList,
  wordStyle,
  wordTable,
  zipOf,
} from "@/testing/documents";
import { marksOf } from "@/testing/marks";
import { readDocx } from "./docx";

const BOLD = "<w:b/>";
const control = (content: string) => `<w:sdt><w:sdtContent>${content}</w:sdtContent></w:sdt>`;
/**
 * With `__proto__` as an id, the lookup of styles must treat ids as plain data. "constructor",
 * which no style here defines, must give no heading.
 */
const STYLES = '<w:styles><w:style w:styleId="__proto__"><w:name w:val="heading 2"/></w:style></w:styles>';

// Each row holds a name, the body, the text and the marks. In "lists", level 1 gives two spaces
// and "- ", so the bold "a" stands at 4-5; level 12 is indented by 16 spaces, as level 8 would be.
test.for<[string, string, string, string]>([
  ["runs", p(r("Hello", BOLD) + r(" world")), "Hello world", "bold 0-5"],
  [
    "switches",
    p(r("a", '<w:b w:val="0"/><w:u w:val="None"/>') + r("b", '<w:u w:val="single"/><w:dstrike/>')),
    "ab",
    "underline 1-2, strike 1-2",
  ],
  [
    "fonts",
    p(r("a", '<w:rFonts w:hAnsi="Courier New"/>') + r("b", '<w:rFonts w:asciiTheme="Courier"/>')),
    "ab",
    "monospace 0-1",
  ],
  [
    "headings",
    ["Title", "__proto__", "Heading6", "Subtitle", "constructor"].map((id) => p("x", wordStyle(id))).join(""),
    "x\nx\nx\nx\nx",
    "heading 0-1, heading2 2-3, heading3 4-5",
  ],
  [
    "lists",
    p(r("a", BOLD), wordList(1)) + p(" ", wordList(0)) + p("b", wordList(12)) + p("c", wordList(0, 0)),
    `  - a\n${" ".repeat(16)}- b\nc`,
    "bold 4-5",
  ],
  ["blank lines", p("") + p("a") + p("") + p("") + p("b") + p(""), "a\n\nb", ""],
  [
    "tables",
    wordTable(
      [p("a"), "", p("b") + p("") + p("c")],
      [p(`<w:r><w:t>d</w:t><w:tab/><w:br/></w:r>${r("e", BOLD)}`), wordTable([p("f"), p("g")])],
    ),
    "a\t\tb c\nd e\tf g",
    "bold 9-10",
  ],
  [
    "content controls in a table",
    `<w:tbl>${control(`<w:tr><w:tc>${control(p("a"))}</w:tc>${control(`<w:tc>${p("b")}</w:tc>`)}</w:tr>`)}</w:tbl>`,
    "a\tb",
    "",
  ],
  [
    "tracked changes and fields",
    control(
      p(
        `<w:ins>${r("in")}</w:ins><w:del>${r("out")}</w:del><w:moveFrom>${r("out")}</w:moveFrom>` +
          `<w:r><w:instrText>PAGE</w:instrText><w:noBreakHyphen/></w:r><w:fldSimple>${r("7")}</w:fldSimple>`,
      ),
    ),
    "in-7",
    "",
  ],
])("%s", ([, body, text, marks]) => {
  expect(readDocx(wordFile(body, STYLES))).toEqual({ ok: true, text, marks: marksOf(marks), clipped: false });
});

test.for([
  ["a number in its name", "word/document2.xml", {}],
  [
    "a name that only the package tells",
    "word/main.xml",
    {
      "_rels/.rels":
        '<a><b Type="x/styles" Target="c"/><b Type="x/officeDocument" Target="/word/main.xml"/></a>',
    },
  ],
] as const)("the document's part may have %s", ([, name, relationships]) => {
  // The id "a1" says nothing of a heading, so the mark shows that the numbered style part was
  // found and read.
  const styles = '<w:styles><w:style w:styleId="a1"><w:name w:val="Title"/></w:style></w:styles>';
  const document = `<w:document><w:body>${p("Plan", wordStyle("a1"))}</w:body></w:document>`;
  const file = zipOf({ ...relationships, [name]: document, "word/styles2.xml": styles });
  expect(readDocx(file)).toMatchObject({ text: "Plan", marks: marksOf("heading 0-4") });
});

test("a broken style part costs only its names, and a long text is cut with its marks", () => {
  // The heading is found by the id "Heading1" here, and its mark ends with the cut text at 150000,
  // not at 150001.
  const result = readDocx(wordFile(p("x".repeat(150_001), wordStyle("Heading1")), "<broken"));
  expect(result).toMatchObject({ clipped: true, marks: marksOf("heading 0-150000") });
});

// Broken styles are forgiven, yet a style part of 13,000,000 bytes passes the limit of 12,582,912
// and has the whole file refused. In the last row the part unpacks to far more than the 500 bytes
// listed.
test.for<[string, () => Uint8Array, string]>([
  ["no zip", () => new Uint8Array(100), "malformed"],
  ["no document part", () => zipOf({ "word/styles.xml": "<a/>" }), "malformed"],
  ["no body", () => zipOf({ "word/document.xml": "<w:document/>" }), "malformed"],
  ["a document type", () => wordFile("<!DOCTYPE a>"), "malformed"],
  ["65 levels", () => wordFile("<a>".repeat(63) + "</a>".repeat(63)), "too_large"],
  ["a style part that is too large", () => wordFile(p("a"), " ".repeat(13_000_000)), "too_large"],
  ["a part larger than it is listed", () => withListedSize(wordFile(p("a".repeat(1e6))), 500), "malformed"],
])("%s is refused", ([, file, reason]) => {
  expect(readDocx(file())).toEqual({ ok: false, reason });
});
