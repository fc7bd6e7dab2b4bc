import { unescapeHeaders } from "./headerEscape";
import { ATTACHMENTS_DIRECTORY } from "./names";

export interface ParsedMessage {
  id: string;
  createdAtMs: number;
  updatedAtMs: number;
  editedAtMs: number | null;
  authorId: string | null;
  text: string;
}

export interface ParsedConversation {
  id: string;
  title: string;
  createdAtMs: number;
  updatedAtMs: number;
  messages: ParsedMessage[];
}

// A longer number is no time that a calendar can show, and would fail the whole restore.
const HEADER = /^<!-- m id=(\S+) at=(\d{1,15}) up=(\d{1,15}) edited=(\d{1,15}|-) author=(\S*) -->$/;

const LINKED_ATTACHMENT = new RegExp(`^\\[(📎 .*?)\\]\\(\\.\\./${ATTACHMENTS_DIRECTORY}/.*\\)$`);

function unquoted(value = ""): string {
  try {
    const parsed: unknown = JSON.parse(value);
    return typeof parsed === "string" ? parsed : value;
  } catch {
    // Written by hand, without quotes.
    return value;
  }
}

function timeOf(value = "", fallback: number): number {
  const time = /^\d{4}-\d{2}-\d{2}/.test(value) ? Date.parse(value) : Number.NaN;
  return Number.isNaN(time) ? fallback : time;
}

function parseMessages(body: string): ParsedMessage[] {
  const blocks: { header: string[]; lines: string[] }[] = [];
  for (const line of body.split("\n")) {
    const header = HEADER.exec(line);
    if (header) blocks.push({ header, lines: [] });
    else blocks.at(-1)?.lines.push(line);
  }
  return blocks.map(({ header: [, id = "", at, up, edited, author], lines: [_stamp, ...lines] }) => {
    const text = lines.filter((line) => !LINKED_ATTACHMENT.test(line)).join("\n");
    // Nothing else would be left of a photo that was sent without words.
    const labels = lines.flatMap((line) => LINKED_ATTACHMENT.exec(line)?.[1] ?? []);
    return {
      id,
      createdAtMs: Number(at),
      updatedAtMs: Number(up),
      editedAtMs: edited === "-" ? null : Number(edited),
      authorId: author || null,
      text: unescapeHeaders(text.replace(/^\n+/, "").trimEnd()) || labels.join("\n"),
    };
  });
}

/** The text of a conversation file; its marks stay in it as Markdown. Null without front matter or an id. */
export function parseConversationMarkdown(
  file: string,
  fallbackCreatedAtMs: number,
): ParsedConversation | null {
  const text = file.replaceAll("\r\n", "\n");
  const end = text.startsWith("---\n") ? text.indexOf("\n---", 4) : -1;
  if (end < 0) return null;

  const fields = new Map<string | undefined, string | undefined>();
  for (const line of text.slice(4, end).split("\n")) {
    const field = /^([a-z]+):\s*(.*)$/s.exec(line);
    if (field) fields.set(field[1], field[2]);
  }
  const id = unquoted(fields.get("id"));
  if (id === "") return null;
  const createdAtMs = timeOf(fields.get("created"), fallbackCreatedAtMs);
  return {
    id,
    title: unquoted(fields.get("title")),
    createdAtMs,
    updatedAtMs: timeOf(fields.get("updated"), createdAtMs),
    messages: parseMessages(text.slice(end + 4)),
  };
}
