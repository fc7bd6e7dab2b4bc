import { MAX_MESSAGE_ASSETS } from "@/domain";
import { createSignal } from "@/lib/listen";
import { useStore } from "@/lib/useStore";
import type { Asset } from "@/repositories/client";

/** A registered asset that waits to be sent, with the caption it was given meanwhile. */
export type AttachmentTrayItem = Omit<Asset, "caption"> & {
  caption?: string | null;
  /** The tile that stood for the file until it was stored. */
  arrivalId?: string;
  /** The message that was to take it along. When that exists, the item has been sent. */
  sentWith?: string;
};

interface PendingEdit {
  /** From the tray, or a sent message's attachment. */
  item: AttachmentTrayItem;
  /** What the caption goes back to when the edit is discarded. */
  firstCaption: string;
}

type Items = readonly AttachmentTrayItem[];
type TrayPersistence = (conversationId: string, items: Items) => void;

const NO_ITEMS: Items = [];

const lists = new Map<string, Items>();
const pendingEdits = new Map<string, PendingEdit>();
const changes = createSignal();
let persist: TrayPersistence | null = null;

/** Replaces the one callback that runs at every change of a list. */
export function setAttachmentTrayPersistence(callback: TrayPersistence): void {
  persist = callback;
}

const get = (conversationId: string): Items => lists.get(conversationId) ?? NO_ITEMS;

const firstOfEachId = (items: Items): Items =>
  items.filter((item, index) => items.findIndex(({ id }) => id === item.id) === index);

function store(conversationId: string, items: Items): void {
  if (items.length > 0) lists.set(conversationId, items);
  else lists.delete(conversationId);
  changes.emit();
  persist?.(conversationId, get(conversationId));
}

/** What comes back out of a message belongs to none any more. */
const withoutMessage = ({ messageId, position, ...item }: AttachmentTrayItem): AttachmentTrayItem => item;

function add(conversationId: string, items: Items): number {
  const before = get(conversationId);
  const after = firstOfEachId([...before, ...items.map(withoutMessage)]).slice(0, MAX_MESSAGE_ASSETS);
  if (after.length > before.length) store(conversationId, after);
  return after.length - before.length;
}

function drop(conversationId: string, assetIds: readonly string[]): void {
  const before = get(conversationId);
  const after = before.filter(({ id }) => !assetIds.includes(id));
  if (after.length < before.length) store(conversationId, after);
}

function replace(conversationId: string, assetId: string, replacement: AttachmentTrayItem): void {
  const before = get(conversationId);
  if (!before.some(({ id }) => id === assetId)) return;
  store(conversationId, firstOfEachId(before.map((item) => (item.id === assetId ? replacement : item))));
}

/** The attachments that wait for each conversation's next message. A list keeps its identity until it changes. */
export const attachmentTray = {
  get,
  /** Appends what is new and fits, and says how many that were. */
  add,
  /** Whether `add` would leave none of these out. */
  hasRoomFor: (conversationId: string, items: Items): boolean =>
    firstOfEachId([...get(conversationId), ...items]).length <= MAX_MESSAGE_ASSETS,
  replace,
  remove: (conversationId: string, assetId: string): void => drop(conversationId, [assetId]),
  /** Items added while the send ran stay. */
  clearSent: drop,

  /** To call before the command that sends them, or a browser that dies right after it brings them back. */
  noteSend(conversationId: string, assetIds: readonly string[], messageId: string): void {
    const items = get(conversationId);
    if (!items.some(({ id }) => assetIds.includes(id))) return;
    store(
      conversationId,
      items.map((item) => (assetIds.includes(item.id) ? { ...item, sentWith: messageId } : item)),
    );
  },

  setCaption(conversationId: string, assetId: string, text: string): void {
    const caption = text || null;
    const edit = pendingEdits.get(conversationId);
    if (edit?.item.id === assetId) {
      pendingEdits.set(conversationId, { ...edit, item: { ...edit.item, caption } });
      changes.emit();
      if (edit.item.messageId) return;
    }
    const item = get(conversationId).find(({ id }) => id === assetId);
    if (item) replace(conversationId, assetId, { ...item, caption });
  },

  requestEdit(conversationId: string, item: AttachmentTrayItem): void {
    pendingEdits.set(conversationId, { item, firstCaption: item.caption ?? "" });
    changes.emit();
  },
  pendingEdit: (conversationId: string) => pendingEdits.get(conversationId) ?? null,
  clearEdit(conversationId: string): void {
    if (pendingEdits.delete(conversationId)) changes.emit();
  },
};

export interface ConversationTray {
  items: Items;
  add(items: Items): number;
  remove(assetId: string): void;
}

export function useAttachmentTray(conversationId: string): ConversationTray {
  return {
    items: useStore({ subscribe: changes.subscribe, getSnapshot: () => get(conversationId) }),
    add: (items) => add(conversationId, items),
    remove: (assetId) => drop(conversationId, [assetId]),
  };
}

export function usePendingEdit(conversationId: string): PendingEdit | null {
  return useStore({
    subscribe: changes.subscribe,
    getSnapshot: () => attachmentTray.pendingEdit(conversationId),
  });
}
