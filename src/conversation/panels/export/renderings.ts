/*
 * Turns messages into Markdown, plain text or styled PDF runs. All three go through renderEach,
 * which drops empty messages and pauses during long conversations. The two text formats share
 * renderDocument, which puts the brand and title first and joins the messages with a separator.
 * They give back a Blob, the PDF path a list of runs for the writer to lay out.
 */
import {
  marksToMarkdown,
  marksToShownMarkdown,
  type TextMark,
  type TextMarkType,
  type TextRun,
  toRuns,
} from "@/domain";
import { type PdfTextRun, pdfTextRun } from "@/media/documents/pdfWriter/pdfTextRun";
import { onOneLine } from "@/message/mediaLabels";
import { giveWay } from "@/platform/timers";

export interface ExportedMessage {
  text?: string | null;
  marks?: readonly TextMark[];
  assets?: readonly { displayName: string }[];
  createdAt: number;
}

interface Messages {
  messages: readonly ExportedMessage[];
  formatDate(time: number): string;
}

type Titled = Messages & { title: string };

const MESSAGES_AT_ONCE = 500;
const SEPARATOR = "\n\n---\n\n";

/**
 * The Record type demands an entry for each mark type; the empty ones leave the text of that mark
 * plain in the PDF.
 */
const PDF_STYLES: Record<TextMarkType, Partial<PdfTextRun>> = {
  bold: { bold: true },
  italic: { italic: true },
  underline: {},
  strike: { strike: true },
  monospace: { mono: true },
  highlight: {},
  heading: { heading: 1 },
  heading2: { heading: 2 },
  heading3: { heading: 3 },
  quote: { italic: true },
  codeblock: { mono: true },
};

/** Renders the messages that hold anything, and lets the page draw in between. */
async function renderEach<Part>(
  messages: readonly ExportedMessage[],
  render: (message: ExportedMessage) => Part[],
): Promise<Part[]> {
  const parts: Part[] = [];
  for (const [index, message] of messages.entries()) {
    // The first pause comes at index 499, so shorter conversations don't wait. Skipped messages
    // count as well.
    if (index % MESSAGES_AT_ONCE === MESSAGES_AT_ONCE - 1) await giveWay();
    if (message.text?.trim() || message.assets?.length) parts.push(...render(message));
  }
  return parts;
}

/** The first line keeps its indentation, which may be all that makes it code. */
const withoutOuterBlanks = (text: string) => text.trimEnd().replace(/^\s*\n/, "");

const fileList = (assets: ExportedMessage["assets"] = []) =>
  assets.map(({ displayName }) => `- ${displayName}`).join("\n");

async function renderDocument(
  title: string,
  messages: readonly ExportedMessage[],
  render: (message: ExportedMessage) => string[],
): Promise<Blob> {
  // Empty parts go before joining, so a message without files doesn't end in a stray blank line.
  const blocks = await renderEach(messages, (message) => [
    render(message)
      .filter((part) => part !== "")
      .join("\n\n"),
  ]);
  const parts: BlobPart[] = [`Orvelline${SEPARATOR}${title}`];
  // Joining and encoding megabytes at once would stall the page.
  for (let start = 0; start < blocks.length; start += MESSAGES_AT_ONCE) {
    // Each piece begins with the separator, as the piece before it ends without one. 1200 blocks
    // make three pieces of 500, 500 and 200.
    parts.push(new Blob([SEPARATOR + blocks.slice(start, start + MESSAGES_AT_ONCE).join(SEPARATOR)]));
    await giveWay();
  }
  return new Blob([...parts, "\n"]);
}

export function conversationToMarkdown({ title, messages, formatDate }: Titled): Promise<Blob> {
  const name = onOneLine(title);
  // The mark's end is measured on the one-line name, not on the raw title, whose length may
  // differ.
  const heading = marksToShownMarkdown(name, [{ type: "heading", start: 0, end: name.length }]);
  return renderDocument(heading, messages, ({ text, marks = [], assets, createdAt }) => [
    `**${formatDate(createdAt)}**`,
    withoutOuterBlanks(marksToShownMarkdown(text ?? "", marks)),
    marksToShownMarkdown(fileList(assets), []),
  ]);
}

/** Without the signs of headings and bold text. What the person typed stays, also where it looks like those. */
export function conversationToPlain({ title, messages, formatDate }: Titled): Promise<Blob> {
  return renderDocument(onOneLine(title), messages, ({ text, marks = [], assets, createdAt }) => {
    // Other marks are still written: a code block, for example, comes out indented by four spaces.
    const written = marks.filter(({ type }) => type !== "bold" && type !== "heading");
    return [
      formatDate(createdAt),
      withoutOuterBlanks(marksToMarkdown(text ?? "", written)),
      fileList(assets),
    ];
  });
}

/**
 * Merges the styles of all marks on the run, so bold and italic together give both. Where two set
 * the same key, such as two heading levels, the later one wins.
 */
const styledRun = ({ text, types }: TextRun) =>
  pdfTextRun(text, Object.assign({}, ...types.map((type) => PDF_STYLES[type])));

export function conversationToPdfRuns({ messages, formatDate }: Messages): Promise<PdfTextRun[]> {
  const lineBreak = pdfTextRun("\n");
  // Text that is only blanks adds neither runs nor its line break, but the message's files are
  // still listed.
  return renderEach(messages, ({ text, marks = [], assets = [], createdAt }) => [
    pdfTextRun(`${formatDate(createdAt)}\n`, { small: true }),
    ...(text?.trim() ? [...toRuns(text, marks).map(styledRun), lineBreak] : []),
    ...assets.map(({ displayName }) => pdfTextRun(`• ${displayName}\n`, { italic: true })),
    lineBreak,
  ]);
}
