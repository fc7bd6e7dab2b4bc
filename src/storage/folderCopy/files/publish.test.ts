/*
 * Whole saves of a notebook run here against a folder held in memory, and each test judges them by
 * the files left there, by what a load reads back, or by the answer of the save. Most tests begin
 * with one saved conversation that has an attachment, change the database or the folder, and save
 * again. A prepared save keeps its snapshot, so the same one can be run on many copies of a
 * folder. Failures come from the callback given when the folder is opened, or from a wrapped
 * adapter. Loops that cut a save at operation 0, 1, 2 and so on end with the first run that the
 * failure no longer reaches.
 */
import { expect, test, vi } from "vitest";
import { redactDeleted, snapshotCounts } from "@/database/portable";
import { payloadUri } from "@/media/files/assetPaths";
import { noRoom } from "@/platform/storage/fullDisk";
import { load, openNotebookToCopy } from "@/testing/copiedNotebook";
import { createMemoryFolder, failureAt, type MemoryFolder } from "@/testing/memoryFolder";
import type { FolderAdapter } from "../adapters/folderAdapter";
import { MANIFEST, OWNER, STATE, STATE_PREVIOUS } from "./layout";
import { copyIds } from "./ownership";

/**
 * The title of the test conversation is part of this path, as is its day, so tests that compare
 * whole lists of files depend on both.
 */
const TRIP = "Conversations/2026-01-15 Trip.md";
/**
 * Throws if there is no manifest, since an empty text is not JSON, so a test can't go on by
 * mistake with a folder that was never saved to.
 */
const manifestOf = (folder: MemoryFolder) => JSON.parse(folder.files.get(MANIFEST) ?? "");

/**
 * The notebook's functions, the ids of its first message and the folder lie side by side in the
 * result, so that a test can go on with the same database and save to the same folder again.
 */
async function savedTrip(options?: { ignoresCase: boolean }) {
  const notebook = await openNotebookToCopy({ title: "Trip" });
  // No content is given here, but later expectations count on a payload of 10 bytes, which is also
  // the length of the text "ticket.txt".
  const sent = await notebook.send("The ticket", "ticket.txt");
  const folder = createMemoryFolder([], options);
  const saved = await notebook.save(folder.open());
  return { ...notebook, ...sent, folder, saved };
}

test("a first save writes the layout, and the next one only what has changed or gone", async () => {
  const trip = await savedTrip();
  const { folder, fileId } = trip;
  const [path, receipt] = [
    `Attachments/${fileId.slice(0, 8)}-ticket.txt`,
    `.orvelline/attachments/documents/${fileId}.json`,
  ];
  const state = folder.files.get(STATE) ?? "";
  // A Map keeps a key where it was first inserted. The manifest stands before the attachments and
  // the state, so it was first written ahead of them, and the one compared below has taken its
  // place since.
  expect([...folder.files.keys()]).toEqual([OWNER, MANIFEST, path, receipt, STATE, TRIP]);
  // Compared as text, so the order of the fields counts too. Neither `copyId` nor `outdated` may
  // appear: this save was given no id, and nothing is left to be removed.
  expect(folder.files.get(MANIFEST)).toBe(
    JSON.stringify({
      version: 2,
      createdAtMs: JSON.parse(state).createdAtMs,
      stateLength: state.length,
      counts: snapshotCounts(JSON.parse(state)),
      conversationFiles: [TRIP],
      attachments: [{ kind: "documents", id: fileId, size: 10, path, receipt }],
    }),
  );

  const writes: string[] = [];
  // This callback only takes notes. It never throws, so the save runs as it would without it.
  const watched = folder.open((operation, path) => operation === "write" && writes.push(path));
  await trip.db.conversations.createConversation({ title: "New" });
  await trip.save(watched);
  // The manifest is written twice because a new file name comes with this save: once before that
  // file and once at the end. `splice(0)` also empties the list, so that the next comparison sees
  // one save alone.
  expect(writes.splice(0)).toEqual([
    MANIFEST,
    STATE_PREVIOUS,
    STATE,
    "Conversations/2026-01-15 New.md",
    MANIFEST,
  ]);
  // Nothing has changed in the conversation, but its file is gone and must be written again. Its
  // name already stands in the manifest, which is therefore written only at the end this time.
  folder.files.delete(TRIP);
  await trip.save(watched);
  expect(writes).toEqual([STATE_PREVIOUS, STATE, TRIP, MANIFEST]);
});

