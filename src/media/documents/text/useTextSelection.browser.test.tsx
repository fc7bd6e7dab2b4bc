/*
 * Selects text across a few drawn rows and checks that a copy takes its words from the whole text,
 * including rows that are not in the page. Each selection passes through the hook's listener
 * before the next, since what a selection means depends on the one before it.
 */
import { useRef } from "react";
import { expect, test } from "vitest";
import { render } from "vitest-browser-react";
import { textBlocks } from "./textBlocks";
import { useTextSelection } from "./useTextSelection";

/**
 * At 200 units each line fills a block by itself, so row numbers and line numbers agree. Row 2
 * begins at 402, after two lines and their feeds.
 */
const LINES = ["First", "Second", "Third", "Fourth", "Fifth"].map((line) => line.padEnd(200, "."));
const TEXT = LINES.join("\n");
const BLOCKS = textBlocks(TEXT);

/** The rows that a list would have drawn. */
function Rows({ drawn }: { drawn: number[] }) {
  const box = useRef<HTMLDivElement>(null);
  // The rows are written to `data-ends`, where the test can see that a selection has been handled.
  const ends = useTextSelection(box, TEXT, BLOCKS, () => {});
  return (
    <div ref={box} data-ends={ends.join()}>
      {drawn.map((row) => (
        <p key={row} data-row={row}>
          {LINES[row]}
          {"\n"}
        </p>
      ))}
    </div>
  );
}

type End = [row: number, offset: number];

test.for<[string, number[], [End, End][], string]>([
  [
    "two ends in different rows",
    [0, 1, 2],
    [
      [
        [0, 190],
        [2, 5],
      ],
    ],
    TEXT.slice(190, 407),
  ],
  [
    "everything that is drawn",
    [1, 2, 3],
    [
      [
        [1, 0],
        [3, 200],
      ],
    ],
    TEXT,
  ],
  [
    "the same after a selection",
    [0, 1, 2],
    [
      [
        [0, 0],
        [1, 3],
      ],
      [
        [0, 0],
        [2, 200],
      ],
    ],
    TEXT,
  ],
  [
    "a finger's way to the last line",
    [1, 3, 4],
    [
      [
        [1, 0],
        [3, 9],
      ],
      [
        [1, 0],
        [4, 200],
      ],
    ],
    TEXT.slice(201),
  ],
])("a copy holds the text itself: %s", async ([, drawn, selections, copied]) => {
  const { container } = await render(<Rows drawn={drawn} />);
  const box = container.firstElementChild as HTMLElement;
  // The line's own text node; the line feed after it is a second one.
  const text = (row: number) => box.querySelector(`[data-row="${row}"]`)?.firstChild as Node;
  for (const [[from, start], [to, end]] of selections) {
    getSelection()?.setBaseAndExtent(text(from), start, text(to), end);
    // `selectionchange` arrives later, so going on at once could skip a step.
    await expect.poll(() => box.dataset.ends).toBe(`${from},${to}`);
  }
  const clipboardData = new DataTransfer();
  // It must bubble, as the listener is on the document.
  box.dispatchEvent(new ClipboardEvent("copy", { clipboardData, bubbles: true }));
  expect(clipboardData.getData("text/plain")).toBe(copied);
});
