// The earlier layout of a copy. It is read, and removed by the first whole save, but never written. Its
// directories have names that any person's folder may have too, so each file must show that it is ours.
import {
  type AttachmentSource,
  PORTABLE_TABLES,
  type PortableSnapshot,
  SNAPSHOT_FORMAT,
} from "@/database/portable";
import { ASSET_SOURCES, isAssetId, PAYLOAD, RECEIPT } from "@/media/files/assetPaths";
import { parseReceipt } from "@/media/import/receipts";
import type { FolderAdapter } from "../adapters/folderAdapter";
import { fieldsOf, isAttachmentSource, keyOf } from "./layout";
import { readState } from "./state";

const SNAPSHOTS = "snapshots";
const FILES = "files";

const recordPath = (generation: string) => `${generation}/COMPLETE.json`;
const snapshotPath = (generation: string) => `${generation}/snapshot.json`;

export const legacyFiles = (source: AttachmentSource) => ({
  path: `${FILES}/${keyOf(source)}/${PAYLOAD}`,
  receipt: `${FILES}/${keyOf(source)}/${RECEIPT}`,
});

async function readRecord(folder: FolderAdapter, generation: string) {
  const record = fieldsOf(await folder.readText(recordPath(generation)));
  return record.version === 1 && typeof record.snapshotLength === "number" ? record : null;
}

/** The directories of our generations, whole or not, the newest first. */
export async function legacyGenerations(folder: FolderAdapter): Promise<string[]> {
  const names = (await folder.list(SNAPSHOTS)).filter((name) => /^g\d{6}$/.test(name));
  const ours: string[] = [];
  for (const generation of names.map((name) => `${SNAPSHOTS}/${name}`)) {
    const isOurs =
      (await readRecord(folder, generation)) ||
      (await folder.readText(snapshotPath(generation)))?.slice(0, 100).includes(`"${SNAPSHOT_FORMAT}"`);
    if (isOurs) ours.push(generation);
  }
  return ours.sort().reverse();
}

/** The snapshot of the newest generation that agrees with its completion record. */
export async function loadLegacyGeneration(
  folder: FolderAdapter,
): Promise<{ snapshot: PortableSnapshot; isNewest: boolean } | null> {
  const generations = await legacyGenerations(folder);
  for (const generation of generations) {
    const record = await readRecord(folder, generation);
    const state = record && (await readState(folder, snapshotPath(generation)));
    if (!record || !state || state.text.length !== record.snapshotLength) continue;
    const { attachments } = record;
    if (!Array.isArray(attachments) || !attachments.every(isAttachmentSource)) throw new Error("unsafe path");
    const counts = Object(record.counts);
    const { snapshot } = state;
    if (PORTABLE_TABLES.every((table) => (counts[table] ?? 0) === snapshot.tables[table].length))
      return { snapshot, isNewest: generation === generations[0] };
  }
  return null;
}

/** What belongs to these generations, each file before its directory and the generations themselves last. */
export async function legacyEntries(folder: FolderAdapter, generations: string[]): Promise<string[]> {
  const entries: string[] = [];
  for (const kind of ASSET_SOURCES) {
    const before = entries.length;
    for (const id of (await folder.list(`${FILES}/${kind}`)).filter(isAssetId)) {
      const { path, receipt } = legacyFiles({ kind, id });
      if (parseReceipt(kind, id, (await folder.readText(receipt)) ?? ""))
        entries.push(path, receipt, `${FILES}/${kind}/${id}`);
    }
    if (entries.length > before) entries.push(`${FILES}/${kind}`);
  }
  if (entries.length > 0) entries.push(FILES);
  if (/\bg\d{6}\b/.test((await folder.readText("CURRENT.json")) ?? "")) entries.push("CURRENT.json");
  if ((await folder.readText("LEIA-ME.md"))?.includes("Orvelline")) entries.push("LEIA-ME.md");
  for (const generation of generations)
    entries.push(snapshotPath(generation), recordPath(generation), generation);
  return [...entries, SNAPSHOTS];
}
