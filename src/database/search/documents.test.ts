/*
 * Runs the index's writers against a database from `openSchema` and compares whole tables as lines
 * of text. Every test calls `openIndex` for its own database, changes it through the writers, and
 * then reads it back with `content`. That call first holds the full-text table against
 * `search_documents`, so a writer that updates only one of the two fails even where the documents
 * look right.
 */
import { expect, test } from "vitest";
import { openSchema } from "@/testing/rawRows";
import {
  indexConversationsSearchDocuments,
  reassignSearchDocumentConversation,
  rebuildSearchIndex,
  removeConversationSearchDocuments,
  removeSearchDocuments,
  upsertSearchDocument,
} from "./documents";

async function openIndex() {
  const file = await openSchema();
  const place = (id: string, conversationId: string) =>
    ({ entityType: "message_text", entityId: id, conversationId, updatedAt: 5 }) as const;
  return {
    ...file,
    write: (id: string, text: string, conversationId = "c") =>
      upsertSearchDocument(file.driver, { ...place(id, conversationId), messageId: id, text }),
    reassign: (id: string, to: string) => reassignSearchDocumentConversation(file.driver, place(id, to)),
    /** The documents with their marks, after checking that the full-text table matches them row for row. */
    async content() {
      const columns = "conversation_id, message_id, entity_type, text";
      // Row ids are compared too, because removing and moving a document find its full-text row by
      // that number alone.
      expect(await file.lines(`SELECT rowid, document_id, ${columns} FROM search_fts ORDER BY 1`)).toEqual(
        await file.lines(`SELECT rowid, id, ${columns} FROM search_documents ORDER BY 1`),
      );
      return {
        documents: await file.lines("SELECT id, conversation_id, text FROM search_documents ORDER BY id"),
        marks: await file.lines("SELECT document_id, mark FROM search_marks ORDER BY 1, 2"),
      };
    },
  };
}

test("a document is replaced, moved and removed in all three tables", async () => {
  const index = await openIndex();
  await index.write("a", "first!");
  await index.write("b", "blank soon.");
  await index.write("a", "second?");
  // Blank text removes "b", so the later move of "b" changes no row and must not bring it back.
  await index.write("b", " \n");
  await index.reassign("a", "other");
  await index.reassign("b", "other");
  expect(await index.content()).toEqual({
    documents: ["message_text:a other second?"],
    marks: ["message_text:a ?"],
  });

  await index.write("d", "one,");
  await index.write("e", "two;");
  // An id without a document matches nothing and doesn't stop the removal of "d".
  await removeSearchDocuments(index.driver, "message_text", ["d", "unknown"]);
  await removeConversationSearchDocuments(index.driver, "other");
  expect(await index.content()).toEqual({
    documents: ["message_text:e c two;"],
    marks: ["message_text:e ;"],
  });
});

test("indexing conversations projects the live ones and only removes the trashed", async () => {
  const index = await openIndex();
  await index.conversation("trashed", { title: "Gone", deleted_at_ms: 2 });
  await index.conversation("left-alone", { title: "Not asked for" });
  // Written directly, this document exists although its conversation is in the trash; indexing
  // removes before it projects, and the projection passes over trashed conversations.
  await index.write("stale", "stale!", "trashed");
  await index.message("a", { text: "tea ☕" });
  await index.draft("c", "unsent");
  await indexConversationsSearchDocuments(index.driver, ["c", "trashed"]);
  expect(await index.content()).toEqual({
    documents: ["draft_text:c c unsent", "message_text:a c tea ☕"],
    marks: ["message_text:a ☕"],
  });
});

test("a rebuild reaches every page of documents, even without the full-text table", async () => {
  const index = await openIndex();
  // Marks are read in pages of 500, so 1001 documents take three: 500, 500 and 1. Each text
  // carries "," and "!", which makes 2002 marks.
  for (let count = 0; count < 1001; count++) await index.message(`m${count}`, { text: "so, yes!" });
  await index.driver.execAsync("DROP TABLE search_fts");
  await rebuildSearchIndex(index.driver);
  const { documents, marks } = await index.content();
  expect([documents.length, marks.length]).toEqual([1001, 2002]);
});
