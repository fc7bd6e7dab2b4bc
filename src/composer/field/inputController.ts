/*
 * Builds the controller that ties one field element to its session, typing styles, editor and text
 * tools. Changes reported by the text binding come back as callbacks, which redraw a rich field
 * from the session's snapshot and then publish focus, selection and marks to the tools store.
 * Selection, focus and gesture events take the shorter path and publish without drawing. Both
 * paths share the flags for a tools request and a recent send. The host is asked again at each
 * use, so call `refresh` when its values change and `dispose` when the element goes.
 */
import type { Theme } from "@/design/theme/theme";
import type { ComposerSession } from "@/drafts/types";
import { listen, together } from "@/lib/listen";
import { nextFrame } from "@/platform/idle";
import { pastedImages } from "@/platform/input/clipboardImages";
import { systemTimers } from "@/platform/timers";
import type { TextToolsStore } from "../textTools/textToolsStore";
import { focusTextTools } from "../textTools/toolsFocus";
import { composeAppearance } from "./composeAppearance";
import type { FieldKind } from "./composerField";
import { createField } from "./createField";
import { attachFieldGestures } from "./fieldGestures";
import type { ComposerInputHandle, InputHost } from "./inputProps";
import { bindText } from "./textBinding";
import { caretAt } from "./textChange";
import { createTextEditor } from "./textEditor";
import { takeTypedElsewhere } from "./typedElsewhere";
import { createTypingStyles, inlineTypesAt } from "./typingStyles";

interface ControllerOptions {
  element: HTMLElement;
  kind: FieldKind;
  session: ComposerSession;
  textTools: TextToolsStore | undefined;
  /** Read at the moment of use, so that a new render needs no new controller. */
  host(): InputHost & { theme: Theme };
}

export interface InputController extends ComposerInputHandle {
  /** To call when the host's values have changed. */
  refresh(): void;
  dispose(): void;
}

