/*
 * Pins down what parseXml refuses and with which reason, where its limits lie, and how textOf and
 * attribute answer on the parsed tree.
 */
import { expect, test } from "vitest";
import { attribute, parseXml, textOf, XML_MAX_NODES } from "./xml";

const nested = (depth: number, inner = "") => "<a>".repeat(depth) + inner + "</a>".repeat(depth);

test.for([
  ["<a></b>", "malformed"],
  ["<a>", "malformed"],
  ["</a>", "malformed"],
  ["<?xml?><!-- only -->", "malformed"],
  ["<a b/>", "malformed"],
  ["<a b=c/>", "malformed"],
  ["<a><!-- open</a>", "malformed"],
  ["<![CDATA[x]]><a/>", "malformed"],
  ["<!DOCTYPE a><a/>", "unsupported"],
  [nested(65), "too_large"],
] as const)("%s is refused", ([source, reason]) => {
  expect(() => parseXml(source)).toThrow(expect.objectContaining({ name: "XmlError", reason }));
});

test("the limits themselves are allowed", () => {
  // Sixty-four open elements are allowed, even with an empty one inside the deepest.
  expect(parseXml(nested(64, "<b/>")).name).toBe("a");
  // With the enclosing element this makes exactly XML_MAX_NODES; the second wrapper below goes one
  // over.
  const full = "<b/>".repeat(XML_MAX_NODES - 1);
  expect(parseXml(nested(1, full)).children).toHaveLength(XML_MAX_NODES - 1);
  expect(() => parseXml(nested(2, full))).toThrow("xml too_large");
});

// Only the root's own text counts: that of child elements and whatever stands outside the root is
// left out.
test.for([
  ["before<a> </a >after<b>second</b>", " "],
  ["<a> <b>inner</b>\n  <b/>\n</a>", " "],
  ["<a>one<!-- c -->two<![CDATA[&lt; <]]></a>", "onetwo&lt; <"],
  ["<a>&#65;&#x1F600;&#0;&#xD800;&#9999999;</a>", "A😀"],
  ["<a>&#X41; &nbsp; & &amp;lt; &quot;</a>", '&#X41; &nbsp; & &lt; "'],
] as const)("the text of %s", ([source, text]) => {
  expect(textOf(parseXml(source))).toBe(text);
});

test("attributes answer to their local name, whatever it is", () => {
  // Of attributes with the same local name the last wins. "constructor" must give undefined, not
  // something inherited from Object.prototype.
  const element = parseXml(`<a w:val="1"val='2' __proto__="a &gt; b" w:val="3"/>`);
  const values = ["val", "__proto__", "constructor"].map((name) => attribute(element, name));
  expect(values).toEqual(["3", "a > b", undefined]);
});
