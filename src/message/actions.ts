import { en } from "@/strings/tables/en";
import { calendarNewEventAvailable } from "./calendarEvent";
import { readIntegrationEnabled } from "./integrations";
import type { MessageViewModel } from "./messageViewModel";

/** In the order in which every list offers them. Each is also the key of its label. */
const ACTION_IDS = [
  "copy",
  "selectText",
  "reply",
  "continue",
  "merge",
  "undoReply",
  "undoContinuation",
  "undoCombine",
  "edit",
  "favorite",
  "unfavorite",
  "move",
  "pin",
  "unpin",
  "share",
  "calendar",
  "delete",
] as const;

export type MessageActionId = (typeof ACTION_IDS)[number];

export interface MessageAction {
  readonly action: MessageActionId;
  /** In English; menus show `strings[action]`. */
  readonly title: string;
  readonly destructive?: true;
}

export interface MessageMarkState {
  favorite: boolean;
  pin: boolean;
}

/** Whether own messages may offer to undo their reply or continuation, and their combination. */
export interface MessageUndoFlags {
  relations: boolean;
  merge: boolean;
}

export const NO_UNDO: MessageUndoFlags = { relations: false, merge: false };

export type ActionSubject = Pick<
  MessageViewModel,
  "isOwn" | "isDeleted" | "text" | "assets" | "relation" | "continuation" | "merge"
>;

const ACTIONS = ACTION_IDS.map(
  (action): MessageAction => ({
    action,
    title: en[action],
    ...(action === "delete" && { destructive: true }),
  }),
);

const sharedLists = new Map<string, readonly MessageAction[]>();

/** The actions that a message offers. Messages in the same situation get the very same list. */
export function getMessageActions(
  message: ActionSubject,
  canModify: boolean,
  canMove = false,
  canMerge = false,
  offersCalendar = calendarNewEventAvailable(),
  offersShare = true,
  marks?: MessageMarkState,
  undo = NO_UNDO,
): readonly MessageAction[] {
  const modifiable = canModify && message.isOwn && !message.isDeleted;
  const attachmentOnly = message.text === "" && Boolean(message.assets?.length);
  const offered: Record<MessageActionId, boolean> = {
    copy: !attachmentOnly,
    selectText: !attachmentOnly && !message.isDeleted,
    reply: canModify,
    continue: modifiable,
    merge: modifiable && canMerge,
    undoReply: modifiable && undo.relations && Boolean(message.relation),
    undoContinuation: modifiable && undo.relations && Boolean(message.continuation),
    undoCombine: modifiable && undo.merge && Boolean(message.merge),
    edit: modifiable,
    favorite: marks?.favorite === false,
    unfavorite: marks?.favorite === true,
    move: modifiable && canMove,
    pin: marks?.pin === false,
    unpin: marks?.pin === true,
    share: offersShare && !attachmentOnly,
    calendar: offersCalendar && !attachmentOnly,
    delete: modifiable,
  };
  const key = Object.values(offered).map(Number).join("");
  const list = sharedLists.get(key) ?? ACTIONS.filter(({ action }) => offered[action]);
  sharedLists.set(key, list);
  return list;
}

/** The same under the user's integration switches as they stand now, for code outside components. */
export function getUserMessageActions(
  message: ActionSubject,
  canModify: boolean,
  canMove = false,
  canMerge = false,
  marks?: MessageMarkState,
  undo?: MessageUndoFlags,
): readonly MessageAction[] {
  const calendar = readIntegrationEnabled("calendar") && calendarNewEventAvailable();
  const share = readIntegrationEnabled("share");
  return getMessageActions(message, canModify, canMove, canMerge, calendar, share, marks, undo);
}
