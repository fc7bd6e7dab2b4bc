import { createSignal } from "@/lib/listen";
import { Storage } from "@/platform/storage/keyValue";

/** The heights that a conversation's header and dock had, and the safe area's top under which they had them. */
export interface MeasuredGeometry {
  header: number;
  dock: number;
  inset: number;
}

const known = new Map<string, MeasuredGeometry>();
const changes = createSignal();
const keyOf = (conversationId: string) => `orvelline.chat.geometry.${conversationId}`;

/** Calls the listener when `readMeasuredGeometry` may answer differently. */
export const onMeasuredGeometry = changes.subscribe;

function readStored(conversationId: string): MeasuredGeometry | undefined {
  try {
    const { header, dock, inset } = JSON.parse(Storage.getItemSync(keyOf(conversationId)) ?? "{}");
    return Number.isFinite(header) && Number.isFinite(dock) ? { header, dock, inset } : undefined;
  } catch {
    return undefined;
  }
}

/** What was last measured, if that was under the same inset. */
export function readMeasuredGeometry(conversationId: string, inset: number): MeasuredGeometry | undefined {
  const geometry = known.get(conversationId) ?? readStored(conversationId);
  if (geometry?.inset !== inset) return undefined;
  known.set(conversationId, geometry);
  return geometry;
}

/** Writes to the store only what has changed. */
export function rememberMeasuredGeometry(conversationId: string, geometry: MeasuredGeometry): void {
  const { header, dock, inset } = geometry;
  const before = known.get(conversationId);
  known.set(conversationId, geometry);
  if (before?.header === header && before.dock === dock && before.inset === inset) return;
  changes.emit();
  try {
    Storage.setItemSync(keyOf(conversationId), JSON.stringify({ header, dock, inset }));
  } catch {
    // The next opening measures anew.
  }
}
