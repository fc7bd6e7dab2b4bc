/*
 * Lays out the input with its placeholder, corner buttons and send button, and decides how tall
 * and how large its text is. An unseen mirror of the text reports its visual lines; these, with
 * the text style, give the height limits for the input and tell when to offer expanding. When
 * expanded, the mirror and the limits drop away and the input is told to fill its space.
 */
import { type ReactNode, type UIEvent, useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { closeTypedTitle, continueTypedList, jumboEmojiCount } from "@/domain";
import type { ComposerMode } from "@/drafts/types";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ComposerInput } from "../field/ComposerInput";
import type { ComposerInputProps, InputHost } from "../field/inputProps";
import { composerMirrorText, EXPAND_AT_VISUAL_LINES } from "../inputHeights";
import { EditBubbleGrow } from "../motion/EditBubbleGrow";
import type { ComposerForm } from "../useComposerForm";
import styles from "./FieldArea.module.css";
import { FieldHint } from "./FieldHint";
import { LineMirror } from "./LineMirror";
import { useFieldHeights } from "./useFieldHeights";

/**
 * The index is the number of jumbo emoji, from none to three. Index 0 also serves text that gets
 * no count and the expanded form.
 */
const STYLE_BY_EMOJI_COUNT = ["body", "emojiOne", "emojiTwo", "emojiThree"] as const;

/**
 * These are keys into the strings, not the words themselves, so the placeholder follows the
 * language at render.
 */
const PLACEHOLDERS = {
  compose: "messagePlaceholder",
  reply: "replyPlaceholder",
  continue: "continuePlaceholder",
  edit: "editPlaceholder",
} as const;

/**
 * List continuation is tried first; closing a title gets its turn only if that returns null or
 * undefined. A result from the list rule therefore wins even where both could apply.
 */
const continueTyped: InputHost["continueTyped"] = (previous, typed, marks, storedText) =>
  continueTypedList(previous, typed, marks) ?? closeTypedTitle(previous, typed, marks, storedText);

interface FieldAreaProps
  extends Pick<
    ComposerInputProps,
    | "ref"
    | "session"
    | "textTools"
    | "active"
    | "editBubble"
    | "mentionLabels"
    | "onEdited"
    | "onSubmit"
    | "onPasteImages"
  > {
  /**
   * Read here for the mirror, the placeholder and the emoji size. It is taken out of the props
   * that are spread onto the input, so the input doesn't receive it.
   */
  text: string;
  mode: ComposerMode;
  form: ComposerForm;
  /** There is something to send, so the send button shows. */
  hasContent: boolean;
  sendButton: ReactNode;
  /** Stands here only while expanded. */
  cancelEditButton: ReactNode;
}

/** The text field with everything that lies over it. The field itself stays the same element in every form. */
export function FieldArea({
  text,
  mode,
  form,
  hasContent,
  sendButton,
  cancelEditButton,
  ...input
}: FieldAreaProps) {
  const { strings } = useAppLanguage();
  const { expanded, dismissed } = form;
  // Read without being taken out of `input`, so the spread below still hands it to the field.
  const { editBubble } = input;
  // Only the mirror updates this, and the mirror is absent while expanded. The last count then
  // stays until the mirror is back, which is why offersExpand also checks `expanded`.
  const [visualLines, setVisualLines] = useState(1);
  // Scroll events of an element don't bubble, so the area listens in the capture phase to learn
  // when the field inside it has left its top.
  const [scrolled, setScrolled] = useState(false);
  const textStyle = STYLE_BY_EMOJI_COUNT[expanded ? 0 : (jumboEmojiCount(text) ?? 0)];
  const heights = useFieldHeights({ visualLines, textStyle, dismissed, editBubble });
  const offersExpand = !dismissed && !expanded && visualLines >= EXPAND_AT_VISUAL_LINES;
  // A floor below the cap means the field still has room to grow. Once the two are equal the text
  // may scroll, and the top style applies until it has. A dismissed field counts as fitting
  // whatever its length.
  const fits = !expanded && (dismissed || heights.minHeight < heights.maxHeight);
  const appearance = editBubble ? "inverted" : "filled";
  const placeholder = strings[PLACEHOLDERS[mode]];
  const textClass = `text-${textStyle} ${styles.text}`;

  // Conditional parts leave a false in their place when they don't show, so EditBubbleGrow keeps
  // its position among the children. React then keeps the same input, with its focus and
  // selection, when the form changes; moving it into a branch would mount a new one. The send
  // button too stays mounted and is merely styled as unseen without content.
  return (
    <div
      className={classes(styles.area, expanded && styles.expanded, editBubble && styles.onBubble)}
      onScrollCapture={({ target }: UIEvent) => setScrolled((target as Element).scrollTop > 0)}
    >
      {!expanded && (
        <LineMirror text={composerMirrorText(text)} className={textClass} onLines={setVisualLines} />
      )}
      {text === "" && (
        <div
          className={classes(textClass, styles.placeholder, hasContent && styles.besideSend)}
          aria-hidden="true"
          data-testid="composer-placeholder"
        >
          {expanded ? placeholder : <FieldHint text={placeholder} />}
        </div>
      )}
      <EditBubbleGrow active={editBubble} fill={expanded}>
        <ComposerInput
          {...input}
          expanded={expanded}
          continueTyped={continueTyped}
          onFocusChange={form.noteFocus}
          className={classes(textClass, styles.field, fits ? styles.fits : !scrolled && styles.atTop)}
          style={expanded ? undefined : heights}
        />
      </EditBubbleGrow>
      {expanded && (
        <div className={styles.leadingCorner}>
          {cancelEditButton}
          <div data-testid="composer-collapse-frame">
            <NativeGlassButton
              symbol="back"
              size="composer"
              appearance={appearance}
              label={strings.collapseComposer}
              onPress={form.collapse}
              testID="composer-collapse"
            />
          </div>
        </div>
      )}
      {offersExpand && form.expand && (
        <NativeGlassButton
          symbol="expand"
          size="composer"
          appearance={appearance}
          label={strings.expandComposer}
          hint={strings.expandComposerHint}
          className={styles.expand}
          onPress={form.expand}
          testID="composer-expand"
        />
      )}
      <div className={classes(styles.send, !hasContent && styles.unseen)}>{sendButton}</div>
      {/* The pull, for those who use a screen reader. */}
      <Pressable
        className="visually-hidden"
        tabIndex={-1}
        label={dismissed ? strings.openComposer : strings.collapseComposer}
        onPress={dismissed ? form.open : form.dismiss}
      />
    </div>
  );
}