/** Joins a field to its session and its text tools. Typing runs through here without waiting for React. */
export function createInputController(options: ControllerOptions): InputController {
  const { element, kind, session, textTools, host } = options;
  const field = createField(element, kind);
  const isRich = kind === "rich";
  let toolsRequested = false;
  // Set when the session's text becomes empty, and cleared by an edit or by the first press that
  // asks for it.
  let justSent = false;
  let disposed = false;

  // `show` and `publish` are function declarations, so they can be handed over here although they
  // stand further down.
  const styles = createTypingStyles({
    content: session.getSnapshot,
    selection: field.selection,
    composing: field.composing,
    timers: systemTimers,
    onChange: show,
  });

  const binding = bindText({
    field,
    session,
    styles,
    // Null leaves the typed change as it is, which is also the answer when the host has no such
    // rule.
    continueTyped: (...change) => host().continueTyped?.(...change) ?? null,
    onEdited(edit) {
      justSent = false;
      // Typing withdraws a request for the tools; the check spares a publish when there was none.
      if (toolsRequested) requestTools(false);
      host().onEdited?.(edit);
    },
    onContent() {
      justSent = session.getSnapshot().text === "";
      // The flag is set directly, since `show` publishes right afterwards and `requestTools` would
      // publish a second time.
      if (justSent) toolsRequested = false;
      show();
    },
  });

  const editor = createTextEditor({
    field,
    session,
    binding,
    styles,
    // The editor may outlive its use in the tools store, so both disposal and an inactive screen
    // turn it off.
    isLive: () => !disposed && host().active,
    imageReceiver: () => host().onPasteImages,
    onSelected: publish,
    onDismissed: () => requestTools(false),
  });

  function publish() {
    if (!textTools) return;
    const { active, expanded, editBubble } = host();
    const { marks } = session.getSnapshot();
    const focused = field.hasFocus();
    // Without focus the tools get a bare caret at 0, unless a panel is open: then they go on with
    // the selection kept from before the focus left.
    const selection = focused || textTools.getSnapshot().panel ? field.selection() : caretAt(0);
    // What an input method selects while it converts is not for the tools to act on.
    const offered = field.composing() ? caretAt(selection.end) : selection;
    // Styles chosen for the next typing win over those found in the marks at the selection's
    // start. They are sorted so that the order of choosing makes no difference to the published
    // value.
    textTools.publish({
      capable: active,
      focused,
      contextual: isRich,
      typingCapable: isRich,
      menuRequested: toolsRequested || expanded,
      placement: editBubble && !expanded ? "keyboard" : "dock",
      marks,
      selection: offered,
      typingStyles: [...(styles.chosen() ?? inlineTypesAt(marks, offered.start))].sort(),
    });
  }

  function show() {
    // A plain field has no looks to draw, but its tools state must still be published.
    if (isRich) {
      const { mentionLabels, theme } = host();
      field.draw(composeAppearance(session.getSnapshot(), mentionLabels, theme), [
        ...(styles.chosen() ?? []),
      ]);
    }
    publish();
  }

  function requestTools(requested: boolean) {
    // A request counts only for a rich field on an active screen. The publish follows even when it
    // is refused, because callers rely on it to pass on a focus change.
    toolsRequested = requested && isRich && host().active;
    publish();
  }

  function pasteImages(event: ClipboardEvent) {
    const { onPasteImages } = host();
    const pictures = pastedImages(event);
    // Leaving the event untouched lets the field handle it as a text paste.
    if (!onPasteImages || pictures.length === 0) return;
    event.preventDefault();
    onPasteImages(pictures);
  }

  const stop = together(
    // Before the field, which takes a paste for text.
    listen(element, "paste", pasteImages, { capture: true }),
    binding.stop,
    styles.stop,
    textTools?.register(editor) ?? (() => {}),
    field.onSelection(() => {
      // Settle first, because `publish` reads the chosen styles.
      styles.settle();
      publish();
    }),
    field.onFocusChange((focused) => {
      // Losing the focus drops the request; gaining it keeps one already made but never starts
      // one.
      requestTools(focused && toolsRequested);
      host().onFocusChange?.(focused);
    }),
    attachFieldGestures(element, field, {
      toggle: editor.toggle,
      submit: () => host().onSubmit?.(),
      takeJustSent() {
        const was = justSent;
        justSent = false;
        return was;
      },
      requestTools(by) {
        requestTools(true);
        // The request has just been published, so the tools get a frame to appear before the focus
        // moves, and it moves only if the field still has it. A tap leaves the focus in the field.
        if (by === "key") nextFrame(() => field.hasFocus() && focusTextTools(element.ownerDocument));
      },
      enterTools() {
        // False leaves Shift+Tab to the browser, as the gesture then doesn't prevent the default.
        if (!textTools?.isVisible()) return false;
        focusTextTools(element.ownerDocument);
        return true;
      },
    }),
    takeTypedElsewhere(element, () => {
      if (!host().active) return;
      // What they type replaces a selection that the text tools act on, but none that they have left behind.
      if (!field.hasFocus()) field.select(caretAt(field.selection().end));
      field.focus();
    }),
    field.dispose,
  );

  return {
    focus: () => field.focus(),
    blur: field.blur,
    hasFocus: field.hasFocus,
    commitComposition: field.commitComposition,
    replaceText(text) {
      // A field's text must not be written during a composition, so that ends first.
      field.commitComposition();
      binding.replace({ text, caret: text.length });
    },
    refresh() {
      // Blurring before `show` lets the focus change clear a tools request before the state is
      // published again.
      if (!host().active && field.hasFocus()) field.blur();
      show();
      // When the composer changes its form, the lines break elsewhere and the tools take their room a frame later.
      nextFrame(field.revealCaret);
    },
    dispose() {
      // Set before stopping, so that the editor already counts as not live during the teardown.
      disposed = true;
      stop();
      textTools?.publish({ capable: false, focused: false });
    },
  };
}
