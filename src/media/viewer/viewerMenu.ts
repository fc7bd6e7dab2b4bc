/*
 * Builds the viewer's menus in two steps: `viewerMenu` or `fileMenu` picks ids by flags, then
 * `menuAction` turns an id into a titled entry with a native icon. Both draw on one table, which
 * fixes the order of the ids and ties each to its title and icon.
 */
import { type MenuIconRole, nativeMenuIcons } from "@/design/icons/menuIcons";
import type { MenuAction } from "@/design/menus/menuAction";
import type { MessageAction } from "@/message/actions";
import type { Asset } from "@/repositories/client";
import type { StringKey, StringTable } from "@/strings/table";

/**
 * `chosen` filters these keys in the order written here, so moving a line moves its entry in the
 * menus. The title's string key may differ from the id, as it does for `exportText`.
 */
const ENTRIES = {
  viewerCaption: ["viewerCaption", "rename"],
  pin: ["pin", "pin"],
  unpin: ["unpin", "unpin"],
  move: ["move", "move"],
  setBackground: ["setBackground", "photos"],
  goToMessage: ["goToMessage", "openIn"],
  gallery: ["gallery", "photos"],
  exportText: ["documentExportMarkdown", "download"],
  fileOpenIn: ["fileOpenIn", "openIn"],
  saveToFiles: ["saveToFiles", "folder"],
} satisfies Record<string, [StringKey, MenuIconRole]>;

export type ViewerMenuId = keyof typeof ENTRIES;

export const offers = (items: readonly MessageAction[], action: MessageAction["action"]): boolean =>
  items.some((item) => item.action === action);

/**
 * The order of the flags passed in has no effect, and an id left out counts as not offered.
 */
const chosen = (offered: Partial<Record<ViewerMenuId, boolean>>) =>
  (Object.keys(ENTRIES) as ViewerMenuId[]).filter((id) => offered[id]);

/** The menu of a photo or video, from its message's actions and the viewer's own. */
export function viewerMenu(
  items: readonly MessageAction[],
  own: { caption: boolean; background: boolean; gallery: boolean },
): ViewerMenuId[] {
  return chosen({
    viewerCaption: own.caption && offers(items, "edit"),
    pin: offers(items, "pin"),
    unpin: offers(items, "unpin"),
    move: offers(items, "move"),
    setBackground: own.background,
    goToMessage: true,
    gallery: own.gallery,
  });
}

export function fileMenu(exportText: boolean): ViewerMenuId[] {
  return chosen({ exportText, fileOpenIn: true, saveToFiles: true });
}

export function menuAction(id: ViewerMenuId, strings: StringTable): MenuAction {
  const [title, icon] = ENTRIES[id];
  return { id, title: strings[title], image: nativeMenuIcons[icon] };
}

export function photoEditable(asset: Asset, allowed: boolean): boolean {
  // A missing or zero width or height rules an image out, just as a refused permission does.
  return allowed && asset.kind === "image" && Boolean(asset.width && asset.height);
}

export function canBeBackground(asset: Asset): boolean {
  return asset.kind === "image" && asset.mimeType !== "image/gif";
}
