import {
  EmptyMessageError,
  type MarkedText,
  MERGE_MAX_SOURCES,
  MERGE_MIN_SOURCES,
  MergeConversationUnavailableError,
  MergeSourcesInvalidError,
  MessageTooLongError,
  shiftMarks,
  type TextMark,
  trimWithMarks,
} from "@/domain";
import { mediaSummary } from "@/message/mediaLabels";
import type { MessageViewModel } from "@/message/messageViewModel";
import { countText } from "@/strings/counts";
import type { StringTable } from "@/strings/table";
import { MERGE_SEPARATOR } from "../../cell/mergedText";

/**
 * The sources' texts between blank lines, each under a line that names its attachments. The bubble finds its
 * blocks and the attachments' places by exactly this layout: see `cell/mergedText.ts`.
 */
export function prefillCombined(
  sources: readonly Pick<MessageViewModel, "text" | "marks" | "assets">[],
  strings: StringTable,
): MarkedText {
  let text = "";
  const marks: TextMark[] = [];
  for (const source of sources) {
    const body = trimWithMarks(source.text, source.marks ?? []);
    const summary = mediaSummary(source.assets, strings);
    const head = summary && body.text ? `${summary}\n` : summary;
    if (head === "" && body.text === "") continue;
    if (text !== "") text += MERGE_SEPARATOR;
    marks.push(...shiftMarks(body.marks, text.length + head.length));
    text += head + body.text;
  }
  return { text, marks };
}

/** Why a combination was refused, in the words that the preview shows. */
export function refusal(error: unknown, strings: StringTable): string {
  if (error instanceof EmptyMessageError) return strings.mergeEmpty;
  if (error instanceof MessageTooLongError) return strings.mergeTooLong;
  if (error instanceof MergeConversationUnavailableError) return strings.mergeConversationUnavailable;
  if (!(error instanceof MergeSourcesInvalidError)) return strings.mergeFailed;
  switch (error.reason) {
    case "already_merged":
      return strings.mergeAlreadyCombined;
    case "deleted":
    case "not_found":
      return strings.mergeSourceMissing;
    case "too_few":
      return countText(strings, "combineAtLeast", MERGE_MIN_SOURCES);
    case "too_many":
      return countText(strings, "combineAtMost", MERGE_MAX_SOURCES);
    default:
      return strings.mergeInvalid;
  }
}
