/** "action" means that the focus was opened in order to write, so the composer takes the keyboard. */
export type FocusIntent = "browse" | "action";

export interface TimelinePresentation {
  kind: "timeline";
}

interface FocusFields {
  /** What the header previews: the message of the first focus that was opened from the timeline. */
  previewMessageId: string;
  /** To be highlighted once. */
  highlightId: string | null;
  /** After going back, the message by which the view was left. */
  anchorId: string | null;
  intent: FocusIntent;
}

export interface ReplyFocusPresentation extends FocusFields {
  kind: "reply-focus";
  /** The messages whose replies were opened, each from the one before; those of the last one show. Never empty. */
  stack: readonly string[];
  /** Always the last id of `stack`. */
  replyTargetId: string;
  returnTo: ContinueFocusPresentation | null;
}

export interface ContinueFocusPresentation extends FocusFields {
  kind: "continue-focus";
  currentId: string;
  /** An earlier step was chosen to go on from, or is what a deletion left: the view doesn't lead to the latest one. */
  branches: boolean;
  returnTo: ReplyFocusPresentation | null;
}

export type FocusPresentation = ReplyFocusPresentation | ContinueFocusPresentation;
/** The row of the timeline over which the focus was opened; the answered one, if a reply was looked for. */
export function rowUnderFocus(focus: FocusPresentation): string {
  if (focus.returnTo) return rowUnderFocus(focus.returnTo);
  return focus.kind === "continue-focus" ? focus.currentId : (focus.stack[0] ?? focus.replyTargetId);
}

export type BasePresentation = TimelinePresentation | FocusPresentation;

/** How many views of replies and thoughts lie over the timeline, each opened from the one before. */
export function openViews(base: BasePresentation | null): number {
  if (!base || base.kind === "timeline") return 0;
  return (base.kind === "reply-focus" ? base.stack.length : 1) + openViews(base.returnTo);
}

/** Whether one of those views shows the replies to the message. */
export function showsRepliesTo(messageId: string, base: BasePresentation | null): boolean {
  if (!base || base.kind === "timeline") return false;
  const isOpen = base.kind === "reply-focus" && base.stack.includes(messageId);
  return isOpen || showsRepliesTo(messageId, base.returnTo);
}

export interface EditFocusPresentation {
  kind: "edit-focus";
  messageId: string;
  parent: BasePresentation;
}

export interface ComposerExpandedPresentation {
  kind: "composer-expanded";
  parent: BasePresentation | EditFocusPresentation;
}

export interface MergeSelectionPresentation {
  kind: "merge-selection";
  parent: BasePresentation;
}

/** What the conversation screen shows, and where Back leads: a base with at most two layers over it. */
export type ConversationPresentation =
  BasePresentation | EditFocusPresentation | ComposerExpandedPresentation | MergeSelectionPresentation;

export const TIMELINE: TimelinePresentation = { kind: "timeline" };

export function isBasePresentation(presentation: ConversationPresentation): presentation is BasePresentation {
  return !("parent" in presentation);
}

export function isFocusPresentation(
  presentation: ConversationPresentation,
): presentation is FocusPresentation {
  return presentation.kind === "reply-focus" || presentation.kind === "continue-focus";
}

/** What lies under all layers. */
export function basePresentation(presentation: ConversationPresentation): BasePresentation {
  return isBasePresentation(presentation) ? presentation : basePresentation(presentation.parent);
}

/** What is laid out behind the expanded composer. */
export function viewportPresentation(
  presentation: ConversationPresentation,
): Exclude<ConversationPresentation, ComposerExpandedPresentation> {
  return presentation.kind === "composer-expanded" ? presentation.parent : presentation;
}

export function timelineIsActive({ kind }: ConversationPresentation): boolean {
  return kind === "timeline" || kind === "merge-selection";
}

/** Whether the screen takes Back for itself. */
export function consumesBack({ kind }: ConversationPresentation): boolean {
  return kind !== "timeline";
}

/** Whether going back from a focus leads to another focus. */
export function focusHasParent(presentation: ConversationPresentation): boolean {
  if (!isFocusPresentation(presentation)) return false;
  return (
    presentation.returnTo !== null || (presentation.kind === "reply-focus" && presentation.stack.length > 1)
  );
}

/** The focus draft that the composer session should have open. */
export function sessionFocusTarget(
  presentation: ConversationPresentation,
): { kind: "reply" | "continue"; messageId: string } | null {
  const base = basePresentation(presentation);
  if (base.kind === "reply-focus") return { kind: "reply", messageId: base.replyTargetId };
  return base.kind === "continue-focus" ? { kind: "continue", messageId: base.currentId } : null;
}
