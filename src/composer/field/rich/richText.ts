// The rich field holds one span with one text node for each run, and a closing `<span><br></span>` that
// makes an empty last line visible. A browser's own edits leave other shapes behind until the next draw.

export interface DomPoint {
  node: Node;
  offset: number;
}

export const isText = (node: Node | null | undefined): node is Text => node?.nodeType === Node.TEXT_NODE;

/** The text as it shows, whatever its shape, and the offsets in it of the given points. */
export function readRichText(
  root: HTMLElement,
  points: readonly DomPoint[] = [],
): { text: string; offsets: number[] } {
  const offsets = points.map(() => 0);
  let text = "";
  // After a `<br>` or a block: it makes a line break only if something follows.
  let lineClosed = false;

  function openLine() {
    if (lineClosed) text += "\n";
    lineClosed = false;
  }

  function visit(node: Node) {
    if (isText(node)) {
      if (node.data) openLine();
      points.forEach((point, index) => {
        if (point.node === node) offsets[index] = text.length + point.offset;
      });
      text += node.data;
    } else if (node.nodeName === "BR") {
      openLine();
      lineClosed = true;
    } else if (node.nodeName === "DIV") {
      lineClosed ||= text !== "" && !text.endsWith("\n");
      openLine();
      visitChildren(node);
      closeBlock();
    } else {
      visitChildren(node);
    }
  }

  function visitChildren(parent: Node) {
    let child = parent.firstChild;
    for (let place = 0; ; place += 1) {
      points.forEach((point, index) => {
        if (point.node === parent && point.offset === place)
          offsets[index] = text.length + Number(lineClosed);
      });
      if (!child) return;
      visit(child);
      child = child.nextSibling;
    }
  }

  /** A line feed at the very end of a block shows no further line, just like a `<br>` there. */
  function closeBlock() {
    if (!lineClosed && text.endsWith("\n")) text = text.slice(0, -1);
    lineClosed = true;
  }

  visitChildren(root);
  closeBlock();
  return { text, offsets: offsets.map((offset) => Math.min(offset, text.length)) };
}

/**
 * Reads the text with the selection's anchor and focus, or with no offsets when the selection is elsewhere.
 * One key press asks many times, so the spans are walked again only after they or the selection changed.
 */
export function createRichReader(root: HTMLElement): () => ReturnType<typeof readRichText> {
  let last: { points: DomPoint[]; reading: ReturnType<typeof readRichText> } | null = null;
  const changes = new MutationObserver(() => {
    last = null;
  });
  changes.observe(root, { subtree: true, childList: true, characterData: true });
  return () => {
    const points = selectedPoints(root);
    const isSame = (known: DomPoint[]) =>
      known.length === points.length &&
      known.every(
        ({ node, offset }, index) => node === points[index]?.node && offset === points[index].offset,
      );
    if (changes.takeRecords().length > 0 || !last || !isSame(last.points)) {
      last = { points, reading: readRichText(root, points) };
    }
    return last.reading;
  };
}

function selectedPoints(root: HTMLElement): DomPoint[] {
  const {
    anchorNode,
    anchorOffset = 0,
    focusNode,
    focusOffset = 0,
  } = root.ownerDocument.getSelection() ?? {};
  if (!anchorNode || !focusNode || !root.contains(anchorNode) || !root.contains(focusNode)) return [];
  return [
    { node: anchorNode, offset: anchorOffset },
    { node: focusNode, offset: focusOffset },
  ];
}

/** The point of an offset in a drawn field. At a border it is the end of the earlier run, where browsers type. */
export function pointAt(root: HTMLElement, offset: number): DomPoint {
  let start = 0;
  for (let span = root.firstChild; span; span = span.nextSibling) {
    const node = span.firstChild;
    if (!isText(node)) return { node: span, offset: 0 };
    const end = start + node.length;
    const opensLastLine = offset === end && node.data.endsWith("\n") && !isText(span.nextSibling?.firstChild);
    if (offset <= end && !opensLastLine) return { node, offset: offset - start };
    start = end;
  }
  return { node: root, offset: root.childNodes.length };
}
