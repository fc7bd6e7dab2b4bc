import { type MenuIconRole, nativeMenuIcons } from "@/design/icons/menuIcons";
import type { MenuAction } from "@/design/menus/menuAction";
import type { MessageAction, MessageActionId } from "@/message/actions";
import type { StringKey, StringTable } from "@/strings/table";

interface Group {
  id: string;
  title: StringKey;
  icon: MenuIconRole;
  members: readonly MessageActionId[];
}

const EVERYDAY: readonly MessageActionId[] = ["copy", "selectText", "delete"];
const UNDO: readonly MessageActionId[] = ["undoReply", "undoContinuation", "undoCombine"];
const GROUPS: readonly Group[] = [
  { id: "menu-write", title: "menuGroupWrite", icon: "rename", members: ["reply", "continue", "edit"] },
  {
    id: "menu-organise",
    title: "menuGroupOrganise",
    icon: "move",
    members: ["favorite", "unfavorite", "pin", "unpin", "merge", "move"],
  },
  { id: "menu-share", title: "menuGroupShare", icon: "share", members: ["share", "calendar"] },
];

function iconRole(action: MessageActionId): MenuIconRole {
  if (action === "edit") return "rename";
  return action === "calendar" ? "addToCalendar" : action;
}

function inline(id: string, subactions: MenuAction[]): MenuAction {
  return { id, title: "", displayInline: true, subactions };
}

/** A message's menu: everyday rows, undo rows, then three groups, of which one with a single action is a plain row. */
export function menuEntries(actions: readonly MessageAction[], strings: StringTable): MenuAction[] {
  const rowsOf = (members: readonly MessageActionId[]) =>
    actions
      .filter(({ action }) => members.includes(action))
      .map(({ action, destructive }) => ({
        id: action,
        title: strings[action],
        image: nativeMenuIcons[iconRole(action)],
        ...(destructive && { attributes: { destructive } }),
      }));

  const entries: MenuAction[] = [];
  const everyday = rowsOf(EVERYDAY);
  if (everyday[0]) entries.push(inline("row-header", everyday));
  const undo = rowsOf(UNDO);
  if (undo[0]) entries.push(inline(`group-${undo[0].id}-undo`, undo));
  for (const { id, title, icon, members } of GROUPS) {
    const rows = rowsOf(members);
    if (!rows[0]) continue;
    const section = inline(`group-${rows[0].id}-${rows[1] ? id : "single"}`, rows);
    const titled = { id, title: strings[title], image: nativeMenuIcons[icon], subactions: [section] };
    entries.push(rows[1] ? titled : section);
  }
  return entries;
}
