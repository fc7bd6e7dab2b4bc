import { createSignal } from "@/lib/listen";
import type { Store } from "@/lib/store";
import type { PhotoLibraryItem } from "@/media/library/libraryReader";

type Items = readonly PhotoLibraryItem[];

const NOTHING: Items = [];

/** By conversation. They outlive the panel and the screen, and end with the page. */
const remembered = new Map<string, Items>();
const changes = createSignal();

export interface GallerySelection extends Store<Items> {
  /** Takes the item out, or adds it at the end while there are fewer than `limit`. */
  toggle(item: PhotoLibraryItem, limit: number): void;
  keepOnly(stays: (item: PhotoLibraryItem) => boolean): void;
}

/** What is selected under a key, in the order of selection. It isn't cut when the message's room shrinks. */
export function gallerySelection(key: string): GallerySelection {
  const getSnapshot = () => remembered.get(key) ?? NOTHING;

  function remember(items: Items) {
    if (items.length > 0) remembered.set(key, items);
    else remembered.delete(key);
    changes.emit();
  }

  return {
    getSnapshot,
    subscribe: changes.subscribe,
    toggle(item, limit) {
      const items = getSnapshot();
      const others = items.filter(({ id }) => id !== item.id);
      if (others.length < items.length) remember(others);
      else if (items.length < limit) remember([...items, item]);
    },
    keepOnly: (stays) => remember(getSnapshot().filter(stays)),
  };
}
