/*
 * Checks how web addresses are found in running text, which host they are said to open, and how
 * they are shortened or masked for display. The extraction tests cover sentence punctuation,
 * scripts without spaces, right-to-left text, e-mail addresses and forgotten blanks after a full
 * stop. Labels are tested at the default maximum of 44 units.
 */
import { expect, test } from "vitest";
import { compactLinkLabel } from "./linkLabel";
import { extractLinks, maskLinks } from "./links";

test.each([
  ["See https://a.example/x.", ["https://a.example/x"]],
  ["(https://a.example/x)", ["https://a.example/x"]],
  ["(https://a.example/x_(y))", ["https://a.example/x_(y)"]],
  ["https://a.example/(y.)", ["https://a.example/(y.)"]],
  ["https://a.example/x_(y).", ["https://a.example/x_(y)"]],
  ["(https://a.example/x_(y_(z))), so", ["https://a.example/x_(y_(z))"]],
  ["https://a.example/a。次の文「b.com/人々・犬」", ["https://a.example/a", "https://b.com/人々・犬"]],
  [
    "（https://a.example/水（星））とhttps://b.example！",
    ["https://a.example/水（星）", "https://b.example"],
  ],
  ["xhttp://a.b<i> “http://c.d”", ["http://a.b", "http://c.d"]],
  ["a.com:8080/p?q, www.b.unlisted, c.unlisted", ["https://a.com:8080/p?q", "https://www.b.unlisted"]],
  ["a.co.uk b.com.unlisted c.club", ["https://a.co.uk", "https://b.com", "https://c.club"]],
  ["me@a.com _a.com /a.com a.com-x a.com@x a.comx", []],
  ["jan.de.vries@a.example, x+me.co_o'b-c@a.example, a.com/@me", ["https://a.com/@me"]],
  [
    "https://a.example/1، https://a.example/2؛ https://a.example/3؟ https://a.example/4۔ https://a.example/5।",
    [1, 2, 3, 4, 5].map((page) => `https://a.example/${page}`),
  ],
  ["\u2066https://a.example/x\u2069. \u200Fb.com/y.\u200F", ["https://a.example/x", "https://b.com/y"]],
  [
    "ל-a.com בb.com/x بـc.com עברית.com",
    ["https://a.com", "https://b.com/x", "https://c.com", "https://עברית.com"],
  ],
  [
    "the doctor.So? Then.To:15. 1.To do main.cc Site.ORG a.io.It",
    ["https://main.cc", "https://Site.ORG", "https://a.io"],
  ],
  [
    "www.doctor.So doctor.So/so HTTP://doctor.So",
    ["https://www.doctor.So", "https://doctor.So/so", "HTTP://doctor.So"],
  ],
  ["https://a.com a.com http://a.com", ["https://a.com", "http://a.com"]],
  ["http://--/x https://...", []],
  [null, []],
])("%j holds %j", (text, urls) => {
  expect(extractLinks(text).map((link) => link.url)).toEqual(urls);
});

test("a link names its bare host, and how it was written when that had no scheme", () => {
  // The strict comparison matters: it also fails when `written` is present but undefined, where
  // the looser one would pass.
  expect(extractLinks("HTTP://me:pw@WWW.Site.org:80/A Café.PT")).toStrictEqual([
    { url: "HTTP://me:pw@WWW.Site.org:80/A", host: "site.org" },
    { url: "https://Café.PT", host: "café.pt", written: "Café.PT" },
  ]);
});

test.each([
  "http://a.example\\@b.example/c",
  "http://a.example@b.example@c.example:80/d",
  "HTTP://a.example?@b.example",
  "http://me@a.example/@b.example",
])("%s names the host that a browser opens", (address) => {
  // The platform's own URL parser supplies the expected host. In the first address the backslash
  // ends the host, so what follows the at sign is path; in the second, the last at sign decides.
  expect(extractLinks(address).map(({ host }) => host)).toEqual([new URL(address).hostname]);
});

test("the search through a long text of mixed scripts ends before the test's time is up", () => {
  // 180,000 units in which Latin letters follow Hebrew ones, so a host may begin at each "b". The
  // bound on the number of labels keeps each attempt short; without it this test would run into
  // its time limit.
  expect(extractLinks("אb.".repeat(60_000))).toEqual([]);
});

/**
 * 45 units, so an address that carries it is over the maximum whatever its length, and its label
 * must leave the query out.
 */
const QUERY = `?${"q".repeat(44)}`;

// The first address is exactly 44 units long and stays whole. For the 40-unit host, the lead takes
// 43 units and leaves room for 1, below the minimum of 8, so an ellipsis replaces the name.
test.each([
  [`https://a.com/${"x".repeat(30)}`, `https://a.com/${"x".repeat(30)}`],
  [`https://me@www.a.com:81/caf%C3%A9.HTML${QUERY}`, "a.com:81 › café"],
  [`https://a.com/b/%E0%/${QUERY}`, "a.com › … › %E0%"],
  [`https://a.com//${QUERY}`, "a.com"],
  [`https://a.com\\@b.com/c\\d${QUERY}`, "a.com › … › d"],
  [`https://a.com/${"x".repeat(40)}`, `a.com › ${"x".repeat(35)}…`],
  [`https://a.com/${"😀".repeat(20)}`, `a.com › ${"😀".repeat(17)}…`],
  [`https://${"h".repeat(40)}/name`, `${"h".repeat(40)} › …`],
  [`https://${"h".repeat(45)}/name`, `${"h".repeat(43)}…`],
  ["x".repeat(45), `${"x".repeat(43)}…`],
])("%s is labelled %s", (url, label) => {
  expect(compactLinkLabel(url)).toBe(label);
});

test("masking keeps the sentence around an address", () => {
  expect(maskLinks("Read (https://www.A.com/x). Or b.org, not http://--")).toBe(
    "Read (🔗 a.com). Or 🔗 b.org, not http://--",
  );
  expect(maskLinks("（https://a.com/x）とhttps://b.org/y_(z)。次")).toBe("（🔗 a.com）と🔗 b.org。次");
  expect(maskLinks(null)).toBe("");
});
