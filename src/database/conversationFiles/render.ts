/*
 * Writes each live conversation of a snapshot as a Markdown file that people can read and the
 * parser can take back. The rows are first grouped by the id they belong to, then each file is put
 * together from a head and one block per message. Exact times and ids stand in an HTML comment
 * above each message, and the visible lines are for the reader. The layout must stay in step with
 * the patterns in the parser.
 */
import { marksToMarkdown, type TextMark } from "@/domain";
import type { PortableRow, PortableSnapshot } from "../snapshot/document";
import { groupRows, isLive, numberOf, textOf } from "../snapshot/values";
import { escapeHeaders } from "./headerEscape";
import { ATTACHMENTS_DIRECTORY, CONVERSATIONS_DIRECTORY, conversationFileNames, UNTITLED } from "./names";

export interface ConversationMarkdownFile {
  path: string;
  content: string;
}

const isoTime = (value: unknown) => new Date(numberOf(value)).toISOString();

/**
 * Ids and titles must open with a quote, as JSON.stringify writes them, and the five fields must
 * stand in this order. A bare "id: 7" therefore doesn't match.
 */
const OWN_FRONT_MATTER =
  /^---\r?\nid: "[^\n]+\ntitle: "[^\n]+\ncreated: \S+\r?\nupdated: \S+\r?\nmessages: \d+\r?\n---/;

/** Whether this app wrote the file. The notes of other apps have front matter too, often with an id. */
export const hasOwnFrontMatter = (text: string): boolean => OWN_FRONT_MATTER.test(text);

/** A parenthesis alone in a name would end the link early, or never. */
const linkedName = (fileName: string) =>
  encodeURIComponent(fileName).replaceAll("(", "%28").replaceAll(")", "%29");

/**
 * Brackets could end the label early, and a line break would split the link, which the parser
 * looks for within one line. Without a file name the bare label is written, and the parser then
 * reads it as text of the message.
 */
function attachmentLine(asset: PortableRow, fileName: string | undefined): string {
  const label = `📎 ${textOf(asset.display_name).replace(/[[\]\r\n]/g, " ")}`;
  return fileName ? `[${label}](../${ATTACHMENTS_DIRECTORY}/${linkedName(fileName)})` : label;
}

function toMark(row: PortableRow): TextMark {
  const type = textOf(row.mark_type) as TextMark["type"];
  return { start: numberOf(row.start_utf16), end: numberOf(row.end_utf16), type };
}

/**
 * The first line must match the parser's header pattern to the character. The parser skips the
 * stamp below it, which is in UTC and has no seconds, and it drops blank lines before the text.
 */
function messageBlock(message: PortableRow, marks: TextMark[], attachmentLines: string[]): string {
  const text = textOf(message.text);
  const edited = message.edited_at_ms == null ? null : numberOf(message.edited_at_ms);
  const times = `at=${numberOf(message.created_at_ms)} up=${numberOf(message.updated_at_ms)} edited=${edited ?? "-"}`;
  const stamp = isoTime(message.created_at_ms).slice(0, 16).replace("T", " ");
  return [
    `<!-- m id=${textOf(message.id)} ${times} author=${textOf(message.author_id)} -->`,
    `**${stamp}**${edited === null ? "" : " · edited"}`,
    "",
    ...attachmentLines,
    ...(attachmentLines.length > 0 && text !== "" ? [""] : []),
    escapeHeaders(marksToMarkdown(text, marks, { rich: true })),
    "",
  ].join("\n");
}

/**
 * JSON quoting keeps a title with quotes or line breaks on one line of the front matter. The
 * heading is escaped too, since a title with a line break could otherwise hold a line that reads
 * as a message header.
 */
function head(conversation: PortableRow, messageCount: number): string {
  const title = textOf(conversation.title).trim();
  return [
    "---",
    `id: ${JSON.stringify(textOf(conversation.id))}`,
    `title: ${JSON.stringify(title)}`,
    `created: ${isoTime(conversation.created_at_ms)}`,
    `updated: ${isoTime(conversation.updated_at_ms)}`,
    `messages: ${messageCount}`,
    "---",
    "",
    escapeHeaders(`# ${title || UNTITLED}`),
    "",
  ].join("\n");
}

/** One readable file for each live conversation, in a directory that lists these names. None gets one of `takenByOthers`. */
export function renderConversationFiles(
  { tables }: PortableSnapshot,
  attachmentNames: ReadonlyMap<string, string>,
  listed: readonly string[] = [],
  takenByOthers: readonly string[] = [],
): ConversationMarkdownFile[] {
  const conversations = tables.conversations.filter(isLive);
  const names = conversationFileNames(conversations, listed, takenByOthers);
  const messages = groupRows(tables.messages.filter(isLive), "conversation_id");
  const marks = groupRows(tables.message_text_marks, "message_id");
  const attached = groupRows(tables.message_assets, "message_id");
  // Each attachment's line is made once and serves all messages that show it.
  const lines = new Map(
    tables.assets.map((asset) => [
      textOf(asset.id),
      attachmentLine(asset, attachmentNames.get(textOf(asset.storage_key))),
    ]),
  );

  return conversations.map((conversation) => {
    const id = textOf(conversation.id);
    // A reference to an asset that isn't in the snapshot adds no line.
    const blocks = (messages.get(id) ?? []).map((message) =>
      messageBlock(
        message,
        (marks.get(textOf(message.id)) ?? []).map(toMark),
        (attached.get(textOf(message.id)) ?? []).flatMap((row) => lines.get(textOf(row.asset_id)) ?? []),
      ),
    );
    // Each block ends with a line break, so joining leaves a blank line between messages. After
    // the last one, exactly one line break remains.
    return {
      path: `${CONVERSATIONS_DIRECTORY}/${names.get(id)}`,
      content: `${[head(conversation, blocks.length), ...blocks].join("\n").trimEnd()}\n`,
    };
  });
}
