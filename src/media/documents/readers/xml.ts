/** A small parser for the XML of a Word file. It validates nothing and resolves no namespaces. */

export const XML_MAX_NODES = 600_000;
export const XML_MAX_DEPTH = 64;

export interface XmlElement {
  /** As written, with its prefix. */
  name: string;
  attrs: ReadonlyMap<string, string>;
  children: (XmlElement | string)[];
}

export class XmlError extends Error {
  override name = "XmlError";
  constructor(readonly reason: "malformed" | "unsupported" | "too_large") {
    super(`xml ${reason}`);
  }
}

const ENTITIES = new Map(Object.entries({ lt: "<", gt: ">", amp: "&", quot: '"', apos: "'" }));
const REFERENCE = /&(?:([a-z]{2,4})|#(\d{1,7})|#x([\da-fA-F]{1,6}));/g;
const TAG_NAME = /[^\s/>=]+/y;
const ATTRIBUTE = /\s*([^\s=/>]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/y;
const TAG_END = /\s*(\/?)>/y;
const NO_ATTRIBUTES: XmlElement["attrs"] = new Map();

function characterOf(code: number): string {
  const control = code < 0x20 && ![9, 10, 13].includes(code);
  const surrogate = code >= 0xd800 && code <= 0xdfff;
  return control || surrogate || code > 0x10ffff ? "" : String.fromCodePoint(code);
}

function decode(text: string): string {
  if (!text.includes("&")) return text;
  return text.replace(REFERENCE, (written, name?: string, decimal?: string, hex = "") => {
    if (name) return ENTITIES.get(name) ?? written;
    return characterOf(decimal ? Number(decimal) : Number.parseInt(hex, 16));
  });
}

/** The document element. One pass; it throws an `XmlError` and never gives a part of a tree. */
export function parseXml(source: string): XmlElement {
  const root: XmlElement = { name: "", attrs: NO_ATTRIBUTES, children: [] };
  const open: XmlElement[] = [];
  let nodes = 0;
  let at = 0;

  function match(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = at;
    const found = pattern.exec(source);
    if (found) at = pattern.lastIndex;
    return found;
  }

  /** What stands between the two markers, after which the scan goes on. */
  function enclosed(opening: string, closing: string): string {
    const start = at + opening.length;
    const end = source.indexOf(closing, start);
    if (end < 0) throw new XmlError("malformed");
    at = end + closing.length;
    return source.slice(start, end);
  }

  function addText(text: string): void {
    const parent = open.at(-1);
    if (!parent) throw new XmlError("malformed");
    parent.children.push(text);
    nodes += 1;
  }

  function readStartTag(): void {
    at += 1;
    const name = match(TAG_NAME)?.[0];
    let attrs: Map<string, string> | undefined;
    for (let found = match(ATTRIBUTE); found; found = match(ATTRIBUTE)) {
      attrs ??= new Map();
      attrs.set(found[1] as string, decode(found[2] ?? found[3] ?? ""));
    }
    const end = match(TAG_END);
    if (!name || !end) throw new XmlError("malformed");
    const staysOpen = end[1] === "";
    if (++nodes > XML_MAX_NODES || (staysOpen && open.length >= XML_MAX_DEPTH))
      throw new XmlError("too_large");
    const element = { name, attrs: attrs ?? NO_ATTRIBUTES, children: [] };
    (open.at(-1) ?? root).children.push(element);
    if (staysOpen) open.push(element);
  }

  for (let tag = source.indexOf("<"); tag >= 0; tag = source.indexOf("<", at)) {
    const parent = open.at(-1);
    if (parent && tag > at) {
      const text = source.slice(at, tag);
      // A lone space in a run of text counts; the indentation between elements doesn't.
      if (parent.children.length === 0 || /\S/.test(text)) addText(decode(text));
    }
    at = tag;
    if (source.startsWith("<!--", at)) enclosed("<!--", "-->");
    else if (source.startsWith("<![CDATA[", at)) addText(enclosed("<![CDATA[", "]]>"));
    else if (source.startsWith("<?", at)) enclosed("<?", "?>");
    // A document type can declare entities that grow without bound.
    else if (source.startsWith("<!", at)) throw new XmlError("unsupported");
    else if (!source.startsWith("</", at)) readStartTag();
    else if (enclosed("</", ">").trim() !== open.pop()?.name) throw new XmlError("malformed");
  }

  const [first] = elementsOf(root);
  if (!first || open.length > 0) throw new XmlError("malformed");
  return first;
}

export function localName(name: string): string {
  return name.slice(name.indexOf(":") + 1);
}

export function elementsOf(element: XmlElement): XmlElement[] {
  return element.children.filter((child) => typeof child !== "string");
}

/** The element's own text, without that of its descendants. */
export function textOf(element: XmlElement): string {
  return element.children.filter((child) => typeof child === "string").join("");
}

/** The first attribute of this local name, whatever its prefix. */
export function attribute(element: XmlElement | undefined, name: string): string | undefined {
  for (const [written, value] of element?.attrs ?? []) {
    if (localName(written) === name) return value;
  }
  return undefined;
}

/** The first child element of this local name. */
export function childNamed(element: XmlElement, name: string): XmlElement | undefined {
  return elementsOf(element).find((child) => localName(child.name) === name);
}
