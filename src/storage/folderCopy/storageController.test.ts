/*
 * Tests the storage controller and saveToFolder on a test database, with the copy worker replaced
 * by a mock that answers from a table of jobs. A test names the jobs with serve, begins an
 * operation, waits for its alert, presses a button and then looks at the alert, the controller's
 * state or the last call to the worker. The worker mock, the open alert and the connected folder
 * outlive a single test, so each test that connects a folder forgets it at its end, and afterEach
 * closes the alert.
 */
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { createSignal } from "@/lib/listen";
import { answerAlert, cancelAlert, currentAlert } from "@/platform/alert";
import { noRoom } from "@/platform/storage/fullDisk";
import { openTestDatabase } from "@/testing/database";
import { withCopyWorker } from "./copyWorker";
import { connectFolder, forgetFolder } from "./folderAccess";
import { folderState, isFolderConnected } from "./folderState";
import { saveToFolder, savingToFolder } from "./save";
import { createStorageController } from "./storageController";

/**
 * Mock factories are moved above the imports, so what they use has to be hoisted with them.
 */
const worker = vi.hoisted(() => ({ call: vi.fn(), stop: vi.fn() }));
vi.mock("@/platform/worker/lazyWorker", () => ({ lazyWorker: () => worker }));
vi.mock("@/platform/worker/owner", () => ({ loadHome() {} }));
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/storage/indexedStore", () => ({ indexedStore: () => async () => null }));
// One empty file is picked, which sends restore() down its zip branch wherever there is no folder
// picker.
vi.mock("@/platform/files/pickers", () => ({ pickFiles: vi.fn(async () => [new Blob()]) }));

const shown = () => {
  const alert = currentAlert.getSnapshot();
  return alert && `${alert.title} ${alert.message ?? ""}`.trim();
};

/** Jobs of the worker by name; one that isn't named never answers. */
function serve(jobs: Record<string, () => unknown>) {
  // A call passes one array that begins with the job's name. A job without an entry stays pending
  // until the worker is stopped, and then rejects. Each pending job replaces what stop does, so
  // stop rejects the latest one.
  worker.call.mockImplementation(async ([name]: [string]) => {
    const job = jobs[name];
    return job
      ? job()
      : new Promise((_, reject) => worker.stop.mockImplementation(() => reject(new Error("stopped"))));
  });
}

afterEach(() => {
  const alert = currentAlert.getSnapshot();
  if (alert) cancelAlert(alert);
  // Otherwise stop would still reject a pending job of the test before.
  worker.stop.mockReset();
});

async function openBlank() {
  const { db } = await openTestDatabase();
  const { id: conversationId } = await db.conversations.createConversation({});
  const write = () => db.sendMessage({ conversationId, text: "A note" });
  return { db, write, controller: createStorageController(db) };
}

/**
 * Does nothing if no alert is open or it has no such button, so tests wait for the alert first.
 */
function press(title: string): void {
  const alert = currentAlert.getSnapshot();
  const button = alert?.buttons.find(({ text }) => text === title);
  if (alert && button) answerAlert(alert, button);
}

const whenChecking = () =>
  expect.poll(currentAlert.getSnapshot).toMatchObject({ title: "Checking…", holds: true });

test("nothing can be written while a copy is checked, and whoever leaves can choose another at once", async () => {
  const { db, controller, write } = await openBlank();
  // With no jobs named, the check can't end by itself, and Cancel is the only way out.
  serve({});
  const first = controller.restore();
  await whenChecking();
  // Makes sure that Cancel interrupts a job the worker has already been given. The second restore
  // below covers leaving while still in the queue.
  await expect.poll(() => worker.call).toHaveBeenCalled();
  press("Cancel");
  await first;
  expect([shown(), controller.state.getSnapshot()]).toEqual([null, { activity: null, message: null }]);

  // The next one waits behind a save, whose end must not bring back what was given up.
  const saving = createSignal();
  // Keeps the worker busy until the signal is emitted, so the next check has to queue.
  const save = withCopyWorker(() => new Promise<void>((resolve) => void saving.subscribe(resolve)));
  const second = controller.restore();
  await whenChecking();
  press("Cancel");
  // Settles while the worker is still held: Cancel resolves the inspection itself and doesn't wait
  // for its turn.
  await second;
  const { id: messageId } = await write();
  saving.emit();
  await save;
  // An empty job queued last. Once it has run, the turn of the check that was given up is over,
  // and an alert from it would be showing.
  await withCopyWorker(async () => {});
  expect(shown()).toBeNull();
  await db.deleteMessage({ messageId });

  // Shows that the worker can still be used after both cancelled checks.
  serve({ openCopy: () => null });
  await controller.restore();
  expect(shown()).toBe("Restore from a zip file No copy was found in this file.");
});

