/*
 * Reads one paragraph element of a word-processing document into its text, inline marks, heading
 * level and list level. readStyleLevels turns the style sheet into a map from style id to heading
 * level, and readParagraph takes that map as an argument. The content is walked recursively, and
 * each run appends to the same growing text, so the offsets of a mark are positions in the whole
 * paragraph and the runs must be visited in document order. Heading and list level come from the
 * paragraph's own properties, apart from that walk.
 */
import { INLINE_MARK_TYPES, type InlineMarkType, type MarkedText } from "@/domain";
import { attribute, childNamed, elementsOf, localName, textOf, type XmlElement } from "./xml";

/** The heading level of each style that the file names, by its id: 0 for none, else 1 to 3. */
export type StyleLevels = ReadonlyMap<string, number>;

export interface Paragraph extends MarkedText {
  heading: number;
  /** 0 to 8; null outside a list. */
  listLevel: number | null;
}

/** Only these are walked into, which leaves out pictures, equations, deletions and moved-from text. */
const WRAPPERS = new Set("hyperlink ins smartTag sdt sdtContent fldSimple customXml moveTo".split(" "));

/**
 * A child of a run that is neither text nor listed here adds nothing to the text.
 */
const RUN_CHARACTERS = new Map(Object.entries({ tab: "\t", br: "\n", cr: "\n", noBreakHyphen: "-" }));

/** The properties of a run that switch each type on. Of code only the font tells. */
const SWITCHES: Record<InlineMarkType, readonly string[]> = {
  bold: ["b"],
  italic: ["i"],
  underline: ["u"],
  strike: ["strike", "dstrike"],
  monospace: [],
  highlight: [],
};

const MONOSPACE_FONT =
  /^(courier|consolas|menlo|monaco|lucida console|source code|fira (code|mono)|jetbrains mono|dejavu sans mono|cascadia)/i;

/**
 * "Heading 2" and "heading2" give 2, "heading 7" is capped to 3, and "Heading 10" doesn't match,
 * because one digit must end the name, so it gives 0.
 */
function headingOfName(name: string): number {
  if (/^title$/i.test(name)) return 1;
  return Math.min(Number(/^heading\s*([1-9])$/i.exec(name)?.[1] ?? 0), 3);
}

export function readStyleLevels(styles: XmlElement): StyleLevels {
  const levels = new Map<string, number>();
  for (const style of elementsOf(styles)) {
    if (localName(style.name) !== "style") continue;
    const id = attribute(style, "styleId");
    const name = attribute(childNamed(style, "name"), "val");
    // Styles that are no headings are stored too, as 0. That 0 keeps headingOfStyle from falling
    // back to the id, which it does only for ids the map lacks.
    if (id && name) levels.set(id, headingOfName(name));
  }
  return levels;
}

function headingOfStyle(id: string | undefined, levels: StyleLevels): number {
  return id ? (levels.get(id) ?? headingOfName(id)) : 0;
}

function propertiesOf(element: XmlElement, name: "pPr" | "rPr"): XmlElement[] {
  const properties = childNamed(element, name);
  return properties ? elementsOf(properties) : [];
}

/**
 * The bare presence of a property switches it on: without a value the test sees "" and answers
 * true. Only an explicit "0", "false", "off" or "none" switches it off.
 */
function isOn(property: XmlElement): boolean {
  return !/^(0|false|off|none)$/i.test(attribute(property, "val") ?? "");
}

function runTypes(run: XmlElement): Set<InlineMarkType> {
  const types = new Set<InlineMarkType>();
  for (const property of propertiesOf(run, "rPr")) {
    const name = localName(property.name);
    const type = INLINE_MARK_TYPES.find((each) => SWITCHES[each].includes(name));
    if (type && isOn(property)) types.add(type);
    if (name !== "rFonts") continue;
    const font = attribute(property, "ascii") ?? attribute(property, "hAnsi");
    if (MONOSPACE_FONT.test(font ?? "")) types.add("monospace");
  }
  return types;
}

function addRunText(into: MarkedText, run: XmlElement): void {
  const start = into.text.length;
  for (const child of elementsOf(run)) {
    const name = localName(child.name);
    into.text += name === "t" ? textOf(child) : (RUN_CHARACTERS.get(name) ?? "");
  }
  const end = into.text.length;
  // Each mark covers all that the run added. A run that added nothing gives no marks, so none is
  // ever empty.
  if (end > start) for (const type of runTypes(run)) into.marks.push({ start, end, type });
}

function addParagraphContent(into: MarkedText, parent: XmlElement): void {
  for (const child of elementsOf(parent)) {
    const name = localName(child.name);
    if (name === "r") addRunText(into, child);
    else if (WRAPPERS.has(name)) addParagraphContent(into, child);
  }
}

export function readParagraph(element: XmlElement, levels: StyleLevels): Paragraph {
  const paragraph: Paragraph = { text: "", marks: [], heading: 0, listLevel: null };
  addParagraphContent(paragraph, element);
  for (const property of propertiesOf(element, "pPr")) {
    const name = localName(property.name);
    if (name === "pStyle") paragraph.heading = headingOfStyle(attribute(property, "val"), levels);
    // A numId of "0" takes the paragraph out of any list, so listLevel stays null.
    if (name === "numPr" && attribute(childNamed(property, "numId"), "val") !== "0") {
      // A missing or unreadable level becomes NaN and then 0. The next line keeps the rest in
      // range: "12" gives 8 and "-1" gives 0.
      const level = Math.trunc(Number(attribute(childNamed(property, "ilvl"), "val"))) || 0;
      paragraph.listLevel = Math.min(Math.max(level, 0), 8);
    }
  }
  return paragraph;
}
