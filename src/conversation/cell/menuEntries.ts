/*
 * Sorts a flat list of message actions into the nested entries of a native menu. Rows are picked
 * by group and keep the order in which the actions came. A group without actions leaves no entry,
 * so an empty list gives an empty menu.
 */
import { type MenuIconRole, nativeMenuIcons } from "@/design/icons/menuIcons";
import type { MenuAction } from "@/design/menus/menuAction";
import type { ActionGroup, MessageAction } from "@/message/actions";
import type { StringKey, StringTable } from "@/strings/table";

/**
 * The order here is the order in the menu.
 */
const SUBMENUS: readonly { group: ActionGroup; title: StringKey; icon: MenuIconRole }[] = [
  { group: "write", title: "menuGroupWrite", icon: "rename" },
  { group: "organise", title: "menuGroupOrganise", icon: "move" },
  { group: "share", title: "menuGroupShare", icon: "share" },
];

function inline(id: string, subactions: MenuAction[]): MenuAction {
  return { id, title: "", displayInline: true, subactions };
}

/** A message's menu: everyday rows, undo rows, then three groups, of which one with a single action is a plain row. */
export function menuEntries(actions: readonly MessageAction[], strings: StringTable): MenuAction[] {
  // An action whose group is neither everyday, undo nor listed in SUBMENUS gets no row.
  const rowsOf = (wanted: ActionGroup) =>
    actions
      .filter(({ group }) => group === wanted)
      .map(({ action, icon, destructive }) => ({
        id: action,
        title: strings[action],
        image: nativeMenuIcons[icon],
        ...(destructive && { attributes: { destructive } }),
      }));

  const entries: MenuAction[] = [];
  const everyday = rowsOf("everyday");
  if (everyday[0]) entries.push(inline("row-header", everyday));
  const undo = rowsOf("undo");
  if (undo[0]) entries.push(inline(`group-${undo[0].id}-undo`, undo));
  for (const { group, title, icon } of SUBMENUS) {
    const rows = rowsOf(group);
    if (!rows[0]) continue;
    const id = `menu-${group}`;
    // The id carries the first row's action: reply alone gives "group-reply-single", while reply
    // and edit give "group-reply-menu-write" inside "menu-write".
    const section = inline(`group-${rows[0].id}-${rows[1] ? id : "single"}`, rows);
    const titled = { id, title: strings[title], image: nativeMenuIcons[icon], subactions: [section] };
    entries.push(rows[1] ? titled : section);
  }
  return entries;
}
