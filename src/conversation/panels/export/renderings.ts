import { marksToMarkdown, type TextMark, type TextMarkType, toRuns } from "@/domain";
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
    if (index % MESSAGES_AT_ONCE === MESSAGES_AT_ONCE - 1) await giveWay();
    if (message.text?.trim() || message.assets?.length) parts.push(...render(message));
  }
  return parts;
}

/** The first line keeps its indentation, which may be all that makes it code. */
const withoutOuterBlanks = (text: string) => text.trimEnd().replace(/^\s*\n/, "");

async function renderDocument({ title, messages, formatDate }: Titled, plain: boolean): Promise<Blob> {
  const blocks = await renderEach(messages, ({ text, marks = [], assets = [], createdAt }) => {
    const written = plain ? marks.filter(({ type }) => type !== "bold" && type !== "heading") : marks;
    const parts = [
      plain ? formatDate(createdAt) : `**${formatDate(createdAt)}**`,
      withoutOuterBlanks(marksToMarkdown(text ?? "", written)),
      assets.map(({ displayName }) => `- ${displayName}`).join("\n"),
    ];
    return [parts.filter((part) => part !== "").join("\n\n")];
  });
  const parts: BlobPart[] = [`Orvelline${SEPARATOR}${plain ? "" : "# "}${onOneLine(title)}`];
  // Joining and encoding megabytes at once would stall the page.
  for (let start = 0; start < blocks.length; start += MESSAGES_AT_ONCE) {
    parts.push(new Blob([SEPARATOR + blocks.slice(start, start + MESSAGES_AT_ONCE).join(SEPARATOR)]));
    await giveWay();
  }
  return new Blob([...parts, "\n"]);
}

export const conversationToMarkdown = (conversation: Titled) => renderDocument(conversation, false);

/** The Markdown without its own "# " and "**". What the person typed stays, also where it looks like those. */
export const conversationToPlain = (conversation: Titled) => renderDocument(conversation, true);

export function conversationToPdfRuns({ messages, formatDate }: Messages): Promise<PdfTextRun[]> {
  const lineBreak = pdfTextRun("\n");
  return renderEach(messages, ({ text, marks = [], assets = [], createdAt }) => [
    pdfTextRun(`${formatDate(createdAt)}\n`, { small: true }),
    ...toRuns(text ?? "", marks).map(({ text, types }) =>
      pdfTextRun(text, Object.assign({}, ...types.map((type) => PDF_STYLES[type]))),
    ),
    lineBreak,
    ...assets.map(({ displayName }) => pdfTextRun(`• ${displayName}\n`, { italic: true })),
    lineBreak,
  ]);
}
