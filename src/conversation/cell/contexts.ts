import { createContext, useContext } from "react";
import { createStore, type Store } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import type { MessageAbilities, MessageActionId, MessageMarkState } from "@/message/actions";
import type { MentionTarget } from "@/message/MarkedText";
import type { MessageViewModel } from "@/message/messageViewModel";
import type { Rect } from "@/platform/window";
import type { RelationType } from "@/repositories/client";

// Every cell reads these, so a provider keeps its value's identity for as long as nothing in it changes.

/** What a screen lets its messages do, and where their controls lead. */
export interface MessageActionsHost {
  abilities: MessageAbilities;
  run(message: MessageViewModel, action: MessageActionId): void;
  /** Lists the message's actions in a sheet. */
  openSheet(message: MessageViewModel): void;
  openOrigin(targetMessageId: string, relation: RelationType): void;
  openReplies(messageId: string): void;
  openThought(messageId: string): void;
  openProvenance(destinationMessageId: string): void;
}

/** Without a host a message is read-only. */
export const MessageActionsContext = createContext<MessageActionsHost | null>(null);

export interface MessageMarks {
  favorites: ReadonlySet<string>;
  pins: ReadonlySet<string>;
}

const NO_MARKS = createStore<MessageMarks | null>(null);

/** A store, so that a new mark redraws only the message that got it. */
export const MessageMarksContext = createContext<Store<MessageMarks | null>>(NO_MARKS);

/** Absent where no screen provides marks; no favourite or pin action is offered then. */
export function useMessageMarkState(messageId: string): MessageMarkState | undefined {
  const marks = useContext(MessageMarksContext);
  const favorite = useStore(marks, (all) => all?.favorites.has(messageId));
  const pin = useStore(marks, (all) => all?.pins.has(messageId) === true);
  return favorite === undefined ? undefined : { favorite, pin };
}

/** Provided by a list that glides to its new rows. Only its presence counts: a new message then rises from below. */
export const ArrivalCompensationContext = createContext<object | null>(null);

/** Called when a body is about to fold (`collapsed`) or unfold. */
export const MessageBodyToggleContext = createContext<(messageId: string, collapsed: boolean) => void>(
  () => {},
);

export const MentionOpenContext = createContext<((target: MentionTarget) => void) | null>(null);

export function useMentionOpen() {
  return useContext(MentionOpenContext);
}

export type MenuReleaseReason = "drag" | "touch" | "action" | "inactive" | "unmount";

export type TimelineProbe = () => {
  offsetY: number;
  contentHeight: number;
  viewportHeight: number;
  following: boolean;
  anchor: string;
};

/** What the message menus in a screen report to it. */
export interface MessageMenuSession {
  onMenuOpen(measureAnchor?: () => Rect | null): void;
  onMenuClose(): void;
  onMenuAction(action: MessageActionId): void;
  /** The keyboard space held for a menu may go. */
  release(reason: MenuReleaseReason): void;
  isMenuOpen(): boolean;
  registerTimelineProbe(probe: TimelineProbe | null): void;
}

export const MessageMenuSessionContext = createContext<MessageMenuSession>({
  onMenuOpen() {},
  onMenuClose() {},
  onMenuAction() {},
  release() {},
  isMenuOpen: () => false,
  registerTimelineProbe() {},
});

/** One source to light up inside a combined message. */
export interface MergeHighlight {
  messageId: string;
  /** The texts of all sources in order; the empty text for one that isn't available. */
  sources: readonly string[];
  index: number;
}

export const MergeHighlightContext = createContext<MergeHighlight | null>(null);

/** The message whose copy is lifted above the screen. Meanwhile its cell isn't seen, or it would show beside the copy. */
export const LiftedMessageContext = createContext<Store<string | null>>(createStore<string | null>(null));
