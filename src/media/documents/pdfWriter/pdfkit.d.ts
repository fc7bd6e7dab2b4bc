// The package brings no types; these cover what the writer uses.
declare module "pdfkit" {
  import type { Font } from "fontkit";

  export interface TextOptions {
    lineBreak?: boolean;
    baseline?: "alphabetic";
    /** The slant in degrees. */
    oblique?: number;
    fill?: boolean;
    stroke?: boolean;
    features?: string[];
    /** In per cent. */
    horizontalScaling?: number;
  }

  export class PDFDocument {
    constructor(options: {
      font: null;
      size: [number, number];
      margin: number;
      pdfVersion: "1.7";
      displayTitle: boolean;
      info: Record<string, string>;
    });
    page: { height: number };
    /** The current font, under the name that the page's text calls it by. */
    _font: { id: string };
    addPage(): this;
    save(): this;
    restore(): this;
    transform(a: number, b: number, c: number, d: number, e: number, f: number): this;
    /** Adds an operator to the page as it is written. */
    addContent(operator: string): this;
    font(font: Font, size: number): this;
    fillColor(color: string): this;
    strokeColor(color: string): this;
    lineWidth(width: number): this;
    rect(x: number, y: number, width: number, height: number): this;
    /** Fills the path with the current colour. */
    fill(): this;
    text(text: string, x: number, y: number, options: TextOptions): this;
    widthOfString(text: string, options: TextOptions): number;
    openImage(source: Uint8Array | string): object;
    image(image: object, x: number, y: number, options: { width: number; height: number }): this;
    markContent(tag: "Span", options: { actual: string }): this;
    endMarkedContent(): this;
    end(): void;
  }
}

declare module "pdfkit/output" {
  /** Collects what the document writes, until it has ended. */
  export function toBlob(document: import("pdfkit").PDFDocument): Promise<Blob>;
}
