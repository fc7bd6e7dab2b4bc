import type { Font } from "fontkit";
import type { PDFDocument } from "pdfkit";
import { drawTextPicture, measureTextPicture, TEXT_PICTURE } from "@/platform/textPictures";
import type { Face } from "./fontBook";
import type { MeasuredPiece } from "./lines";
import { fontSize, isBold } from "./pdfTextRun";
import { createUnseenText } from "./unseenText";
import type { Piece } from "./words";

const SLANT_DEGREES = 10;
/** The line through struck text, in font sizes. */
const STRIKE = { above: 0.3, thickness: 0.06 };

/** Vowel signs and joiners, and the Thai vowel that a font takes apart. */
const HAS_PLACED_SIGNS = /[\p{M}\p{Cf}\u0E33]/u;

const lookOf = ({ run, level }: Piece) => ({
  bold: isBold(run),
  italic: run.italic,
  color: run.small ? "dimgray" : "black",
  rightToLeft: level % 2 === 1,
});

/** CJK text has no spaces, so each line would be a new entry in the writer's cache; `features` bypasses that. */
const cacheOptions = ({ face, text }: Piece) => (face?.cjk && text.length > 2 ? { features: [] } : {});

/**
 * Measures and draws pieces: as text where a font holds them, else as a picture that is drawn once. Where the plain font
 * can't be fetched, nobody finds a picture's text.
 */
export function createPen(document: PDFDocument, plainFont: Font | undefined) {
  const writeUnseen = plainFont && createUnseenText(document, plainFont);
  const pictures = new Map<string, object>();
  let color = "";

  async function drawPicture(piece: MeasuredPiece, x: number, baseline: number): Promise<void> {
    const look = lookOf(piece);
    const key = JSON.stringify([piece.text, look]);
    const picture = pictures.get(key) ?? document.openImage(await drawTextPicture(piece.text, look));
    pictures.set(key, picture);
    const size = fontSize(piece.run);
    const { above, below, beside } = TEXT_PICTURE;
    document.image(picture, x - beside * size, baseline - above * size, {
      width: piece.width + 2 * beside * size,
      height: (above + below) * size,
    });
    writeUnseen?.(piece, x, baseline);
  }

  function drawText(piece: MeasuredPiece, face: Face, x: number, baseline: number): void {
    const size = fontSize(piece.run);
    const thickened = isBold(piece.run) && !face.bold;
    if (thickened) document.lineWidth(size / 30);
    document.font(face.font, size).text(piece.text, x, baseline, {
      lineBreak: false,
      baseline: "alphabetic",
      oblique: piece.run.italic ? SLANT_DEGREES : 0,
      fill: true,
      stroke: thickened,
      ...cacheOptions(piece),
    });
  }

  /** Says which letters the text stands for. A reader would else find and copy its signs as they are placed. */
  function drawSpelt(piece: MeasuredPiece, face: Face, x: number, baseline: number): void {
    document.save().markContent("Span", { actual: piece.text });
    drawText(piece, face, x, baseline);
    // Some readers place the letters by what is in force at the end of the mark: upright, as the writer sets text.
    document.transform(1, 0, 0, -1, 0, document.page.height);
    // They take note of the font only where it sets a text.
    document.addContent(`BT /${document._font.id} ${fontSize(piece.run)} Tf <> Tj ET`);
    document.endMarkedContent().restore();
  }

  return {
    measure(piece: Piece): number {
      const size = fontSize(piece.run);
      if (!piece.face) return measureTextPicture(piece.text, lookOf(piece)) * size;
      return document.font(piece.face.font, size).widthOfString(piece.text, cacheOptions(piece));
    },

    async draw(piece: MeasuredPiece, x: number, baseline: number): Promise<void> {
      const look = lookOf(piece);
      if (look.color !== color) document.fillColor(look.color).strokeColor(look.color);
      color = look.color;
      if (!piece.face) await drawPicture(piece, x, baseline);
      else if (piece.text.trim() === "") writeUnseen?.(piece, x, baseline);
      else if (HAS_PLACED_SIGNS.test(piece.text)) drawSpelt(piece, piece.face, x, baseline);
      else drawText(piece, piece.face, x, baseline);
      if (!piece.run.strike) return;
      const size = fontSize(piece.run);
      document.rect(x, baseline - STRIKE.above * size, piece.width, STRIKE.thickness * size).fill();
    },

    /** A new page starts with the default colours. */
    turnPage(): void {
      document.addPage();
      color = "";
    },
  };
}
