import { locateEdit, sliceMarks, type TextRange } from "@/domain";
import type { Piece } from "./pieces";
import { isText, readRichText } from "./richText";

/** What the field is to show. */
export interface Drawing {
  text: string;
  pieces: readonly Piece[];
  /** The look of the closing span, which takes what is typed on an empty last line. */
  closingLook: string;
}

/** A span to be: `text` null is the closing one. */
interface Wanted {
  text: string | null;
  look: string;
}

const isSpan = (node: Node | undefined): node is HTMLElement => node?.nodeName === "SPAN";
const lookOf = (span: HTMLElement) => span.getAttribute("style") ?? "";

/** The span's only child; none when it is no span or the browser has put more into it. */
function contentOf(node: Node | undefined): Node | null {
  return isSpan(node) && node.firstChild === node.lastChild ? node.firstChild : null;
}

function shows(node: Node | undefined, wanted: Wanted | undefined): boolean {
  if (!isSpan(node) || lookOf(node) !== wanted?.look) return false;
  const content = contentOf(node);
  return isText(content) ? content.data === wanted.text : content?.nodeName === "BR" && wanted.text === null;
}

function setLook(span: HTMLElement, look: string) {
  if (lookOf(span) !== look) span.style.cssText = look;
}

function createSpan(page: Document, { text, look }: Wanted): HTMLElement {
  const span = page.createElement("span");
  setLook(span, look);
  span.append(text ?? page.createElement("br"));
  return span;
}

/** Makes a span of ours show other text by the smallest change. False for any other node. */
function reuse(node: Node | undefined, { text, look }: Wanted): boolean {
  const content = contentOf(node);
  if (!isSpan(node) || !isText(content) || text === null) return false;
  const { start, removedEnd, insertedEnd } = locateEdit(content.data, text);
  if (content.data !== text) content.replaceData(start, removedEnd - start, text.slice(start, insertedEnd));
  setLook(node, look);
  return true;
}

/** Turns a row of the root's children, which ends before `limit`, into the wanted spans. True if it changed. */
function patchRow(root: HTMLElement, row: ChildNode[], wanted: Wanted[], limit: Node | null): boolean {
  const shared = Math.min(row.length, wanted.length);
  let head = 0;
  while (head < shared && shows(row[head], wanted[head])) head += 1;
  let tail = 0;
  while (head + tail < shared && shows(row.at(-1 - tail), wanted.at(-1 - tail))) tail += 1;

  const stale = row.slice(head, row.length - tail);
  const fresh = wanted.slice(head, wanted.length - tail);
  const following = row[row.length - tail] ?? limit;
  fresh.forEach((span, index) => {
    const node = stale[index];
    if (reuse(node, span)) return;
    root.insertBefore(createSpan(root.ownerDocument, span), node ?? following);
    node?.remove();
  });
  for (const node of stale.slice(fresh.length)) node.remove();
  return stale.length + fresh.length > 0;
}

function spansOf({ text, pieces }: Drawing, range: TextRange): Wanted[] {
  const part = text.slice(range.start, range.end);
  return sliceMarks(pieces, range).map(({ start, end, look }) => ({ text: part.slice(start, end), look }));
}

const spansFrom = (drawing: Drawing, start: number): Wanted[] => [
  ...spansOf(drawing, { start, end: drawing.text.length }),
  { text: null, look: drawing.closingLook },
];

/** Changes only the spans that differ from the drawing. True if there were any. */
export function drawSpans(root: HTMLElement, drawing: Drawing): boolean {
  return patchRow(root, [...root.childNodes], spansFrom(drawing, 0), null);
}

/**
 * Draws around a running composition, which breaks when its text node is moved or its text written: the node
 * stays, and text of another look is carved off it. Does nothing where the browser has left another shape.
 */
export function drawAround(root: HTMLElement, drawing: Drawing, node: Text, composed: TextRange): void {
  const span = node.parentElement;
  if (!span || span.parentNode !== root || !isSpan(span) || node.previousSibling) return;
  const [nodeStart = 0] = readRichText(root, [{ node, offset: 0 }]).offsets;
  const nodeEnd = nodeStart + node.length;
  const piece = drawing.pieces.find(({ end }) => end >= composed.end);
  if (!piece || composed.start < nodeStart || composed.end > nodeEnd) return;

  const start = Math.max(nodeStart, Math.min(piece.start, composed.start));
  const end = Math.min(nodeEnd, piece.end);
  const isClosing = node.nextSibling !== null;
  if (isClosing && end < drawing.text.length) return;
  if (end < nodeEnd) node.deleteData(end - nodeStart, nodeEnd - end);
  if (start > nodeStart) node.deleteData(0, start - nodeStart);
  setLook(span, piece.look);

  const children = [...root.childNodes];
  const place = children.indexOf(span);
  patchRow(root, children.slice(0, place), spansOf(drawing, { start: 0, end: start }), span);
  if (!isClosing) patchRow(root, children.slice(place + 1), spansFrom(drawing, end), null);
}
