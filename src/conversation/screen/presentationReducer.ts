/*
 * Computes the next view of the conversation screen from the current one and an action, without
 * side effects. The timeline or a focus is the base, over which an edit, an expanded composer or a
 * selection can lie, holding what it covers as `parent`. A focus keeps the view of the other kind
 * that it came from in `returnTo`, and a reply focus keeps its own way down in `stack`. Back takes
 * off the layers first, then the stack, then `returnTo`, and ends at the timeline.
 */
import {
  type BasePresentation,
  type ContinueFocusPresentation,
  type ConversationPresentation,
  type EditFocusPresentation,
  type FocusIntent,
  type FocusPresentation,
  isBasePresentation,
  isFocusPresentation,
  type ReplyFocusPresentation,
  showsRepliesTo,
  TIMELINE,
} from "./presentation";

interface OpenReplyFocus {
  type: "open-reply-focus";
  originId: string;
  /** The origins that lead to `originId`, itself included; ignored when it ends elsewhere. */
  path?: readonly string[];
  /**
   * Null and a missing value mean the same: nothing new to highlight.
   */
  highlightId?: string | null;
  intent: FocusIntent;
}

interface OpenContinueFocus {
  type: "open-continue-focus";
  currentId: string;
  /** The step itself is meant, also where later ones follow. So it is for one that is chosen in a focus. */
  branches?: boolean;
  highlightId?: string | null;
  intent: FocusIntent;
}

export type PresentationAction =
  | OpenReplyFocus
  | OpenContinueFocus
  | { type: "step-sent"; fromId: string; currentId: string }
  | { type: "edit-started" | "message-deleted" | "highlight-consumed"; messageId: string }
  | {
      type:
        | "edit-ended"
        | "expand"
        | "collapse"
        | "begin-merge-selection"
        | "end-merge-selection"
        | "back"
        | "close-focus"
        | "focus-gone"
        | "branch";
    };

/**
 * Builds the focus as if it were opened afresh, then fits its stack to the base.
 * `previewMessageId` is carried on from the first focus over the timeline. `returnTo` takes a
 * continue focus as it is, but from a reply focus only what that one returns to, since its own
 * steps are in the stack.
 */
function openReplyFocus(base: BasePresentation, action: OpenReplyFocus): ReplyFocusPresentation {
  const { originId, path, highlightId = null, intent } = action;
  const opened: ReplyFocusPresentation = {
    kind: "reply-focus",
    stack: [originId],
    replyTargetId: originId,
    previewMessageId: base.kind === "timeline" ? originId : base.previewMessageId,
    highlightId,
    anchorId: null,
    intent,
    returnTo: base.kind === "timeline" ? null : base.kind === "continue-focus" ? base : base.returnTo,
  };
  // A fitting path replaces the whole stack, also when the base is a reply focus with another one.
  if (path?.at(-1) === originId) return { ...opened, stack: [...path] };
  if (base.kind !== "reply-focus") return opened;
  // The target is open already: its stack, anchor and way back stay, and a highlight is replaced
  // only by a new one.
  if (base.replyTargetId === originId)
    return { ...base, highlightId: highlightId ?? base.highlightId, intent };
  // With the stack [A, B, C], opening B gives depth 1 and [A, B], while opening D gives -1 and [A,
  // B, C, D]. An origin therefore isn't added twice.
  const depth = base.stack.indexOf(originId);
  return { ...opened, stack: depth === -1 ? [...base.stack, originId] : base.stack.slice(0, depth + 1) };
}

/**
 * Going on from one step to the next replaces the focus instead of stacking it, so a single Back
 * leaves the whole thought. An explicit `branches` wins. Without it, the step that is already open
 * keeps its value, and another one gets true only when it is opened from a focus.
 */
function openContinueFocus(base: BasePresentation, action: OpenContinueFocus): ContinueFocusPresentation {
  const { currentId, highlightId = null, intent } = action;
  const isOpen = base.kind === "continue-focus" && base.currentId === currentId;
  return {
    kind: "continue-focus",
    currentId,
    branches: action.branches ?? (isOpen ? base.branches : base.kind !== "timeline"),
    previewMessageId: base.kind === "timeline" ? currentId : base.previewMessageId,
    highlightId,
    anchorId: null,
    intent,
    returnTo: base.kind === "timeline" ? null : base.kind === "reply-focus" ? base : base.returnTo,
  };
}

/** The view is left by one of its messages, at which it opens when one comes back. */
function leftBy(messageId: string, base: BasePresentation): BasePresentation {
  // Opening the reply target of a focus again doesn't leave that view, so the anchor it has is
  // kept.
  const isOwn = base.kind === "reply-focus" && base.replyTargetId === messageId;
  return base.kind === "timeline" || isOwn ? base : { ...base, anchorId: messageId };
}

/**
 * A reply focus drops the last entry of its stack and is anchored at the origin just left: [A, B,
 * C] becomes [A, B] with the anchor C. With one entry left, or in a continue focus, it goes to
 * `returnTo`, whose own anchor was set when it was left.
 */
function backFromFocus(focus: FocusPresentation): BasePresentation {
  const browsing = { highlightId: null, intent: "browse" } as const;
  if (focus.kind === "reply-focus") {
    const stack = focus.stack.slice(0, -1);
    const replyTargetId = stack.at(-1);
    if (replyTargetId !== undefined)
      return { ...focus, ...browsing, stack, replyTargetId, anchorId: focus.replyTargetId };
  }
  return focus.returnTo ? { ...focus.returnTo, ...browsing } : TIMELINE;
}

