/*
 * Checks how a message's menu is nested and ordered, by flattening the entries to their ids and
 * comparing one string per set of actions.
 */
import { expect, test } from "vitest";
import type { MenuAction } from "@/design/menus/menuAction";
import { MESSAGE_ACTIONS, type MessageActionId } from "@/message/actions";
import { en } from "@/strings/tables/en";
import { menuEntries } from "./menuEntries";

function outline(entries: readonly MenuAction[]): string {
  // The children of an entry follow its id in brackets, at whatever depth.
  return entries.map(({ id, subactions }) => (subactions ? `${id}(${outline(subactions)})` : id)).join(" ");
}

test.each<[MessageActionId[], string]>([
  [["reply"], "group-reply-single(reply)"],
  [
    ["copy", "reply", "merge", "undoReply", "edit", "pin", "share", "delete"],
    "row-header(copy delete) group-undoReply-undo(undoReply) menu-write(group-reply-menu-write(reply edit)) " +
      "menu-organise(group-merge-menu-organise(merge pin)) group-share-single(share)",
  ],
])("the menu of %j", (ids, expected) => {
  // Filtering the full list keeps that list's order, so the order of the ids in a case has no
  // effect.
  const actions = MESSAGE_ACTIONS.filter(({ action }) => ids.includes(action));
  expect(outline(menuEntries(actions, en))).toBe(expected);
});
