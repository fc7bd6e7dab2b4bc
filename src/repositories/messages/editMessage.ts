/*
 * Replaces a message's text and marks in one transaction, after trimming and checking the text.
 * Marks come from the caller or, when none are given, are derived from the stored ones by
 * comparing the old and new text.
 */
import { adjustMarksForEdit, MessageNotFoundError, type TextMark, trimWithMarks } from "@/domain";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { MessageWithRelation } from "../records/types";
import { clearEditSessionsForMessage } from "../unsent/editSessions";
import { type MessageRepository, readRequired } from "./messageRepository";
import { requiredText } from "./requiredText";
import { replaceMessageTextMarks } from "./textMarks";
import type { EditMessageInput } from "./types";

/** Stored marks come ordered by the type's name, normalised ones by its rank. */
function areSameMarks(left: readonly TextMark[], right: readonly TextMark[]): boolean {
  // Each mark becomes a string such as "0 5 heading"; sorting those works on a fresh array and
  // leaves the caller's lists in their order.
  const unordered = (marks: readonly TextMark[]) =>
    marks
      .map(({ start, end, type }) => `${start} ${end} ${type}`)
      .sort()
      .join();
  return unordered(left) === unordered(right);
}

/** Saves a changed text with its marks. Even an edit that changes nothing ends the message's edit sessions. */
export function createEditMessage(ctx: RepositoryContext, messages: Shared<MessageRepository>) {
  return async function editMessage(input: EditMessageInput): Promise<MessageWithRelation> {
    const { messageId } = input;
    const text = requiredText(input.text);

    return withTransaction(ctx, async (ctx) => {
      const repository = messages.within(ctx);
      const stored = await readRequired(repository, messageId);
      if (stored.deletedAt !== null) throw new MessageNotFoundError(messageId);
      // This comes before the comparison below, because an unchanged edit returns early and must
      // end the sessions as well.
      await clearEditSessionsForMessage(ctx.driver, messageId);
      const storedMarks = stored.marks ?? [];
      // An empty list is truthy and clears the marks. Given marks are offsets into the untrimmed
      // input, so that text goes in here, not the trimmed one.
      const marks = input.marks
        ? trimWithMarks(input.text, input.marks).marks
        : adjustMarksForEdit(storedMarks, stored.text ?? "", text);
      if (stored.text === text && areSameMarks(marks, storedMarks)) return stored;
      await repository.updateMessageText(messageId, text);
      await replaceMessageTextMarks(ctx.driver, messageId, marks, text);
      return readRequired(repository, messageId);
    });
  };
}