test.each<[string, string, (writeNote: () => Promise<unknown>) => Record<string, () => unknown>]>([
  ["a file without a copy", "No copy was found", () => ({ openCopy: () => null })],
  [
    "a damaged copy",
    "The copy may be damaged",
    () => ({ openCopy: () => Promise.reject(new Error("torn")) }),
  ],
  [
    "a note that came before the question",
    "only into a blank notebook",
    (write) => ({ openCopy: () => write().then(() => ({})), undo() {} }),
  ],
  [
    "a full disk",
    "The disk seems to be full",
    () => ({ openCopy: () => ({}), bringIn: () => Promise.reject(noRoom()), undo() {} }),
  ],
])("a restore that ends by %s says so wherever the person is", async (_, reason, jobs) => {
  const { controller, write } = await openBlank();
  // The jobs are built here because the table exists before the notebook that its note goes into.
  serve(jobs(write));
  const restoring = controller.restore();
  // This may be the question or already the reason for the failure, as both titles begin alike.
  // Where it is the reason, the press below finds no button and changes nothing.
  await expect.poll(shown).toMatch(/^Restore/);
  press("Restore");
  await restoring;
  expect(shown()).toContain(reason);
  // offerRestore tells the reason in an alert and answers null, so the controller's state has no
  // message to repeat.
  expect(controller.state.getSnapshot().message).toBeNull();
});

test.each([
  ["Cancel", false],
  ["Save now", true],
])("a copy of another time is saved over only by one's own choice: %s", async (answer, connected) => {
  const { db, write, controller } = await openBlank();
  const [edited, moved, deleted, outdated] = [await write(), await write(), await write(), await write()];
  const [archive, bin] = [
    await db.conversations.createConversation({}),
    await db.conversations.createConversation({}),
  ];
  const binned = await db.sendMessage({ conversationId: bin.id, text: "A note" });
  // The copy has five messages. The last is stamped one higher than in the notebook, so there the
  // copy has the newer text.
  const copied = [edited, moved, deleted, binned, { ...outdated, updatedAt: outdated.updatedAt + 1 }];
  await db.conversations.renameConversation(archive.id, "Renamed");
  // Read before the conversation is archived, so the copy's title carries the time of the
  // renaming.
  const renamedAt = (await db.conversations.getConversation(archive.id))?.updatedAt ?? 0;
  serve({
    resolveRoot: () => ({ name: "Orvelline" }),
    ownership: () => "own",
    openCopy: () => ({ messages: copied.length }),
    texts: () => ({
      messages: Object.fromEntries(copied.map(({ id, updatedAt }) => [id, updatedAt])),
      titles: { [archive.id]: renamedAt, [outdated.conversationId]: 1 },
    }),
  });
  vi.stubGlobal("showDirectoryPicker", async () => ({}));
  onTestFinished(() => void vi.unstubAllGlobals());
  onTestFinished(forgetFolder);

  // From here on only the notebook changes; the copy keeps the ids and times noted above.
  await db.editMessage({ messageId: edited.id, text: "Another" });
  await db.moveMessage({ messageId: moved.id, destinationConversationId: archive.id });
  await db.conversations.archiveConversation(archive.id);
  await db.deleteMessage({ messageId: deleted.id });
  await db.deleteConversations({ conversationIds: [bin.id] });
  const choosing = controller.choose();
  // The number is all - kept + outdated, so 5 - kept + outdated = 4. The question also needs kept
  // above 0: with none kept, the copy would count as another notebook's and be offered or refused.
  await expect.poll(shown).toMatch(/^Save over this copy\?.* in a newer version: 4\./);
  press(answer);
  await choosing;
  // On Cancel, take answers null and choose ends before connectFolder.
  expect(isFolderConnected()).toBe(connected);
});

