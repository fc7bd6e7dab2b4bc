/*
 * Checks what the migrations do to rows that are already there, and what the finished schema
 * refuses or accepts. The first tests open a file at an old version, write rows in the form of
 * that time, migrate on and read the result. Another walks through the versions one by one and
 * watches the columns of the portable tables. The last group changes a small set of linked
 * messages with direct writes, so that the constraints and triggers themselves must answer.
 */
import { describe, expect, test } from "vitest";
import { migrateTo, openSchema } from "@/testing/rawRows";
import { PORTABLE_TABLES } from "../snapshot/document";
import { migrations } from "./list";

describe("an old file keeps its content", () => {
  test("what is live and not blank becomes searchable", async () => {
    const file = await openSchema(1);
    await file.conversation("titled", { title: "Plans!" });
    await file.conversation("trashed", { title: "Gone", deleted_at_ms: 2 });
    await file.message("live");
    await file.message("empty", { text: "" });
    await file.message("deleted", { deleted_at_ms: 2 });
    await file.message("in-trash", { conversation_id: "trashed" });
    // A no-break space counts as blank too, so this draft must get no document.
    await file.draft("c", " \n\u00A0");
    await file.draft("titled", "#idea");
    await file.draft("trashed", "gone");
    await migrateTo(file.driver, 25);

    // The message and the draft in the trashed conversation are missing although neither is
    // deleted itself: the state of their conversation decides.
    const documents = ["conversation_title:titled", "draft_text:titled", "message_text:live"];
    expect(await file.lines("SELECT id FROM search_documents ORDER BY id")).toEqual(documents);
    // A rowid must stand for the same document in both tables.
    expect(await file.lines("SELECT rowid, document_id FROM search_fts ORDER BY 1")).toEqual(
      await file.lines("SELECT rowid, id FROM search_documents ORDER BY 1"),
    );
    // The "!" comes from the title "Plans!"; the draft "#idea" gives both its sigil and the whole
    // tag.
    expect(await file.lines("SELECT mark FROM search_marks ORDER BY mark")).toEqual(["!", "#", "#idea"]);
  });

  test("focus drafts become replies, and relations are indexed", async () => {
    const file = await openSchema(9);
    await file.message("a");
    await file.message("b");
    await file.relation("b", "reply", "a");
    await file.driver.execAsync("INSERT INTO focus_drafts VALUES ('c', 'a', 'unsent', 3, 4)");
    await migrateTo(file.driver, 25);
    // The five values written at version 9 have gained the kind 'reply' after the conversation.
    // The line ends in a space because marks_json, added by version 18, is NULL.
    expect(await file.lines("SELECT * FROM focus_drafts")).toEqual(["c reply a unsent 3 4 "]);
    expect(await file.lines("SELECT * FROM message_flow_index")).toEqual(["b reply a 1 1"]);
  });

  test("events of erased messages go", async () => {
    const file = await openSchema(25);
    await file.message("a");
    // Event 2 can name a message without a row, as the column has no foreign key. Event 3 names no
    // message at all, and that must not count as erased.
    await file.driver.execAsync(`INSERT INTO conversation_events VALUES
      ('1', 'c', 'message_pinned', 1, 'a', 'kept'), ('2', 'c', 'message_pinned', 1, 'erased', 'secret'),
      ('3', 'c', 'conversation_renamed', 1, NULL, 'kept')`);
    await migrateTo(file.driver, 26);
    expect(await file.lines("SELECT id FROM conversation_events ORDER BY id")).toEqual(["1", "3"]);
  });

  test("text marks outlast the widenings of their table", async () => {
    const file = await openSchema(17);
    // Each mark covers the same range of the same message, so only the type keeps the primary keys
    // apart.
    const mark = (type: string) =>
      file.driver.runAsync("INSERT INTO message_text_marks VALUES ('a', ?, 0, 1)", [type]);
    await file.message("a");
    await mark("bold");
    // The table is rebuilt at 19 and again at 20, so the bold mark has to survive two copies here,
    // and a third at 22.
    await migrateTo(file.driver, 21);
    await mark("codeblock");
    // Refused at 21 and accepted at 22, which shows that the last widening is what lets it in.
    await expect(mark("highlight")).rejects.toThrow("CHECK");
    await migrateTo(file.driver, 22);
    await mark("highlight");
    expect(await file.lines("SELECT mark_type FROM message_text_marks ORDER BY 1")).toEqual([
      "bold",
      "codeblock",
      "highlight",
    ]);
  });
});

