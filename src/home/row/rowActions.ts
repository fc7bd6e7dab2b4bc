/*
 * Defines the actions a conversation offers and builds their menu entries. The row's button and
 * the preview both take their list from here, and a choice comes back through the handler type.
 */
import { nativeMenuIcons } from "@/design/icons/menuIcons";
import type { MenuAction } from "@/design/menus/menuAction";
import type { ConversationRowVM } from "@/repositories/client";
import type { StringTable } from "@/strings/table";

/**
 * The ids also key the table in `useRowActions` and end its transition names, as in
 * `menu_toggle-pin`.
 */
export type ConversationAction =
  "rename" | "duplicate" | "share" | "tags" | "toggle-pin" | "toggle-archive" | "delete";

export type ConversationActionHandler = (conversation: ConversationRowVM, action: ConversationAction) => void;

/** What can be done to a conversation from its row, in the menu's order. */
export function rowActions(
  { pinned, archived }: ConversationRowVM,
  strings: StringTable,
): (MenuAction & { id: ConversationAction })[] {
  // Being pinned or archived changes a title, never an id or the number of entries, from which the
  // preview works out its menu's height.
  return [
    { id: "rename", title: strings.rename, image: nativeMenuIcons.rename },
    { id: "duplicate", title: strings.duplicate, image: nativeMenuIcons.duplicate },
    { id: "share", title: strings.share, image: nativeMenuIcons.share },
    { id: "tags", title: strings.tagsTitle, image: nativeMenuIcons.tag },
    { id: "toggle-pin", title: pinned ? strings.unpin : strings.pin, image: nativeMenuIcons.pin },
    {
      id: "toggle-archive",
      title: archived ? strings.unarchive : strings.archive,
      image: nativeMenuIcons.archive,
    },
    { id: "delete", title: strings.delete, image: nativeMenuIcons.delete, attributes: { destructive: true } },
  ];
}