/** The thought that went on from `fromId` stands at its new step, also while other views lie over it. */
function goOn<View extends FocusPresentation>(view: View, fromId: string, currentId: string): View {
  // Goes down the whole chain of `returnTo` first, because the thought may lie under several
  // views. A null ends the recursion.
  const returnTo = view.returnTo && goOn<FocusPresentation>(view.returnTo, fromId, currentId);
  const isLeft = view.kind === "continue-focus" && view.currentId === fromId;
  // Nothing changed here or below, so the same object goes back and `withBase` can tell that the
  // action had no effect.
  if (!isLeft && returnTo === view.returnTo) return view;
  // The highlight belonged to the step that was left, so it goes together with the old id.
  return { ...view, returnTo, ...(isLeft && { currentId, highlightId: null }) };
}

type BaseChange = (base: BasePresentation) => BasePresentation;

function underEdit(presentation: BasePresentation | EditFocusPresentation, change: BaseChange) {
  if (presentation.kind !== "edit-focus") return change(presentation);
  const parent = change(presentation.parent);
  // A new edit object is made only when its parent really changed; otherwise an action without
  // effect would still give a new presentation.
  return parent === presentation.parent ? presentation : { ...presentation, parent };
}

/** Changes the base beneath an edit and an expanded composer, but not beneath a selection. */
function withBase(presentation: ConversationPresentation, change: BaseChange): ConversationPresentation {
  if (presentation.kind === "merge-selection") return presentation;
  if (presentation.kind !== "composer-expanded") return underEdit(presentation, change);
  // The composer may cover a base or an edit over a base, and `underEdit` handles both.
  const parent = underEdit(presentation.parent, change);
  return parent === presentation.parent ? presentation : { ...presentation, parent };
}

/** Answers with the very same presentation when an action doesn't apply; opening a focus always gives a new one. */
export function presentationReducer(
  current: ConversationPresentation,
  action: PresentationAction,
): ConversationPresentation {
  switch (action.type) {
    case "open-reply-focus":
      // `leftBy` has to run first: the base with its anchor is what the new focus stores as
      // `returnTo`. Under an edit, a composer or a selection no focus opens.
      return isBasePresentation(current) ? openReplyFocus(leftBy(action.originId, current), action) : current;
    case "open-continue-focus":
      return isBasePresentation(current)
        ? openContinueFocus(leftBy(action.currentId, current), action)
        : current;
    case "step-sent":
      return withBase(current, (base) =>
        base.kind === "timeline" ? base : goOn(base, action.fromId, action.currentId),
      );
    case "branch":
      return withBase(current, (base) =>
        base.kind === "continue-focus" && !base.branches ? { ...base, branches: true } : base,
      );
    // The id is compared, so a late report about an earlier highlight doesn't clear a newer one.
    // Only the focus in front is looked at, not those in its `returnTo`.
    case "highlight-consumed": {
      const { messageId } = action;
      return withBase(current, (base) =>
        base.kind !== "timeline" && base.highlightId === messageId ? { ...base, highlightId: null } : base,
      );
    }
    case "edit-started": {
      const { messageId } = action;
      if (isBasePresentation(current))
        return { kind: "edit-focus", messageId, parent: leftBy(messageId, current) };
      // Another message takes over the running edit, and the parent stays as it was, with the
      // anchor of the message edited first. Under an expanded composer or a selection nothing
      // happens.
      return current.kind === "edit-focus" && current.messageId !== messageId
        ? { ...current, messageId }
        : current;
    }
    case "edit-ended": {
      // An edit can end while its composer is expanded. Both layers then go at once, but an
      // expanded composer without an edit stays.
      const top = current.kind === "composer-expanded" ? current.parent : current;
      return top.kind === "edit-focus" ? top.parent : current;
    }
    case "expand":
      return isBasePresentation(current) || current.kind === "edit-focus"
        ? { kind: "composer-expanded", parent: current }
        : current;
    case "collapse":
      return current.kind === "composer-expanded" ? current.parent : current;
    case "begin-merge-selection":
      return isBasePresentation(current) ? { kind: "merge-selection", parent: current } : current;
    case "end-merge-selection":
      return current.kind === "merge-selection" ? current.parent : current;
    case "message-deleted":
      // An open view stays for its other messages, but no selection leads back to where nothing can be sent.
      return current.kind === "merge-selection" && showsRepliesTo(action.messageId, current.parent)
        ? { ...current, parent: TIMELINE }
        : current;
    // Every view that is neither a focus nor the timeline has a `parent`, so Back takes off
    // exactly one layer.
    case "back":
      if (isFocusPresentation(current)) return backFromFocus(current);
      return current.kind === "timeline" ? current : current.parent;
    // Does what Back does in a focus, but leaves an edit, a composer or a selection over it alone.
    case "focus-gone":
      return isFocusPresentation(current) ? backFromFocus(current) : current;
    // Skips the stack and every `returnTo`, unlike Back.
    case "close-focus":
      return isFocusPresentation(current) ? TIMELINE : current;
    default:
      return current;
  }
}