test.each([false, true])(
  "a save that fails at any operation, once and twice in a row, leaves one whole generation (killed: %s)",
  async (killed) => {
    const trip = await savedTrip();
    const good = JSON.parse(trip.folder.files.get(STATE) ?? "");
    await trip.db.deleteMessage({ messageId: trip.messageId });
    const map = await trip.send("A map", "map.txt");
    // Each prepared save keeps the notebook as it is at this moment. The edit that follows belongs
    // to the third generation only.
    const second = await trip.prepareSave();
    // Only the time tells this state from the one before: their lengths are equal.
    await trip.db.editMessage({ messageId: map.messageId, text: "A cap" });
    const third = await trip.prepareSave();
    // Loading redacts what it has read, so the two prepared snapshots are redacted as well before
    // they are compared with it.
    const generations = [good, ...[second, third].map(({ snapshot }) => redactDeleted(snapshot))];

    // Runs one save on a copy of the folder and fails it at the given operation. The answer is the
    // folder as it was left, or null once the save needs fewer operations than that, which ends
    // the loops below.
    async function cut(before: MemoryFolder, save: typeof second, operation: number, wasWhole = true) {
      const folder = createMemoryFolder(before.files);
      const failure = failureAt(operation, killed);
      const saved = await save(folder.open(failure.strike)).catch(() => null);
      const loaded = await load(folder.open());
      // The newest state counts, whether its save came as far as the manifest or not.
      const { createdAtMs } = JSON.parse(folder.files.get(STATE) ?? "");
      // The time in the state file picks the generation, and the loaded snapshot must equal it in
      // full. A mixture of two generations would match none of them.
      expect(loaded?.snapshot).toEqual(generations.find((each) => each.createdAtMs === createdAtMs));
      if (saved) expect(createdAtMs).toBe(save.snapshot.createdAtMs);
      // A save that came to its end is judged by what it skipped. One that threw leaves the folder
      // as whole as it was before, which is why the result of the first cut is handed on to the
      // second.
      const isWhole = saved ? saved.skipped.length === 0 : wasWhole;
      if (isWhole) expect(loaded?.complete).toBe(true);
      return failure.hasStruck() ? { folder, isWhole } : null;
    }

    let first = 0;
    // For each place where the second save can fail, the third is failed at each of its own
    // operations, on copies of what the first failure left. Only then does the third run uncut on
    // that folder, and it must clear away the swap files of a killed write.
    for (let once = await cut(trip.folder, second, 0); once; once = await cut(trip.folder, second, ++first)) {
      for (let next = 0; await cut(once.folder, third, next, once.isWhole); next++);
      await third(once.folder.open());
      expect(once.folder.pathOf(".crswap")).toBe("");
    }
    // If the failure never struck, the loops would end at once and the test would pass without
    // having tried anything.
    expect(first).toBeGreaterThan(20);
  },
);

