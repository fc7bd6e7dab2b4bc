import type { MenuIconRole } from "@/design/icons/menuIcons";
import { calendarNewEventAvailable } from "./calendarEvent";
import { readIntegrationEnabled } from "./integrations";
import type { MessageViewModel } from "./messageViewModel";

export interface MessageMarkState {
  favorite: boolean;
  pin: boolean;
}

/** What the place in which a message is shown allows. */
export interface MessageAbilities {
  /** The conversation is open for writing. Moving and combining need it too. */
  canModify: boolean;
  canMove: boolean;
  canMerge: boolean;
}

/** The user's switches for what leaves the app. */
export interface Integrations {
  share: boolean;
  calendar: boolean;
}

export type ActionSubject = Pick<
  MessageViewModel,
  "isOwn" | "isDeleted" | "text" | "assets" | "relation" | "continuation" | "merge"
>;

interface Situation extends MessageAbilities, Integrations {
  message: ActionSubject;
  marks: MessageMarkState | undefined;
  /** The user's own, not deleted, in a conversation that is open for writing. */
  modifiable: boolean;
  hasText: boolean;
}

export type ActionGroup = "everyday" | "undo" | "write" | "organise" | "share";

interface ActionRule {
  group: ActionGroup;
  icon: MenuIconRole;
  /** Writing goes on after it; the others lead to a surface of their own. */
  keepsKeyboard?: true;
  destructive?: true;
  offered(situation: Situation): unknown;
}

/** In the order in which every list offers them. Each key is also that of the action's label. */
const RULES = {
  copy: { group: "everyday", icon: "copy", keepsKeyboard: true, offered: (s) => s.hasText },
  selectText: {
    group: "everyday",
    icon: "selectText",
    keepsKeyboard: true,
    offered: (s) => s.hasText && !s.message.isDeleted,
  },
  reply: { group: "write", icon: "reply", keepsKeyboard: true, offered: (s) => s.canModify },
  continue: { group: "write", icon: "continue", keepsKeyboard: true, offered: (s) => s.modifiable },
  merge: { group: "organise", icon: "merge", offered: (s) => s.modifiable && s.canMerge },
  undoReply: {
    group: "undo",
    icon: "undoReply",
    keepsKeyboard: true,
    offered: (s) => s.modifiable && s.message.relation,
  },
  undoContinuation: {
    group: "undo",
    icon: "undoContinuation",
    keepsKeyboard: true,
    offered: (s) => s.modifiable && s.message.continuation,
  },
  undoCombine: {
    group: "undo",
    icon: "undoCombine",
    offered: (s) => s.modifiable && s.message.merge && !s.message.merge.originalsGone,
  },
  edit: { group: "write", icon: "rename", keepsKeyboard: true, offered: (s) => s.modifiable },
  favorite: {
    group: "organise",
    icon: "favorite",
    keepsKeyboard: true,
    offered: (s) => s.marks?.favorite === false,
  },
  unfavorite: {
    group: "organise",
    icon: "unfavorite",
    keepsKeyboard: true,
    offered: (s) => s.marks?.favorite,
  },
  move: { group: "organise", icon: "move", offered: (s) => s.modifiable && s.canMove },
  pin: { group: "organise", icon: "pin", keepsKeyboard: true, offered: (s) => s.marks?.pin === false },
  unpin: { group: "organise", icon: "unpin", keepsKeyboard: true, offered: (s) => s.marks?.pin },
  share: { group: "share", icon: "share", offered: (s) => s.share && s.hasText },
  calendar: { group: "share", icon: "addToCalendar", offered: (s) => s.calendar && s.hasText },
  delete: { group: "everyday", icon: "delete", destructive: true, offered: (s) => s.modifiable },
} satisfies Record<string, ActionRule>;

export type MessageActionId = keyof typeof RULES;

export interface MessageAction extends Readonly<ActionRule> {
  /** Menus show `strings[action]`. */
  readonly action: MessageActionId;
}

export const MESSAGE_ACTIONS: readonly MessageAction[] = Object.entries(RULES).map(([action, rule]) => ({
  action: action as MessageActionId,
  ...rule,
}));

export function actionKeepsKeyboard(action: MessageActionId): boolean {
  return "keepsKeyboard" in RULES[action];
}

const sharedLists = new Map<string, readonly MessageAction[]>();

/** The actions that a message offers. Messages in the same situation get the very same list. */
export function getMessageActions(
  message: ActionSubject,
  abilities: MessageAbilities,
  marks: MessageMarkState | undefined,
  integrations: Integrations,
): readonly MessageAction[] {
  const situation: Situation = {
    ...abilities,
    ...integrations,
    message,
    marks,
    modifiable: abilities.canModify && message.isOwn && !message.isDeleted,
    hasText: message.text.trim() !== "",
  };
  const offered = MESSAGE_ACTIONS.filter((rule) => rule.offered(situation));
  const key = offered.map(({ action }) => action).join();
  const list = sharedLists.get(key) ?? offered;
  sharedLists.set(key, list);
  return list;
}

/** The same under the user's integration switches as they stand now, for code outside components. */
export function getUserMessageActions(
  message: ActionSubject,
  abilities: MessageAbilities,
  marks?: MessageMarkState,
): readonly MessageAction[] {
  return getMessageActions(message, abilities, marks, {
    calendar: readIntegrationEnabled("calendar") && calendarNewEventAvailable(),
    share: readIntegrationEnabled("share"),
  });
}
