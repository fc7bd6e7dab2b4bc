/*
 * Runs the media and the document import adapters against a fake disk and checks the outcome that
 * each ending gives. `media` builds an adapter in which everything works, and a test replaces just
 * the dependency it is about. The disk is shared by the tests and emptied before each of them.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { fakeDisk, holdFile } from "@/platform/fakes/pageFiles";
import { createDocumentImportAdapter } from "./documentImport";
import { createLocalDocumentStorage, createLocalImportStorage } from "./importStore";
import { type ChosenMedia, createMediaImportAdapter, type MediaImportDependencies } from "./mediaImport";
import { IMPORT_STORES } from "./receipts";

// Vitest hoists this call above the imports, so the adapters already load with the fake disk in
// place of the page's files.
vi.mock("@/platform/files/pageFiles", () => import("@/platform/fakes/pageFiles"));

beforeEach(() => fakeDisk.clear());

const always = () => true;
/**
 * Without a code the error carries `code: undefined`, which stands for a failure that the adapter
 * has no special answer for.
 */
const failing = (code?: string) => () => Promise.reject(Object.assign(new Error(), { code }));

/**
 * The file is held only when `resolve` is called, so a shot made while a test table is built puts
 * nothing on the disk yet. `shot("a")` is named "a.png" and has one byte.
 */
function shot(content: string, name = `${content}.png`): ChosenMedia {
  const resolve = async () => ({
    uri: holdFile(new Blob([content]), name),
    fileName: name,
    width: 4,
    height: 3,
  });
  return { name, resolve };
}

function media(device: Partial<MediaImportDependencies> = {}) {
  return createMediaImportAdapter({
    available: always,
    cameraPermission: async () => ({ granted: true, canAskAgain: true }),
    pick: async () => [shot("a")],
    storage: createLocalImportStorage(IMPORT_STORES.media),
    ...device,
  });
}

const refusal = (canAskAgain: boolean) => async () => ({ granted: false, canAskAgain });

// A refused permission has two outcomes, split by `canAskAgain`. A picker that fails has two as
// well: the error code E_MISSING_PERMISSION counts as a denied permission, an error without a code
// as a missing provider.
test.each<[string, Partial<MediaImportDependencies>]>([
  ["unavailable", { available: () => false }],
  ["permission_denied", { cameraPermission: refusal(true) }],
  ["permission_blocked", { cameraPermission: refusal(false) }],
  ["permission_denied", { pick: failing("E_MISSING_PERMISSION") }],
  ["provider_unavailable", { pick: failing() }],
])("the camera answers %s", async (code, device) => {
  expect(await media(device).select("camera", true)).toBe(code);
});

test("the picker opens inside the tap", () => {
  const pick = vi.fn(async () => []);
  // The promise is deliberately not awaited: `pick` must have run before `select` returns, because
  // a browser opens a picker only during the tap itself.
  void media({ pick }).select("photos", true);
  expect(pick).toHaveBeenCalledWith("photos", true);
});

test.each<[string, object, ChosenMedia]>([
  ["a new one", { status: "ready" }, shot("b")],
  ["one that is stored", { status: "duplicate" }, shot("a")],
  ["a text", { status: "error", code: "unsupported_type" }, shot("a", "a.txt")],
  ["one that is gone", { status: "error", code: "provider_unavailable" }, { name: "", resolve: failing() }],
  ["one without room", { status: "error", code: "copy_failed", diskFull: true }, shot("c".repeat(5000))],
])("of photos, %s ends in %j", async (_, outcome, chosen) => {
  const { importFile } = media();
  await importFile(shot("a"), always);
  // The limit is set after the first import, so "a" is stored in any case. Of the later files, "b"
  // with its single byte still fits, while the 5,000 bytes of the last row don't.
  fakeDisk.capacity = 2000;
  expect(await importFile(chosen, always)).toMatchObject(outcome);
});

test("a camera takes no videos", async () => {
  // The picker hands over a video although `select` was called with "camera", so the refusal has
  // to come from `importFile`.
  const resolve = async () => ({ ...(await shot("a", "a.mp4").resolve()), type: "video" as const });
  const { select, importFile } = media({ pick: async () => [{ name: "a.mp4", resolve }] });
  const [film] = (await select("camera", false)) as [ChosenMedia];
  expect(await importFile(film, always)).toEqual({ status: "error", code: "unsupported_type" });
});

test.each([
  ["a.txt", { status: "ready" }],
  ["a.exe", { status: "error", code: "unsupported_type" }],
])("the document %s ends in %j", async (name, outcome) => {
  // No type is declared, so the extension alone decides: "txt" gives text/plain, "exe" gives
  // nothing.
  const hold = () => ({ uri: holdFile(new Blob(["words"]), name), name });
  const adapter = createDocumentImportAdapter({
    available: always,
    pick: async () => [],
    storage: createLocalDocumentStorage(),
  });
  expect(await adapter.importFile({ name, hold }, always)).toMatchObject(outcome);
});