test("a notebook knows its copy wherever saves were cut off, and replaces no other unless it was just chosen", async () => {
  const { db, folder, prepareSave } = await savedTrip();
  // Claims the copy by the ids that the folder holds, and saves only if the claim gives an id;
  // otherwise the refusal itself is the answer. The callback is in place before the ids are read,
  // so that reading can be cut off as well.
  async function save(strike?: () => void, chosen = false) {
    const copy = folder.open(strike);
    const copyId = await db.portable.claimCopy(await copyIds(copy), chosen);
    return copyId && (await prepareSave())(copy, copyId);
  }
  let operation = 0;
  // Unlike in the test before, the damage adds up: one folder and one database go through all the
  // cuts. Three saves in a row fail at the same operation, killed, refused and killed again,
  // before an uncut one must still know the copy.
  for (let isCut = true; isCut; operation++) {
    for (const killed of [true, false, true]) {
      const failure = failureAt(operation, killed);
      await save(failure.strike).catch(() => {});
      isCut = failure.hasStruck();
    }
    expect(await save()).toMatchObject({ skipped: [] });
  }
  expect(operation).toBeGreaterThan(20);

  // An earlier version, or a full device, notes no id.
  await (await prepareSave())(folder.open());
  // The save just before was given no id, so the folder's newest files carry none. That must not
  // make the copy look like another notebook's.
  expect(await save()).toMatchObject({ skipped: [] });

  // Another disk with an earlier copy takes turns at this place.
  const first = new Map(folder.files);
  // The ids in the files set aside are 30 saves old when they come back, so a notebook must know
  // more than its latest few.
  for (let saves = 0; saves < 30; saves++) await save();
  for (const [path, text] of first) folder.files.set(path, text);
  expect(await save()).toMatchObject({ skipped: [] });
  // `copyIds` reads these three files, and a strange id in any one of them is enough for a
  // refusal. The first change alters the beginning of the id. The second keeps all up to its space
  // and puts a 9 after it, so that "a 12" would become "a 912": an id that agrees only in its
  // first part is not the notebook's own.
  for (const path of [STATE, MANIFEST, STATE_PREVIOUS]) {
    for (const [own, other] of [
      [/"copyId":"/, '"copyId":"other-'],
      [/(?<="copyId":"\S+ )/, "9"],
    ] as const) {
      folder.files.set(path, (folder.files.get(path) ?? "").replace(own, other));
      expect(await save()).toBeNull();
      // Choosing the folder lifts the refusal once. The save after it passes without being chosen,
      // because the files now carry ids that the notebook knows.
      expect(await save(undefined, true)).toMatchObject({ skipped: [] });
      expect(await save()).toMatchObject({ skipped: [] });
    }
  }
});

/** Refuses what doesn't fit into the room. As on a disk, a file's next content lies beside it until it is whole. */
function limit(folder: MemoryFolder, room: number): FolderAdapter {
  const copy = folder.open();
  async function writeText(path: string, text: string) {
    // What the path holds already is counted along with its new text. With 1000 units in the
    // folder and room for 1100, a text of 200 is refused even if it would replace one of 300.
    if ([...folder.files.values()].join("").length + text.length > room) throw noRoom();
    await copy.writeText(path, text);
  }
  // Attachments are led through the same check. With the adapter's own `copyIn` they would get
  // past the limit.
  return { ...copy, writeText, copyIn: async (content, path) => writeText(path, await content.text()) };
}

test("however full the disk, words are saved before new attachments, and what is deleted makes room", async () => {
  const trip = await savedTrip();
  const sent = [];
  for (let map = 0; map < 3; map++) sent.push(await trip.send("The way", "map.txt", "x".repeat(9000)));
  // Both saves are prepared before the loop, so each round tries the same pair on a fresh copy of
  // the folder, with only the room being different.
  const withMaps = await trip.prepareSave();
  for (const { messageId } of sent) await trip.db.deleteMessage({ messageId });
  const withoutMaps = await trip.prepareSave();

  let room = [...trip.folder.files.values()].join("").length;
  // This leaves space for the words, which are written several times over, but at first for none
  // of the three new attachments.
  room += 3 * JSON.stringify(withMaps.snapshot).length;
  const leftOut = new Set<number | undefined>();
  // The steps of 1000 are smaller than an attachment of 9000, so the room can't jump from one that
  // fits to two. The loop ends once nothing is left out.
  for (; !leftOut.has(0); room += 1000) {
    const folder = createMemoryFolder(trip.folder.files);
    const disk = limit(folder, room);
    leftOut.add((await withMaps(disk))?.skipped.length);
    expect(folder.files.get(STATE)).toContain("The way");
    // The disk is as full as the first save has left it. The erased attachments must make way
    // within this same save, or it would have to skip something.
    expect(await withoutMaps(disk)).toMatchObject({ skipped: [] });
    expect(folder.pathOf("-map.txt")).toBe("");
  }
  // A Set keeps the order in which values first came, so this shows the number left out falling
  // one by one. A refused save would have added undefined.
  expect([...leftOut]).toEqual([3, 2, 1, 0]);
});

test.each([TRIP, STATE_PREVIOUS])(
  "while %s can't be written it is named, and all else is saved",
  async (held) => {
    const trip = await savedTrip();
    await trip.send("Later");
    // The first save has no state before it to keep. This second one creates the previous state,
    // so that both cases have a file that can go stale.
    await trip.save(trip.folder.open());
    const stale = trip.folder.files.get(held);
    await trip.send("Latest", "map.txt");
    const readOnly = trip.folder.open((operation, path) => {
      if (operation === "open" && path === held) throw new Error("read-only");
    });
    expect(await trip.save(readOnly)).toMatchObject({ skipped: [`${held}: read-only`], refused: false });
    expect(trip.folder.files.get(held)).toBe(stale);
    expect(trip.folder.files.get(STATE)).toContain("Latest");
    // Neither file is needed for a complete load: the current state holds all the words, and the
    // conversation file is only read when no better copy has messages.
    expect(await load(trip.folder.open())).toMatchObject({ complete: true, attachments: [{}, {}] });
    await trip.save(trip.folder.open());
    // For the previous state this holds because the state with "Latest" moves there, and for the
    // conversation because its file is written again.
    expect(trip.folder.files.get(held)).toContain("Latest");
  },
);

test("words wait for no attachment of the save before, and one that the folder has lost comes back though all visits are short", async () => {
  const trip = await savedTrip();
  const { files, pathOf, open } = trip.folder;
  for (let map = 1; map <= 20; map++) await trip.send("A map", `map ${map}.txt`);
  await trip.save(open());
  // One of the last attachments is taken, so that a save which began its checks from the front
  // each time would run out of operations before it.
  const lost = pathOf("-map 19.txt");
  files.delete(lost);
  for (let visit = 1; !files.get(lost); visit++) {
    await trip.send(`Visit ${visit}`);
    let operationsLeft = 30;
    // Only operations on attachments are counted, and the pattern ignores case to catch their
    // receipts in the hidden directory too. The first 30 pass and the 31st throws, as do those
    // after it.
    const shortly = open((_, path) => {
      if (!/attachments/i.test(path)) return;
      // A soft expectation is recorded without throwing. A thrown one would look to the save like
      // a failure of the folder, and could be swallowed there.
      expect.soft(files.get(STATE)).toContain(`Visit ${visit}`);
      if (operationsLeft-- <= 0) throw new Error("the page has gone");
    });
    await trip.save(shortly);
    // Keeps the loop from running forever if the visits make no progress.
    expect(visit).toBeLessThan(20);
  }
});

test("only an attachment that the folder refuses counts as refused, not one that it has", async () => {
  const trip = await savedTrip();
  const refusing = (part: string) =>
    trip.folder.open((operation, path) => {
      if (operation === "open" && path.includes(part)) throw new Error("refused");
    });
  // An empty receipt is what a cut-off write leaves. The full id stands only in the receipt's
  // path, since the payload's name has just its first eight characters, so the refusal below hits
  // the receipt while the payload is still there.
  trip.folder.files.set(trip.folder.pathOf(`${trip.fileId}.json`), "");
  expect(await trip.save(refusing(trip.fileId))).toMatchObject({ skipped: [{}], refused: false });
  await trip.send("The way", "map.txt");
  expect(await trip.save(refusing("-map.txt"))).toMatchObject({ skipped: [{}], refused: true });
});

test("what a save had copied before it was cut off stays when the next one finds its receipt held", async () => {
  const trip = await savedTrip();
  const { fileId } = await trip.send("The way", "map.txt");
  // `times` is how many matching operations pass before the first refusal. Others don't use it up,
  // because the count is reached only when both the operation and the path fit.
  const refusing = (held: string, refused: string, times = 0) =>
    trip.folder.open((operation, path) => {
      if (operation === refused && path.endsWith(held) && times-- <= 0) throw new Error("refused");
    });
  await expect(trip.save(refusing(MANIFEST, "open"))).rejects.toThrow("refused");
  // Its length can be read, but not its text.
  const receiptHeld = refusing(`${fileId}.json`, "read", 1);
  expect(await trip.save(receiptHeld)).toMatchObject({ skipped: [{}], refused: false });
  // The skipped attachment is nevertheless there in full, so a load finds both. Had the save
  // removed what it couldn't check, one would be missing.
  expect(await load(trip.folder.open())).toMatchObject({ complete: true, attachments: [{}, {}] });
});

test("a file whose ending an earlier version had cut off gets it back once there is room, and is never lost", async () => {
  const trip = await openNotebookToCopy({ title: "Trip" });
  const { fileId } = await trip.send("The contract", `${"c".repeat(76)}.bat.txt`, "x".repeat(9000));
  const earlier = createMemoryFolder();
  await trip.save(earlier.open());
  // The name has 76 letters before its two endings. The folder is rewritten below so that the file
  // ends in ".bat" instead of ".txt".
  const stem = `${fileId.slice(0, 8)}-${"c".repeat(76)}`;
  const [path, cutPath] = [`Attachments/${stem}.txt`, `Attachments/${stem}.bat`];
  expect(earlier.pathOf("Attachments/")).toBe(path);
  // Names and texts are changed alike, so that manifest and links agree with the renamed file.
  // Both endings have four characters, so the lengths that the manifest records still fit. The
  // loop runs over a copy of the entries because it changes the map itself.
  for (const [each, text] of [...earlier.files]) {
    earlier.files.delete(each);
    earlier.files.set(each.replace(path, cutPath), text.replaceAll(path, cutPath));
  }
  const attachmentsIn = ({ files }: MemoryFolder) => [...files.keys()].filter((each) => /^Att/.test(each));
  const whole = { complete: true, attachments: [{}] };

  await trip.send("Later");
  for (let operation = 0, isCut = true; isCut; operation++) {
    const folder = createMemoryFolder(earlier.files);
    const failure = failureAt(operation, true);
    await trip.save(folder.open(failure.strike)).catch(() => {});
    isCut = failure.hasStruck();
    // Even between the copy under the new name and the removal of the old one, a load must find
    // the attachment under one of them.
    expect(await load(folder.open())).toMatchObject(whole);
    await trip.save(folder.open());
    expect(attachmentsIn(folder)).toEqual([path]);
    expect(folder.files.get(TRIP)).toContain(path);
  }

  // The 8000 units to spare are enough for the words but not for a second payload of 9000, so the
  // file can't be copied to its new name.
  const full = limit(earlier, [...earlier.files.values()].join("").length + 8000);
  // Having to keep the old name is not a failure: the attachment is there, and the conversation
  // goes on linking to it as it is.
  expect(await trip.save(full)).toMatchObject({ skipped: [] });
  expect(attachmentsIn(earlier)).toEqual([cutPath]);
  expect(earlier.files.get(TRIP)).toContain(cutPath);
  expect(await load(earlier.open())).toMatchObject(whole);
});

// `readOwnership` answers "foreign" for each of these by another way. In the first the mark is
// already that of another notebook. In the others it is empty or gone, and what remains, however
// damaged, must be enough to show that somebody's copy is here.
test.each<[string, (folder: MemoryFolder) => unknown]>([
  ["another's mark", () => {}],
  ["an empty mark", ({ files }) => files.set(OWNER, "")],
  ["a torn state alone", ({ files }) => [files.clear(), files.set(STATE, "{")]],
  [
    "conversation files alone",
    ({ files }) => [...files.keys()].map((path) => path === TRIP || files.delete(path)),
  ],
  [
    "a torn earlier generation",
    ({ files }) => [
      files.clear(),
      files.set("snapshots/g000001/snapshot.json", '{"format":"orvelline-snapshot"'),
    ],
  ],
])("a folder with %s is not written to", async (_what, change) => {
  const { folder } = await savedTrip();
  change(folder);
  const before = new Map(folder.files);
  expect(await (await openNotebookToCopy()).save(folder.open())).toBeNull();
  expect(folder.files).toEqual(before);
});

test.each<[string, (folder: MemoryFolder) => unknown]>([
  ["whole", () => {}],
  ["cut short", ({ files }) => files.set(STATE, "{")],
])(
  "a notebook without a message leaves a copy that has some, %s, as it was until one is written",
  async (_what, damage) => {
    const { db, folder, saved, ...trip } = await savedTrip();
    await trip.send("The map");
    // The second save also leaves a previous state with messages. In the damaged case that is what
    // the folder still has to lose.
    await trip.save(folder.open());
    damage(folder);
    const before = new Map(folder.files);
    await db.deleteConversations({ conversationIds: [trip.conversationId] });
    const { id: conversationId } = await db.conversations.createConversation({ title: "New" });
    // Neither a new conversation nor a draft counts as a message, so this notebook still has
    // nothing that could justify replacing the copy.
    await db.drafts.upsertDraft({ conversationId, text: "unsent" });
    // The save answers as one that went well, not with null, which would mean that the folder is
    // another's.
    expect(await trip.save(folder.open())).toMatchObject({ skipped: [] });
    expect(folder.files).toEqual(before);

    await db.sendMessage({ conversationId, text: "Begun anew" });
    await trip.save(folder.open());
    expect(folder.files.get(STATE)).toContain("Begun anew");
  },
);

test.each([STATE_PREVIOUS, TRIP])(
  "a blank copy, made before a cloud has brought the real one, hides nothing of it: %s",
  async (path) => {
    const { folder } = await savedTrip();
    // The real copy's state is placed where the previous state belongs, or else only its
    // conversation file arrives. The load has to find the words by either way.
    const brought = folder.files.get(path === TRIP ? TRIP : STATE) ?? "";
    const notebook = await openNotebookToCopy();
    const cloud = createMemoryFolder();
    for (let save = 1; save <= 2; save++) await notebook.save(cloud.open());
    cloud.files.set(path, brought);
    // The blank state is read first but only kept in reserve, and the search goes on until a copy
    // with messages turns up.
    expect((await load(cloud.open()))?.snapshot.tables.messages).toMatchObject([{ text: "The ticket" }]);
    await notebook.send("Begun anew");
    await notebook.save(cloud.open());
    expect(cloud.files.get(STATE)).toContain("Begun anew");
    // The new state must not push the blank one into the place of the previous state, where the
    // brought words may be the only ones left.
    expect(cloud.files.get(path)).toBe(brought);
  },
);

test("a first save takes over the copy that was restored, unless another device has saved there since", async () => {
  const { folder, saved, ...old } = await savedTrip();
  const restored = await openNotebookToCopy();
  await restored.send("On the new device");
  const save = await restored.prepareSave();
  // The last argument is the time of the copy that was restored. The save may go ahead only while
  // the folder still holds that one.
  const firstSave = () => save(folder.open(), undefined, saved?.createdAtMs);
  const before = new Map(folder.files);
  await old.save(folder.open());
  expect(await firstSave()).toBeNull();
  // A cloud may have brought only the manifest of that save.
  for (const [path, text] of before) if (path !== MANIFEST) folder.files.set(path, text);
  // The state is again the restored one, but the newer manifest alone must be enough to show that
  // somebody has saved since.
  expect(await firstSave()).toBeNull();

  for (const [path, text] of before) folder.files.set(path, text);
  expect(await firstSave()).toMatchObject({ skipped: [] });
  // The folder has changed hands, so now the notebook that first made the copy is the one refused.
  expect(await old.save(folder.open())).toBeNull();
});

test("a person's own files survive, whatever their names and whatever the manifest says", async () => {
  // Several of these come close to the app's own files: a path of the right form with other text,
  // front matter that isn't the app's, a swap file, and even the name that the saved conversation
  // would take.
  const own: [string, string][] = [
    ["files/media/mine.txt", "mine"],
    ["snapshots/g000001/COMPLETE.json", "{}"],
    ["CURRENT.json", "{}"],
    ["LEIA-ME.md", "mine"],
    ["Attachments/mine.txt", "mine"],
    ["Conversations/notes.md", "mine"],
    ["Conversations/2024-01-01 what?.md", "mine"],
    ["Conversations/2024-01-01 diary.md", "---\nid: 1\n---\nmine"],
    ["Conversations/2024-01-01 diary.md.crswap", "mine"],
    [TRIP, "mine"],
  ];
  const folder = createMemoryFolder(own);
  const notebook = await openNotebookToCopy({ title: "Trip" });
  await notebook.send("The ticket");
  await notebook.save(folder.open());
  // A cloud may bring another notebook's files only now.
  own.push(["Conversations/2026-01-15 Work.md", (await savedTrip()).folder.files.get(TRIP) ?? ""]);
  folder.files.set(...(own.at(-1) as [string, string]));
  // This title asks for the very name of the file just brought, which has valid front matter but
  // belongs to another notebook. It must be neither overwritten nor removed.
  await notebook.db.conversations.createConversation({ title: "Work" });
  const entry = { kind: "media", id: crypto.randomUUID() };
  const attachments = ["Attachments", "Attachments/mine.txt", "LEIA-ME.md", "../x"].map((path) => ({
    ...entry,
    path,
    receipt: path,
  }));
  const conversationFiles = ["Conversations", "Conversations/notes.md", "LEIA-ME.md", 7];
  const mine = own.filter(([, text]) => text.endsWith("mine")).map(([path]) => path);
  // The first value is no list, so it stays a single entry and is dropped for not being a string.
  // The second mixes unusable entries with the person's own paths, some of which have the right
  // form, so that only their text can save them.
  for (const outdated of [{ length: 1 }, [null, "../x", OWNER, ...mine]]) {
    const planted = { attachments: [...attachments, null], conversationFiles, outdated };
    // The rest of the manifest stays valid, so it is accepted and its planted lists are really put
    // to use.
    folder.files.set(MANIFEST, JSON.stringify({ ...manifestOf(folder), ...planted }));
    await notebook.save(folder.open());
  }
  expect([...folder.files]).toEqual(expect.arrayContaining(own));
  // The usual name was taken by the person's file, so the path of the conversation is looked up in
  // the manifest instead of being assumed.
  expect(folder.files.get(manifestOf(folder).conversationFiles[0])).toContain("# Trip");
});

test.each([false, true])(
  "a conversation renamed only in case keeps one file, and none once it is erased (case ignored: %s)",
  async (ignoresCase) => {
    const trip = await savedTrip({ ignoresCase });
    const { db, folder } = trip;
    const texts = () => [...folder.files].flatMap(([path, text]) => (/^Conv/.test(path) ? text : []));
    await db.conversations.renameConversation(trip.conversationId, "trip");
    await trip.save(folder.open());
    expect(texts()).toEqual([expect.stringContaining("# trip")]);

    const { id: conversationId } = await db.conversations.createConversation({ title: "Kept" });
    // Without another message the notebook would have none left after the erasure, and a save
    // would then leave the folder as it is.
    await db.sendMessage({ conversationId, text: "Kept" });
    await db.deleteConversations({ conversationIds: [trip.conversationId] });
    await db.purgeConversations({ conversationIds: [trip.conversationId] });
    await trip.save(folder.open());
    expect(texts()).toEqual([expect.stringContaining("# Kept")]);
  },
);

test.each([false, true])(
  "erased words go although the file was held that another conversation's name wants in other case (case ignored: %s)",
  async (ignoresCase) => {
    const trip = await savedTrip({ ignoresCase });
    const { db, folder } = trip;
    const { id: conversationId } = await db.conversations.createConversation({ title: "trip" });
    await db.sendMessage({ conversationId, text: "Begun anew" });
    await db.deleteConversations({ conversationIds: [trip.conversationId] });
    await db.purgeConversations({ conversationIds: [trip.conversationId] });
    // Opening fails for the name in either case, so the new text can't be written, whichever
    // spelling the save picks.
    const held = folder.open((operation, path) => {
      if (operation === "open" && /trip\.md$/i.test(path)) throw new Error("held");
    });
    expect(await trip.save(held)).toMatchObject({ skipped: [{}] });
    await trip.save(folder.open());
    const texts = [...folder.files].filter(([path]) => path.startsWith("Conversations/"));
    // Exactly one file may be left. Its spelling is left open, since only the words in it matter
    // here.
    expect(texts).toEqual([[expect.anything(), expect.stringContaining("Begun anew")]]);
  },
);

test("a file that is still to be removed never takes a new one with it whose name differs only in case", async () => {
  const trip = await savedTrip({ ignoresCase: true });
  const { db, folder } = trip;
  await trip.send("Kept");
  // The manifest claims that a file is still to be removed whose name differs from the coming one
  // only in its first letter. On this folder both names mean the same file, and the letter is
  // accented, so comparing A to Z alone would not show it.
  folder.files.set(
    MANIFEST,
    JSON.stringify({ ...manifestOf(folder), outdated: [TRIP.replace("Trip", "Été")] }),
  );
  const { id: conversationId } = await db.conversations.createConversation({ title: "été" });
  await db.sendMessage({ conversationId, text: "Begun anew" });
  await trip.save(folder.open());
  expect(folder.files.get(TRIP.replace("Trip", "été"))).toContain("Begun anew");
});

test.each([false, true])(
  "two attachments that would have one name keep a file each (case ignored: %s)",
  async (ignoresCase) => {
    const notebook = await openNotebookToCopy({ title: "Trip" });
    // The two ids differ only in their last digit. File names usually carry the first eight
    // characters, here "c0ffee00" for both, so both attachments would be given the same name.
    const ids = [1, 2].map((last) => `c0ffee00-0000-4000-8000-00000000000${last}` as const);
    // The notebook is opened before this, so that nothing done there can use up the two prepared
    // ids. After them the real function answers again.
    const newId = vi.spyOn(crypto, "randomUUID");
    for (const id of ids) newId.mockReturnValueOnce(id);
    const first = await notebook.send("First", "photo.txt");
    await notebook.send("Second", ignoresCase ? "PHOTO.txt" : "photo.txt");
    const [usual, whole] = ["c0ffee00-photo.txt", `${ids[1]}-${ignoresCase ? "PHOTO" : "photo"}.txt`];
    const folder = createMemoryFolder([], { ignoresCase });
    const pathsIn = async () => (await load(folder.open()))?.attachments.map(({ path }) => path);

    await notebook.save(folder.open());
    expect(await pathsIn()).toEqual([`Attachments/${usual}`, `Attachments/${whole}`]);
    expect(folder.files.get(TRIP)).toContain(`(../Attachments/${usual})`);
    expect(folder.files.get(TRIP)).toContain(`(../Attachments/${whole})`);
    const manifest = folder.files.get(MANIFEST) ?? "";
    // Without a manifest the paths have to be found from the names in the receipts, and the second
    // attachment must not be given the file of the first.
    folder.files.delete(MANIFEST);
    expect(await pathsIn()).toEqual([`Attachments/${usual}`, `Attachments/${whole}`]);

    // As earlier versions left it: nobody knows whose file it is.
    folder.files.delete(`Attachments/${whole}`);
    // Now both entries point to one file. The next save can't tell whose it is, so it must write
    // both anew from the device, each under its full id.
    folder.files.set(MANIFEST, manifest.replace(whole, usual));
    await notebook.save(folder.open());
    expect(await pathsIn()).toEqual([`Attachments/${ids[0]}-photo.txt`, `Attachments/${whole}`]);

    await notebook.db.deleteMessage({ messageId: first.messageId });
    // The shared file has to go as well as the first attachment's own, while the second's stays.
    for (let save = 1; save <= 2; save++) await notebook.save(folder.open());
    expect([...folder.files.keys()].filter((path) => path.startsWith("Attachments/"))).toEqual([
      `Attachments/${whole}`,
    ]);
    expect(folder.files.get(TRIP)).toContain(`(../Attachments/${whole})`);
  },
);

test.each<[string, string | null]>([
  ["missing", null],
  ["cut short", "tick"],
])("the folder keeps an attachment that is %s on the device", async (_what, content) => {
  const trip = await savedTrip();
  const uri = payloadUri("documents", trip.fileId);
  // Either way the payload no longer has the 10 bytes that its receipt states, so
  // `readLocalAttachment` gives null and there is nothing to copy from.
  await (content === null ? trip.files.remove(uri) : trip.files.write(uri, content));
  expect((await trip.save(trip.folder.open()))?.skipped).toEqual([expect.stringContaining(trip.fileId)]);
  expect(await load(trip.folder.open())).toMatchObject({ complete: true, attachments: [{ size: 10 }] });
});

test("deleted words stand in no file after two saves", async () => {
  const trip = await savedTrip();
  const { db, folder } = trip;
  const { messageId } = await trip.send("secret one", "secret.txt");
  await db.marks.setMessageMark(messageId, "pin", true);
  await db.plan.saveMentions(messageId, [
    { start: 0, end: 6, targetMessageId: trip.messageId, label: "secret" },
  ]);
  const { id: conversationId } = await db.conversations.createConversation({ title: "secret two" });
  await db.conversations.renameConversation(conversationId, "secret three");
  const origin = await db.sendMessage({ conversationId, text: "secret four" });
  await db.drafts.upsertDraft({ conversationId, text: "secret five" });
  await db.focusDrafts.upsertFocusDraft({ conversationId, originMessageId: origin.id, text: "secret six" });
  // All the places that can hold the words are filled before this save: message, mark, mention,
  // file name, old and new title, and both kinds of draft. They do reach the folder, so the check
  // at the end isn't met by chance.
  await trip.save(folder.open());

  await db.deleteMessage({ messageId });
  await db.deleteConversations({ conversationIds: [conversationId] });
  await trip.save(folder.open());
  // The first save after the deletion moves the state with the words to the previous place. Only
  // this one replaces it there.
  await trip.save(folder.open());
  // Joining path and text searches the names of files as well as their contents.
  expect([...folder.files].filter((file) => file.join().includes("secret"))).toEqual([]);
});

test.each([false, true])(
  "what is erased leaves the copy, wherever a save with or without it fails (killed: %s), also from a disk that takes letters apart",
  async (killed) => {
    const trip = await savedTrip();
    const { db } = trip;
    const { id: conversationId } = await db.conversations.createConversation({ title: "Été" });
    const { assetId } = await trip.importFile("été.txt", "a secret");
    await db.sendMessage({ conversationId, text: "Un secret", assetIds: [assetId] });
    const onDisk = (folder: MemoryFolder, strike?: () => void): FolderAdapter => {
      const copy = folder.open(strike);
      return {
        ...copy,
        // Names are listed with letter and accent as two characters, while the other calls accept
        // both forms. A save that compared listed names with its own paths character by character
        // would not know "é" again.
        list: async (path) => (await copy.list(path)).map((name) => name.normalize("NFD")),
        size: (path) => copy.size(path.normalize()),
        readText: (path) => copy.readText(path.normalize()),
        writeText: (path, text) => copy.writeText(path.normalize(), text),
        remove: (path) => copy.remove(path.normalize()),
      };
    };
    const without = createMemoryFolder(trip.folder.files);
    const adding = await trip.prepareSave();
    await adding(onDisk(trip.folder));
    await db.deleteConversations({ conversationIds: [conversationId] });
    await db.purgeConversations({ conversationIds: [conversationId] });
    const [erasing, next] = [await trip.prepareSave(), await trip.prepareSave()];
    // The cuts cover a save that adds the words to an empty folder, one that adds them to a copy
    // without them, and one that erases them from a copy that has them.
    const cuts = [
      [createMemoryFolder(), adding],
      [without, adding],
      [trip.folder, erasing],
    ] as const;
    for (const [before, save] of cuts) {
      for (let operation = 0, isCut = true; isCut; operation++) {
        const folder = createMemoryFolder(before.files);
        const failure = failureAt(operation, killed);
        await save(onDisk(folder, failure.strike)).catch(() => {});
        isCut = failure.hasStruck();
        // A single uncut save must clear up after any of these failures, including files that were
        // written but that no finished manifest ever named.
        await next(onDisk(folder));
        expect(folder.pathOf("té")).toBe("");
        // A path still listed there would mean that the save had found something it could not
        // remove.
        expect(manifestOf(folder).outdated).toBeUndefined();
      }
    }
  },
);

test("of the files that a cloud brings late, only those stay that hold more than the notebook", async () => {
  const { db, folder, ...trip } = await savedTrip();
  const later = await trip.send("Later");
  await trip.save(folder.open());
  const text = folder.files.get(TRIP) ?? "";
  await db.deleteMessage({ messageId: later.messageId });
  const brought = (number: number) => TRIP.replace(".md", ` (${number}).md`);
  // The same words under another name: each message in it is known to the notebook and no newer,
  // the deleted one included, so this file may go.
  folder.files.set(brought(1), text);
  // One message has an id that the notebook doesn't know. It counts as time -1, which is older
  // than what the file says, so the file stays.
  folder.files.set(brought(2), text.replace(`id=${later.messageId}`, "id=last-day"));
  // The first digit of a message's time becomes 9, which makes it later than the notebook's own,
  // so the file may hold a newer wording and stays.
  folder.files.set(brought(3), text.replace(/up=\d/, "up=9").replace("The ticket", "The tickets"));
  await trip.save(folder.open());
  const conversations = [...folder.files.keys()].filter((path) => path.startsWith("Conversations/"));
  expect(conversations.sort()).toEqual([brought(2), brought(3), TRIP]);
});

test("the earlier layout is read, and only what is ours of it goes with the first whole save", async () => {
  const trip = await savedTrip();
  const { files, pathOf } = trip.folder;
  const state = files.get(STATE) ?? "";
  const generation = (name: string, counts: object): [string, string][] => [
    [`snapshots/${name}/snapshot.json`, state],
    [
      `snapshots/${name}/COMPLETE.json`,
      JSON.stringify({ version: 1, snapshotLength: state.length, counts, attachments: [] }),
    ],
  ];
  const own: [string, string][] = [
    ["files/mine.txt", "mine"],
    ["snapshots/g000003/mine.txt", "mine"],
  ];
  // The record of g000002 has no counts, which are then taken as 0 and disagree with its snapshot.
  // That of g000010 agrees and is also the newest, which the load needs in order to call the copy
  // complete.
  const folder = createMemoryFolder([
    ...own,
    ...generation("g000002", {}),
    ...generation("g000010", manifestOf(trip.folder).counts),
    [`files/documents/${trip.fileId}/payload`, "ticket.txt"],
    [`files/documents/${trip.fileId}/receipt.json`, files.get(pathOf(`${trip.fileId}.json`)) ?? ""],
    ["CURRENT.json", '{"generation":"g000010"}'],
  ]);
  expect(await load(folder.open())).toMatchObject({
    source: "legacy",
    complete: true,
    attachments: [{ id: trip.fileId }],
  });

  // Without a mark the earlier generations would make the folder look like another notebook's, and
  // the save would be refused.
  folder.files.set(OWNER, files.get(OWNER) ?? "");
  await trip.save(folder.open());
  // What remains beside the current layout must be exactly the person's files. The directories
  // around them refuse to go because they aren't empty.
  expect([...folder.files].filter(([path]) => !files.has(path))).toEqual(own);
});