test("a folder's refusal tells how to empty the notebook until that is done, the Recycle Bin too", async () => {
  const { db, write, controller } = await openBlank();
  const { conversationId } = await write();
  // The notebook has a note, so a foreign folder is refused with the message "foreign" and no
  // restore is offered.
  serve({ resolveRoot: () => ({ name: "Orvelline" }), ownership: () => "foreign" });
  vi.stubGlobal("showDirectoryPicker", async () => ({}));
  onTestFinished(() => void vi.unstubAllGlobals());
  await controller.choose();
  // Only review() takes the refusal back, so it has to run before the message is read.
  const told = async () => {
    await controller.review();
    return controller.state.getSnapshot().message;
  };
  await db.deleteConversations({ conversationIds: [conversationId] });
  // Deleted conversations are still in the Recycle Bin, so the notebook isn't blank yet.
  expect(await told()).toBe("foreign");
  await db.purgeConversations({ conversationIds: [conversationId] });
  expect(await told()).toBeNull();
});

test("the folder of a restore that no save has reached yet can be picked again", async () => {
  const { db, write, controller } = await openBlank();
  await write();
  const folder = {
    name: "Orvelline",
    queryPermission: async () => "granted",
    keys: () => [].values(),
    // restoredMs compares the picked folder with the connected one through this, and gives the
    // time only if they are the same.
    isSameEntry: async (other: unknown) => other === folder,
  };
  // "foreign" would end in a refusal, as the notebook has a note. Reaching saveToDirectory proves
  // that ownership was never asked.
  serve({ resolveRoot: () => folder, ownership: () => "foreign", copyIds: () => [], saveToDirectory() {} });
  vi.stubGlobal("showDirectoryPicker", async () => folder);
  onTestFinished(() => void vi.unstubAllGlobals());
  onTestFinished(forgetFolder);
  folderState.setRestoredOwner(await db.portable.ownerId());
  // 7 stands for the time of the restored copy. It has to come through choose, which connects the
  // folder a second time, and arrive in the save.
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, 7);
  await controller.choose();
  // flat() unpacks the single array argument into the job's name, folder, file and options.
  expect(worker.call.mock.lastCall?.flat()).toMatchObject(["saveToDirectory", folder, {}, { restoredMs: 7 }]);
});

test("a notebook that was begun after the restored one was lost has no right to that copy", async () => {
  const { db } = await openBlank();
  const folder = { queryPermission: async () => "granted", keys: () => [].values() };
  serve({ copyIds: () => [], saveToDirectory() {} });
  onTestFinished(forgetFolder);
  // This owner differs from the notebook's own id, so the 7 given to connectFolder must not reach
  // the save.
  folderState.setRestoredOwner("lost");
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, 7);
  await saveToFolder(db);
  expect(worker.call.mock.lastCall?.flat()).toMatchObject(["saveToDirectory", {}, {}, { restoredMs: null }]);
});

test("a later save doesn't wait until the one before has looked at all files, and what that missed is told until then", async () => {
  const { db, write } = await openBlank();
  const folder = { queryPermission: async () => "granted", keys: () => [].values() };
  onTestFinished(forgetFolder);
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, null);
  const nothing = { skipped: [], refused: false, lackedRoom: false };
  // Each save reports one skipped file and leaves "c0ffee" unchecked. The list it slices is
  // declared further down, which works because the job runs only later.
  const saves = {
    copyIds: () => [],
    saveToDirectory: () => ({
      ...nothing,
      skipped: skipped.slice(0, 1),
      createdAtMs: 1,
      unchecked: [{ id: "c0ffee" }],
    }),
  };
  // The last entry becomes the recorded detail, "2: c0ffee: held". The next save leaves that id
  // unchecked, so it keeps "refused" and doesn't replace it with its own "partial".
  const skipped = ["Conversations/Trip.md: held", "c0ffee: held"];
  serve({ ...saves, mendAttachments: () => ({ ...nothing, skipped, refused: true }) });
  await saveToFolder(db);
  expect(folderState.lastError()).toBe("refused");

  // Without mendAttachments, the look at the older files stays pending after the words are saved.
  serve(saves);
  const first = saveToFolder(db);
  await expect.poll(() => worker.call.mock.lastCall?.flat()[0]).toBe("mendAttachments");
  await expect.poll(savingToFolder.getSnapshot).toBe(false);
  expect(folderState.lastError()).toBe("refused");
  // A call during a save shares it unless a change is missing from it. This note makes sure that
  // another save follows.
  await write();
  serve({ ...saves, mendAttachments: () => nothing });
  // The pending look has no answer of its own, so both calls can settle only if the later save
  // gets the worker without waiting for it. Its own look then finds nothing missing, which clears
  // the error.
  await Promise.all([first, saveToFolder(db)]);
  expect(folderState.lastError()).toBeNull();
});
