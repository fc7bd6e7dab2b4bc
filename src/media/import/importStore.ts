import type { IsCurrent } from "@/lib/generation";
import { fileUri } from "@/platform/files/addresses";
import type { FileSystem } from "@/platform/files/fileSystem";
import { fileSystem } from "@/platform/files/pageFiles";
import { isCodeUnavailable } from "@/platform/lazyCode";
import { removeAssetFiles, settleMarks, withStaging } from "../files/assetCommit";
import { assetDirectoryUri, payloadUri, RECEIPT, storageKeyOf } from "../files/assetPaths";
import {
  type ImportCandidate,
  type ImportFile,
  LocalImportFailure,
  STALE,
  type StaleOutcome,
  type StoredOutcome,
} from "./importOutcome";
import {
  candidateOf,
  IMPORT_STORES,
  type ImportReceipt,
  type ImportStoreConfiguration,
  MAX_RECEIPT_BYTES,
  parseReceipt,
} from "./receipts";

/** So many receipts are checked between two waits, which keeps each task of the page short. */
const RECEIPTS_AT_ONCE = 250;

export interface ImportStorage {
  /**
   * Clears up after a crash and learns what the store holds. A damaged directory is passed over: it may still hold
   * somebody's photo, so it stays, and nobody can repair it, so it must not keep all later imports out.
   */
  recover(): Promise<{ candidates: ImportCandidate[]; interrupted: boolean }>;
  /** Copies the file in, unless a known import holds the same bytes. Leaves nothing behind when it fails. */
  import(file: ImportFile, isCurrent: IsCurrent): Promise<StoredOutcome | StaleOutcome>;
}

/** For the imports whose caller never goes stale. */
export async function importWanted(storage: Pick<ImportStorage, "import">, file: ImportFile) {
  return ((await storage.import(file, () => true)) as StoredOutcome).candidate;
}

export function createLocalImportStorage(
  { folder, kind, maxBytes }: ImportStoreConfiguration,
  fs: FileSystem = fileSystem,
): ImportStorage {
  const known = new Map<string, ImportReceipt>();
  let lastRecovery: Promise<unknown> = Promise.resolve();

  /** Null for each that is damaged; for all when one can't be read at all, so ask for those again singly. */
  async function readReceipts(ids: readonly string[]): Promise<(ImportReceipt | null)[]> {
    const receiptUris = ids.map((id) => fileUri(assetDirectoryUri(folder, id), RECEIPT));
    const [texts, sizes] = await Promise.all([
      fs.readTexts(receiptUris, MAX_RECEIPT_BYTES),
      fs.sizes(ids.map((id) => payloadUri(folder, id))),
    ]).catch(() => [[], []]);
    return ids.map((id, index) => {
      const receipt = parseReceipt(folder, id, texts[index] ?? "");
      return receipt && receipt.size === sizes[index] ? receipt : null;
    });
  }

  /** A directory also looks damaged while an import or a removal that began after the listing works on it. */
  function readAgainAtRest(id: string): Promise<ImportReceipt | null> {
    return fs.withLock(storageKeyOf(folder, id), async () => (await readReceipts([id]))[0] ?? null);
  }

  async function recover() {
    const knownBefore = [...known.keys()];
    const { ids, interrupted } = await settleMarks(fs, folder);
    // Reading every receipt takes seconds in a large notebook, so each is read once.
    const unread = ids.filter((id) => !known.has(id));
    for (let at = 0; at < unread.length; at += RECEIPTS_AT_ONCE) {
      const batch = unread.slice(at, at + RECEIPTS_AT_ONCE);
      const receipts = await readReceipts(batch);
      for (const [index, id] of batch.entries()) {
        const receipt = receipts[index] ?? (await readAgainAtRest(id));
        if (receipt) known.set(id, receipt);
      }
    }
    const listed = new Set(ids);
    for (const id of knownBefore) if (!listed.has(id)) known.delete(id);
    return { candidates: [...known.values()].map((receipt) => candidateOf(folder, receipt)), interrupted };
  }

  async function findDuplicate(copyUri: string, size: number, fingerprint: string) {
    for (const receipt of [...known.values()]) {
      if (receipt.size !== size || receipt.fingerprint !== fingerprint) continue;
      // A payload that is being deleted can't be read, and is no duplicate.
      if (await fs.sameBytes(copyUri, payloadUri(folder, receipt.id)).catch(() => false)) return receipt;
    }
    return null;
  }

  function toDuplicate(existing: ImportReceipt, file: ImportFile, source: Blob): StoredOutcome {
    async function importAgain() {
      known.delete(existing.id);
      await removeAssetFiles(fs, folder, existing.id);
      return importWanted({ import: (_, isCurrent) => store(file, source, isCurrent) }, file);
    }
    return { status: "duplicate", candidate: { ...candidateOf(folder, existing), importAgain } };
  }

  async function store(file: ImportFile, source: Blob, isCurrent: IsCurrent) {
    const id = crypto.randomUUID();
    const outcome = await withStaging(fs, folder, id, async (staging): Promise<StoredOutcome | null> => {
      const { size, md5 } = await fs.copyWithDigest(source, staging.payloadUri);
      if (!isCurrent()) return null;
      if (size !== source.size) throw new LocalImportFailure("copy_failed");
      const existing = await findDuplicate(staging.payloadUri, size, md5);
      if (existing) return toDuplicate(existing, file, source);

      const { name: displayName, mimeType, metadata } = file;
      const fields = { displayName, mimeType, size, importedAt: Date.now(), fingerprint: md5, metadata };
      const text = JSON.stringify({ version: 1, kind, id, ...fields });
      const receipt = parseReceipt(folder, id, text);
      // The next recovery would take the import for a damaged one, and the folder copy would leave it out.
      if (!receipt) throw new LocalImportFailure("invalid_file");
      await fs.write(staging.receiptUri, text);
      if (!isCurrent()) return null;
      await staging.commit();
      known.set(id, receipt);
      return { status: "ready", candidate: candidateOf(folder, receipt) };
    });
    if (!outcome) return STALE;
    return isCurrent() ? outcome : { ...STALE, abandoned: outcome.candidate };
  }

  return {
    recover() {
      // One after another: the second would read all that the first is reading.
      const recovery = lastRecovery.then(recover).catch((cause) => {
        throw isCodeUnavailable(cause) ? cause : new LocalImportFailure("recovery_failed", { cause });
      });
      lastRecovery = recovery.catch(() => {});
      return recovery;
    },
    async import(file, isCurrent) {
      const source = await fs.read(file.uri).catch(() => null);
      if (!source) throw new LocalImportFailure("copy_failed");
      const { size } = source;
      if (size > maxBytes) throw new LocalImportFailure("too_large");
      if ((file.size ?? size) !== size) throw new LocalImportFailure("invalid_file");
      return store(file, source, isCurrent);
    },
  };
}

/** Each one starts without knowing any receipt. */
export const createLocalDocumentStorage = (): ImportStorage =>
  createLocalImportStorage(IMPORT_STORES.documents);
