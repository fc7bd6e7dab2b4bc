/** One styled piece of a PDF's text. It may hold line breaks. */
export interface PdfTextRun {
  text: string;
  bold: boolean;
  italic: boolean;
  strike: boolean;
  mono: boolean;
  /** 0 for body text. */
  heading: 0 | 1 | 2 | 3;
  small: boolean;
}

export function pdfTextRun(text: string, style?: Partial<Omit<PdfTextRun, "text">>): PdfTextRun {
  const plain = { bold: false, italic: false, strike: false, mono: false, heading: 0, small: false } as const;
  return { text, ...plain, ...style };
}

export const isBold = (run: PdfTextRun) => run.bold || run.heading > 0;

/** In points. */
export function fontSize(run: PdfTextRun): number {
  if (run.small) return 8.5;
  return [run.mono ? 10 : 11, 17, 14.5, 12.5][run.heading] as number;
}
