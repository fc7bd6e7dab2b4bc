import { holdFile, releaseFile } from "@/platform/files/pageFiles";
import type { Asset, AssetRepository } from "@/repositories/client";
import { validateDocument } from "../import/documentValidation";
import { createLocalDocumentStorage, importWanted } from "../import/importStore";
import { registerCandidate } from "../import/registerImport";
import { importSharedMedia, pickedMediaOf } from "../import/systemMedia";
import type { SharedFile } from "./classifyShared";

async function storeMedia({ content, name }: SharedFile) {
  const { uri, width, height, duration, mimeType } = await pickedMediaOf(content, name);
  const shared = { uri, name, mimeType: mimeType ?? "", size: content.size, width, height, duration };
  return importSharedMedia(shared).finally(() => releaseFile(uri));
}

/** As with a picked document the ending decides: every sender has its own names for the types. */
async function storeDocument({ content, name }: SharedFile) {
  const uri = holdFile(content, name);
  try {
    const file = validateDocument({ uri, name, size: content.size });
    return typeof file === "string" ? null : await importWanted(createLocalDocumentStorage(), file);
  } finally {
    releaseFile(uri);
  }
}

/** Stores and registers the file, outside the import lock. Null for one that the notebook doesn't take. */
export async function importSharedFile(
  file: SharedFile,
  assets: Pick<AssetRepository, "registerAsset" | "getAsset">,
): Promise<Asset | null> {
  const isDocument = file.kind === "file";
  const candidate = await (isDocument ? storeDocument(file) : storeMedia(file));
  return candidate && registerCandidate(assets, isDocument ? "documents" : "media", candidate);
}
