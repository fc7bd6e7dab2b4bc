import type { Font, Subset } from "fontkit";
import type { PDFDocument } from "pdfkit";
import { splitGraphemes } from "@/domain";
import type { MeasuredPiece } from "./lines";
import { fontSize } from "./pdfTextRun";

/** In this font every text is one glyph with the same look: the box that stands for what the given font lacks. */
function createBoxFont(font: Font): Font {
  const { advanceWidth } = font.getGlyph(0);
  const ids = new Map<string, number>();

  function layout(text: string) {
    const id = ids.get(text) ?? ids.size + 1;
    ids.set(text, id);
    const codePoints = Array.from(text, (letter) => letter.codePointAt(0));
    const positions = [{ xAdvance: advanceWidth, yAdvance: 0, xOffset: 0, yOffset: 0 }];
    return { glyphs: [{ id, advanceWidth, codePoints }], positions, advanceWidth };
  }

  function createSubset() {
    // By itself it would take the box only once.
    const subset = font.createSubset() as Subset & { glyphs: number[] };
    const includeGlyph = (id: number) => {
      subset.glyphs[id] = 0;
      return id;
    };
    return { includeGlyph, encode: () => subset.encode() };
  }

  return Object.create(font, {
    // The writer takes fonts of one name for the same.
    postscriptName: { value: "Box" },
    layout: { value: layout },
    createSubset: { value: createSubset },
  });
}

/**
 * Lays text unseen over its place, so that it is found, selected and copied there. Readers of a PDF take none from a
 * picture, and some leave out blanks that stand alone.
 */
export function createUnseenText(document: PDFDocument, font: Font) {
  const boxes = createBoxFont(font);
  /** In font sizes. */
  const boxWidth = font.getGlyph(0).advanceWidth / font.unitsPerEm;

  return function write({ text, level, run, width }: MeasuredPiece, x: number, baseline: number): void {
    const size = fontSize(run);
    // Most pieces of Korean text are one syllable, and to split each took more time than all else.
    let letters = text.length === 1 ? [text] : splitGraphemes(text);
    // Readers turn backward text round sign by sign, but no emoji.
    if (level % 2 === 1 && /\p{L}/u.test(text))
      letters = letters.map((letter) => [...letter].reverse().join("")).reverse();
    const room = width / letters.length;
    document.save().font(boxes, size).addContent("3 Tr");
    for (const [index, letter] of letters.entries()) {
      document.text(letter, x + index * room, baseline, {
        lineBreak: false,
        baseline: "alphabetic",
        // Without it the writer would part a blank from the sign that stands on it.
        features: [],
        horizontalScaling: (100 * room) / (boxWidth * size),
      });
    }
    document.restore();
  };
}
