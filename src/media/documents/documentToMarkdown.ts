import { marksToMarkdown, marksToShownMarkdown } from "@/domain";
import type { DocumentKind, DocumentText } from "./documentModel";

/** The tables and HTML of a Markdown file are plain text to its reader here; in the export they work as before. */
export function documentToMarkdown(
  kind: DocumentKind,
  { text, marks }: Pick<DocumentText, "text" | "marks">,
): string {
  return kind === "markdown" ? marksToMarkdown(text, marks) : marksToShownMarkdown(text, marks);
}
