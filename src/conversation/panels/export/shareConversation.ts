/*
 * Reads a conversation, writes it as a file in the wanted format and passes that to the system's
 * share sheet. Messages come in pages, or from the salvage call when the database is damaged.
 * Failures on the way end as false for the caller, with thrown errors reported to diagnostics
 * first.
 */
import brandMark from "@/design/orvelline-mark.png?inline";
import { diagnostics } from "@/diagnostics/diagnostics";
import { composeTextPdf, composeTextPdfAvailable } from "@/media/documents/pdfWriter/composeTextPdf";
import { titledFileName } from "@/media/documents/titledFileName";
import { shareSystemFile } from "@/media/share/systemShare";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import type { DatabaseClient, MessageWithRelation } from "@/repositories/client";
import { isDamage } from "@/shell/recovery/damagedNotebook";
import {
  conversationToMarkdown,
  conversationToPdfRuns,
  conversationToPlain,
  type ExportedMessage,
} from "./renderings";

export type ExportFormat = "md" | "txt" | "pdf";

type MessagePages = Pick<
  DatabaseClient["messages"],
  "getLatestMessages" | "getMessagesBefore" | "salvageMessages"
>;

export interface ExportRequest {
  messages: MessagePages;
  conversation: { id: string; title: string | null };
  untitled: string;
  locale: string;
  format: ExportFormat;
}

/**
 * The inlined image is a data URL; the writer gets only the part after its first comma.
 */
const BRAND_MARK_PNG_BASE64 = brandMark.slice(brandMark.indexOf(",") + 1);
const MIME_TYPES = { md: "text/markdown", txt: "text/plain", pdf: "application/pdf" };
const PAGE_SIZE = 500;
const MAX_MESSAGES = 50_000;

/** The conversation's newest 50,000 messages, oldest first. */
export async function loadConversationMessages(
  messages: MessagePages,
  conversationId: string,
): Promise<MessageWithRelation[]> {
  let page = await messages.getLatestMessages(conversationId, PAGE_SIZE);
  const pages = [page];
  // A page that isn't full means the beginning was reached. Otherwise reading stops after 100
  // pages, as 100 × 500 is the maximum.
  while (page.length === PAGE_SIZE && pages.length * PAGE_SIZE < MAX_MESSAGES) {
    // Pages run oldest first, so the first entry is where the next older page must end. It exists,
    // because the loop runs only after a full page.
    const { createdAt, id } = page[0] as MessageWithRelation;
    page = await messages.getMessagesBefore(conversationId, { createdAt, id }, PAGE_SIZE);
    // Older pages go in front, which keeps the flattened list in order.
    pages.unshift(page);
  }
  return pages.flat();
}

/** Of a damaged notebook what is left of them: an export may be the only way out for it. */
async function readMessages(messages: MessagePages, conversationId: string): Promise<ExportedMessage[]> {
  try {
    // Without this await a rejection would pass the catch by, and nothing would be salvaged.
    return await loadConversationMessages(messages, conversationId);
  } catch (error) {
    if (!isDamage(error)) throw error;
    return messages.salvageMessages(conversationId);
  }
}

async function writeExport({ conversation, format, ...request }: ExportRequest): Promise<File | null> {
  // Asked before any reading, so a missing writer doesn't cost a walk through the whole
  // conversation.
  if (format === "pdf" && !composeTextPdfAvailable()) return null;
  // A title of blanks counts as none, hence || and not ??.
  const title = conversation.title?.trim() || request.untitled;
  const dates = dateTimeFormat(request.locale, {
    day: "numeric",
    month: "short",
    year: "numeric",
    hour: "numeric",
    minute: "2-digit",
  });
  const content = {
    title,
    messages: await readMessages(request.messages, conversation.id),
    formatDate: (time: number) => dates.format(time),
  };
  const written =
    format === "pdf"
      ? await composeTextPdf(title, BRAND_MARK_PNG_BASE64, await conversationToPdfRuns(content))
      : await (format === "md" ? conversationToMarkdown : conversationToPlain)(content);
  return written ? new File([written], titledFileName(title, format), { type: MIME_TYPES[format] }) : null;
}

/**
 * Writes the conversation as a file and hands it to the share sheet; false when either failed. `whenWritten`
 * may hold the sharing back, for the tap that a browser demands, and answers false if none came.
 */
export async function shareConversationAsMarkdown(
  request: ExportRequest,
  whenWritten: (file: File) => Promise<boolean>,
): Promise<boolean> {
  try {
    const file = await writeExport(request);
    if (!file) return false;
    // No tap came, which is no failure: true keeps the caller from showing an alert.
    if (!(await whenWritten(file))) return true;
    return (await shareSystemFile(file, { mimeType: file.type })) === "closed";
  } catch (error) {
    diagnostics.report("conversation_export_failed", error);
    return false;
  }
}
