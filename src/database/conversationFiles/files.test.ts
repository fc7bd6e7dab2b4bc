/*
 * Checks the names, the written form and the reading of conversation files against one another.
 * Parsed conversations are made into a snapshot, rendered to Markdown and parsed again, and the
 * result must equal what went in. The other tests cover names that a disk would refuse, front
 * matter from elsewhere, and items that stand in two files.
 */
import { expect, test } from "vitest";
import type { PortableSnapshot } from "../snapshot/document";
import { attachmentFileName, attachmentFileNames, conversationFileNames, safeTitle } from "./names";
import { type ParsedConversation, parseConversationMarkdown } from "./parse";
import { hasOwnFrontMatter, renderConversationFiles } from "./render";
import { snapshotFromConversations } from "./toSnapshot";

const AT = Date.UTC(2024, 5, 10, 6, 13, 20, 123);

// The emoji takes two UTF-16 units, so 59 letters and an emoji make 61, and the cut at 60 steps
// back to 59 rather than halve the pair. In the last case the final dot goes first; only then is
// ".URL" an ending, and its dot becomes a space.
test.each([
  ["Trip: plans/ideas", "Trip plans ideas"],
  [".hidden", "hidden"],
  [" ?. * .", "Untitled"],
  [`${"a".repeat(59)}😀`, "a".repeat(59)],
  ["We 👨‍👩‍👧", "We 👨👩👧"],
  ["\u200fso\u00adft\u0085\ufffe\ud83d end.~ ", "soft end"],
  ["shortcut.URL.", "shortcut URL"],
])("the title %j is named %j", (title, name) => expect(safeTitle(title)).toBe(name));

// The prefix and its hyphen take 9 of the 240 bytes, which leaves 231: 77 characters of three
// bytes each. With ".pdf" kept, 227 bytes are left, and 75 whole characters fit.
test.each([
  ["語".repeat(90), "語".repeat(77)],
  [`${"語".repeat(90)}.pdf`, `${"語".repeat(75)}.pdf`],
  [`${"a".repeat(76)}.bat.txt`, `${"a".repeat(76)}.txt`],
  [`${"a".repeat(80)}.lnk`, `${"a".repeat(76)} lnk`],
  ["...", "file"],
])("in at most 80 letters and 240 bytes, the file %j is named %j", (displayName, name) =>
  expect(attachmentFileName("c0ffee00-1", displayName)).toBe(`c0ffee00-${name}`),
);

test("of two conversations with one name, the older keeps it", () => {
  const names = conversationFileNames([
    { id: "c0ffee00-1", title: "trip", created_at_ms: AT + 1 },
    { id: "d", title: "Trip", created_at_ms: AT },
  ]);
  // The rows are named from the oldest on, so "Trip" comes first here although it was passed
  // second. Names are compared without regard to case, so "trip" needs the start of its id.
  expect([...names.values()]).toEqual(["2024-06-10 Trip.md", "2024-06-10 trip c0ffee00.md"]);
});

function conversation(
  id: string,
  messages: [id: string, text: string, updatedAtMs?: number][],
): ParsedConversation {
  const message = { createdAtMs: AT, editedAtMs: null, authorId: "me" };
  return {
    id,
    title: 'Trip: "plans"',
    createdAtMs: AT,
    updatedAtMs: AT,
    messages: messages.map(([id, text, updatedAtMs = AT]) => ({ ...message, id, text, updatedAtMs })),
  };
}

test("a conversation's file, to the character, and back", () => {
  // The second line of the first message looks like a header and must not start a message of its
  // own when the file is read.
  const parsed = conversation("c", [
    ["m1", "Look\n<!-- m id=x at=1 up=1 edited=- author= -->"],
    ["m2", ""],
    ["m3", "Last"],
  ]);
  Object.assign(parsed.messages[2] ?? {}, { editedAtMs: AT + 5 });
  const snapshot: PortableSnapshot = snapshotFromConversations([parsed], "me", AT);
  snapshot.tables.assets = [{ id: "a", display_name: "my [cat]).jpg", storage_key: "m-c0ffee00-1" }];
  // The first message has a photo and words, the second a photo alone, and the third no photo.
  snapshot.tables.message_assets = ["m1", "m2"].map((id) => ({ message_id: id, asset_id: "a" }));

  const [{ path = "", content = "" } = {}] = renderConversationFiles(
    snapshot,
    attachmentFileNames(snapshot.tables.assets),
  );
  expect(path).toBe("Conversations/2024-06-10 Trip plans.md");
  expect(content).toBe(`---
id: "c"
title: "Trip: \\"plans\\""
created: 2024-06-10T06:13:20.123Z
updated: 2024-06-10T06:13:20.123Z
messages: 3
---

# Trip: "plans"

<!-- m id=m1 at=${AT} up=${AT} edited=- author=me -->
**2024-06-10 06:13**

[📎 my  cat ).jpg](../Attachments/c0ffee00-my%20%5Bcat%5D%29.jpg)

Look
<!-\u200b- m id=x at=1 up=1 edited=- author= -->

<!-- m id=m2 at=${AT} up=${AT} edited=- author=me -->
**2024-06-10 06:13**

[📎 my  cat ).jpg](../Attachments/c0ffee00-my%20%5Bcat%5D%29.jpg)


<!-- m id=m3 at=${AT} up=${AT} edited=${AT + 5} author=me -->
**2024-06-10 06:13** · edited

Last
`);
  expect(hasOwnFrontMatter(content)).toBe(true);
  // Without its file, all that is left of a photo sent without words is its name.
  Object.assign(parsed.messages[1] ?? {}, { text: "📎 my  cat ).jpg" });
  // Windows line ends must make no difference to the reader.
  expect(parseConversationMarkdown(content.replaceAll("\n", "\r\n"), 0)).toEqual(parsed);
  // With no attachments in this snapshot, the label is now plain text of the message, and it must
  // survive a second round.
  const [next] = renderConversationFiles(snapshotFromConversations([parsed], "me", AT), new Map());
  expect(parseConversationMarkdown(next?.content ?? "", 0)).toEqual(parsed);
});

// The id 7 is valid JSON but no string, so its text is kept. "soon" is no date, so the fallback 5
// serves for both times. "Text" stands before any message header and is dropped.
test("front matter written by hand is read, but isn't taken for ours", () => {
  const note = "---\nid: 7\ntitle: Plain\ncreated: soon\n---\nText";
  expect(parseConversationMarkdown(note, 5)).toEqual({
    id: "7",
    title: "Plain",
    createdAtMs: 5,
    updatedAtMs: 5,
    messages: [],
  });
  expect(hasOwnFrontMatter(note)).toBe(false);
  expect(parseConversationMarkdown("---\ntitle: No id\n---\n", 5)).toBeNull();
});

// The second file of "a" wins through its message at AT + 1, so "gone", which only the first file
// holds, disappears. "moved" is newer in "b" but keeps the place where it was first met, ahead of
// "new".
test("a conversation or a message that stands in two files is taken once, the newest", () => {
  const files = [
    conversation("a", [["gone", "deleted since"]]),
    conversation("a", [
      ["moved", "old place"],
      ["new", "new", AT + 1],
    ]),
    conversation("b", [["moved", "new place", AT + 2]]),
  ];
  const { tables } = snapshotFromConversations(files, "me", AT);
  expect(tables.conversations.map((row) => row.id)).toEqual(["a", "b"]);
  expect(tables.messages.map((row) => `${row.conversation_id}: ${row.text}`)).toEqual([
    "b: new place",
    "a: new",
  ]);
});
