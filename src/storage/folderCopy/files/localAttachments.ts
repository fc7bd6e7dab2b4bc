import type { AttachmentSource } from "@/database/portable";
import { assetDirectoryUri, payloadUri, RECEIPT } from "@/media/files/assetPaths";
import { parseReceipt } from "@/media/import/receipts";
import { fileUri } from "@/platform/files/addresses";
import type { FileReader } from "@/platform/files/fileSystem";

/** An attachment's two files on this device. */
export interface LocalAttachment {
  payload: Blob;
  receipt: string;
}

/** Null unless the receipt is valid and the payload has its size: a damaged file must not replace a good one. */
export async function readLocalAttachment(
  files: FileReader,
  { kind, id }: AttachmentSource,
): Promise<LocalAttachment | null> {
  const receipt = (await (await files.read(fileUri(assetDirectoryUri(kind, id), RECEIPT)))?.text()) ?? "";
  const parsed = parseReceipt(kind, id, receipt);
  const payload = parsed && (await files.read(payloadUri(kind, id)));
  return parsed && payload?.size === parsed.size ? { payload, receipt } : null;
}