test("no column of the folder copy is ever renamed or dropped, or no earlier copy could be restored", async () => {
  const { driver, lines } = await openSchema(1);
  const tables = PORTABLE_TABLES.map((table) => `'${table}'`);
  // Reads the schema as it is at the time of the call; a table that doesn't exist yet gives no
  // rows.
  const columns = () =>
    lines(
      `SELECT t.name, c.name FROM sqlite_schema t, pragma_table_info(t.name) c WHERE t.name IN (${tables})`,
    );
  // Only grows. A column that one version adds and a later one drops or renames stays in here, is
  // absent from the final schema, and so fails the test.
  const carried = new Set<string>();
  for (const { version } of migrations) {
    await migrateTo(driver, version);
    for (const column of await columns()) carried.add(column);
  }
  expect(await columns()).toEqual(expect.arrayContaining([...carried]));
});

describe("whatever the caller does", () => {
  /** a ← b ← d are a chain, s is combined into m, and x stands in another conversation. */
  async function openLinked() {
    const file = await openSchema();
    await file.conversation("other");
    // n gets no links, so that a refused change to it has one cause only.
    for (const id of ["a", "b", "d", "s", "m", "n"]) await file.message(id);
    await file.message("x", { conversation_id: "other" });
    await file.relation("b", "continuation", "a");
    await file.relation("d", "continuation", "b");
    await file.merge("g", "m", ["s"]);
    return file;
  }
  type Change = (file: Awaited<ReturnType<typeof openLinked>>) => Promise<unknown>;
  const sql =
    (script: string): Change =>
    (file) =>
      file.driver.execAsync(script);
  // A plain update that lists nothing in connected_move_scope, so the guards apply to it.
  const move = (id: string) => `UPDATE messages SET conversation_id = 'other' WHERE id = '${id}';`;

  // The text must occur in the error: mostly it is a trigger's own, while CHECK, UNIQUE and
  // FOREIGN KEY come from the constraints. In the first case a would continue d, which closes the
  // chain a ← b ← d into a ring. The moves of a and d test both directions, since a is only the
  // target of a relation and d only the source of one.
  test.each<[string, Change]>([
    ["continuation cycle", (file) => file.relation("a", "continuation", "d")],
    ["continuation cycle", (file) => file.relation("n", "continuation", "n")],
    ["CHECK", (file) => file.relation("n", "reply", "n")],
    ["UNIQUE", (file) => file.relation("d", "continuation", "a")],
    ["relation crosses conversations", (file) => file.relation("x", "reply", "a")],
    ["message relations are immutable", sql("UPDATE message_relations SET target_message_id = 'n'")],
    ["FOREIGN KEY", sql("DELETE FROM messages WHERE id = 'a'")],
    ["move would make a relation cross conversations", sql(move("a"))],
    ["move would make a relation cross conversations", sql(move("d"))],
    ["move would split a merge across conversations", sql(move("s"))],
    ["move would split a merge across conversations", sql(move("m"))],
    ["merge source already belongs to an active merge", (file) => file.merge("h", "n", ["s"])],
    ["merge source must be another message of the same conversation", (file) => file.merge("h", "n", ["n"])],
    ["merge source must be another message of the same conversation", (file) => file.merge("h", "n", ["x"])],
    ["merge provenance is immutable", sql("UPDATE message_merges SET mode = 'keep'")],
    ["merge provenance is immutable", sql("UPDATE message_merge_sources SET position = 4")],
  ])("refused: %s (%#)", async (message, change) => {
    // Each case opens its own file, so no change reaches the next case.
    await expect(change(await openLinked())).rejects.toThrow(message);
  });

  // These lie just beside the refusals. In the scoped move b leaves a and d behind, and s leaves
  // m, yet both pass: the triggers ask only whether the moving message is listed, not whether its
  // whole group comes along.
  test.each<[string, Change]>([
    ["a reply beside a continuation", (file) => file.relation("d", "reply", "a")],
    ["a relation's metadata", sql("UPDATE message_relations SET metadata_json = '{}'")],
    ["a move to the same conversation", sql("UPDATE messages SET conversation_id = conversation_id")],
    [
      "a move in scope",
      sql(`INSERT INTO connected_move_scope VALUES ('b'), ('s'); ${move("b")} ${move("s")}`),
    ],
    [
      "a source whose combined message is deleted",
      async (file) => {
        // With m marked as deleted, merge g is no longer active, and s is free to be merged into
        // n.
        await file.driver.execAsync("UPDATE messages SET deleted_at_ms = 2 WHERE id = 'm'");
        await file.merge("h", "n", ["s"]);
      },
    ],
  ])("accepted: %s", async (_, change) => {
    // A refusal would reject here and fail the test, so nothing more is expected.
    await change(await openLinked());
  });
});
