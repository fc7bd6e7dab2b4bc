import { beforeEach, expect, test, vi } from "vitest";
import { fakeDisk, holdFile } from "@/platform/fakes/pageFiles";
import { createDocumentImportAdapter } from "./documentImport";
import type { MediaResolver } from "./importOutcome";
import { createLocalDocumentStorage, createLocalImportStorage } from "./importStore";
import { createMediaImportAdapter, type MediaImportDependencies } from "./mediaImport";
import { IMPORT_STORES } from "./receipts";

vi.mock("@/platform/files/pageFiles", () => import("@/platform/fakes/pageFiles"));

beforeEach(() => fakeDisk.clear());

const always = () => true;
const failing = (code?: string) => () => Promise.reject(Object.assign(new Error(), { code }));
const picking =
  (...assets: MediaResolver[]) =>
  async () => ({ canceled: false, assets });

function shot(content: string, fileName = `${content}.png`): MediaResolver {
  return async () => ({ uri: holdFile(new Blob([content]), fileName), fileName, width: 4, height: 3 });
}

function media(device: Partial<MediaImportDependencies> = {}) {
  return createMediaImportAdapter({
    available: always,
    cameraPermission: async () => ({ granted: true, canAskAgain: true }),
    pick: picking(shot("a")),
    pending: async () => null,
    storage: createLocalImportStorage(IMPORT_STORES.media),
    ...device,
  });
}

function documents(name: string) {
  const assets = [{ uri: holdFile(new Blob(["words"]), name), name }];
  const pick = async () => ({ canceled: false, assets });
  return createDocumentImportAdapter({ available: always, pick, storage: createLocalDocumentStorage() });
}

const refusal = (canAskAgain: boolean) => async () => ({ granted: false, canAskAgain });

test.each<[string, Partial<MediaImportDependencies>]>([
  ["unavailable", { available: () => false }],
  ["permission_denied", { cameraPermission: refusal(true) }],
  ["permission_blocked", { cameraPermission: refusal(false) }],
  ["permission_denied", { pick: failing("E_MISSING_PERMISSION") }],
  ["provider_unavailable", { pick: failing() }],
  ["invalid_file", { pick: picking() }],
  ["unsupported_type", { pick: picking(async () => ({ ...(await shot("a", "a.mp4")()), type: "video" })) }],
  ["recovery_failed", { storage: { recover: failing(), import: failing() } }],
])("the camera ends in %s", async (code, device) => {
  expect(await media(device).select("camera", always)).toEqual({ status: "error", code });
});

test("a full disk says so", async () => {
  fakeDisk.capacity = 10;
  expect(await media().select("photos", always)).toEqual({
    status: "error",
    code: "copy_failed",
    diskFull: true,
  });
});

test("the picker opens inside the tap, and what fits is imported", async () => {
  const pick = vi.fn(picking(shot("a"), shot("b"), shot("c")));
  const outcome = media({ pick }).select("photos", always, undefined, 2);
  expect(pick).toHaveBeenCalledWith("photos", true);
  const candidates = [{ displayName: "a.png" }, { displayName: "b.png" }];
  expect(await outcome).toMatchObject({ status: "ready", candidates, leftOut: 1 });
});

test("a list is ready when any of it is new, and ends at its first failure", async () => {
  const { importAssets } = media();
  for (const count of [0, 11])
    expect(await importAssets(Array(count).fill(shot("a")), always)).toMatchObject({ code: "invalid_file" });
  expect(await importAssets([shot("a"), failing(), shot("b")], always)).toEqual({
    status: "error",
    code: "provider_unavailable",
    abandoned: [expect.objectContaining({ displayName: "a.png" })],
  });
  expect(await importAssets([shot("a"), shot("words", "a.txt")], always)).toMatchObject({
    code: "unsupported_type",
    fileName: "a.txt",
  });
  expect(await importAssets([shot("b"), shot("a")], always)).toMatchObject({ status: "ready" });
  expect(await importAssets([shot("a"), shot("b")], always)).toMatchObject({
    status: "duplicate",
    candidates: [{}, {}],
  });
});

test("while a picker is open another is busy and a recovery waits", async () => {
  let close = () => {};
  let isCurrent = true;
  const pick = () =>
    new Promise<{ canceled: boolean }>((resolve) => {
      close = () => resolve({ canceled: true });
    });
  const first = media({ pick }).select("photos", () => isCurrent);
  const recovered = vi.fn();
  const recovery = documents("a.txt").recover().then(recovered);
  expect(await documents("a.txt").select(always)).toEqual({ status: "busy" });
  expect(await media().select("photos", always)).toEqual({ status: "busy" });
  expect(recovered).not.toHaveBeenCalled();
  isCurrent = false;
  close();
  expect(await first).toEqual({ status: "stale" });
  await recovery;
  expect(await documents("a.txt").select(always)).toMatchObject({ status: "ready" });
  expect(await documents("a.exe").select(always)).toEqual({ status: "error", code: "unsupported_type" });
});
