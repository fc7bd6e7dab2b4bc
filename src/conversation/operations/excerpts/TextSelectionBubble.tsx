/*
 * Lays one text over a blurred screen, where a part of it can be selected and acted on, or the
 * whole edited in place. The field reports each selection to `follow`, which feeds both the pick
 * on display and a memory that outlasts a short loss of the selection; `press` acts on the memory.
 * An edit moves the phase from selecting to editing to saving. What is typed lives in the field
 * alone, so `save` and `close` read it through the ref and compare it with what was last stored.
 */
import { useRef, useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes } from "@/design/css";
import { feelSuccess } from "@/design/haptics";
import { BlurScrim } from "@/design/layers/BlurScrim";
import { Layer } from "@/design/layers/Layer";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { isRangeMarked, type MarkedText, resolveTypedSyntax, type TextMark, type TextRange } from "@/domain";
import { type Content, isSameContent, messageContent } from "@/drafts/content";
import { useStore } from "@/lib/useStore";
import { MessageBubbleTail } from "@/message/bubble/BubbleShape";
import { monotonicNow } from "@/platform/idle";
import { shortcutKey } from "@/platform/input/textEditing";
import { safeAreaInsets } from "@/platform/window";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { viewerTexts } from "@/strings/web/viewer";
import { ExcerptCapsules, useCopyConfirmation } from "./ExcerptCapsules";
import { createPickMemory, type ExcerptAction, type ExcerptPick, pickFromSelection } from "./excerptPick";
import { SelectableText } from "./SelectableText";
import type { SelectionField } from "./selectionField";
import styles from "./TextSelectionBubble.module.css";

/**
 * One shared array, so that a text without marks gets the same default at each render; a literal
 * in the parameter list would be a new array each time.
 */
const NO_MARKS: readonly TextMark[] = [];

export interface TextSelectionBubbleProps {
  text: string;
  marks?: readonly TextMark[];
  /** The document has more text after this. A selection up to the end says so: it isn't the whole rest. */
  goesOn?: boolean;
  own: boolean;
  actions: readonly ExcerptAction[];
  /** The owner's count of copies that succeeded. */
  copied?: number;
  /**
   * Not called for an edit when `onSaveEdit` is given, nor when no pick is remembered.
   */
  onAction: (action: ExcerptAction, pick: ExcerptPick) => void;
  /** Lets the text be edited in place. It answers whether the edit was saved, and never rejects. */
  onSaveEdit?: (edited: MarkedText) => Promise<boolean>;
  /** Called with the text as it is typed, at each change. */
  onEdit?: (typed: Content) => void;
  onClose: () => void;
}

/** What stays free around the bubble. The page keeps its height under a soft keyboard, so that counts too. */
function useClearance() {
  const { top, right, bottom, left } = useStore(safeAreaInsets);
  const keyboardHeight = useSheetKeyboardHeight();
  // The top adds its gap to the inset, but the bottom takes the largest value, since a keyboard
  // covers the inset too: a keyboard of 300 over an inset of 34 gives 300, not 334, as long as
  // `spacing.xl` is smaller.
  return {
    paddingTop: top + spacing.xl,
    paddingBottom: Math.max(bottom, spacing.xl, keyboardHeight),
    paddingInline: Math.max(left, right, spacing.md),
  };
}

/** A text alone over the screen, in which a part is selected and acted on, or the whole is edited. */
export function TextSelectionBubble({
  text,
  marks = NO_MARKS,
  goesOn = false,
  own,
  actions,
  copied = 0,
  onAction,
  onSaveEdit,
  onEdit,
  onClose,
}: TextSelectionBubbleProps) {
  const { strings, tag } = useAppLanguage();
  const clearance = useClearance();
  const justCopied = useCopyConfirmation(copied);
  const field = useRef<SelectionField>(null);
  // Made once and kept in state, because a memory made anew at a render would have forgotten the
  // pick.
  const [picks] = useState(() => createPickMemory(monotonicNow));
  const [selected, setSelected] = useState<ExcerptPick | null>(null);
  const [phase, setPhase] = useState<"selecting" | "editing" | "saving">("selecting");
  /** What stood in the field when the message last took it over; null before the first time. */
  const [saved, setSaved] = useState<Content | null>(null);
  // A save counts as editing as well: the field stays as it is and typing can go on while the save
  // runs.
  const editing = phase !== "selecting";
  // Hidden during an edit, so that no count or highlight state of the earlier selection shows.
  const pick = editing ? null : selected;
  // Without `onSaveEdit`, "edit" is an action like the others: it needs a pick and goes to the
  // owner.
  const editsInPlace = (action: ExcerptAction) => action === "edit" && onSaveEdit !== undefined;

  // The display loses a collapsed selection at once, while the memory keeps it a little longer.
  // The capsules may thus look dimmed and a press still find its pick.
  function follow(selection: TextRange) {
    const next = pickFromSelection(text, selection);
    picks.follow(next);
    setSelected(next);
  }

  function press(action: ExcerptAction) {
    // Not `pick`, which is already null when the tap itself has collapsed the selection.
    const meant = picks.current();
    if (editsInPlace(action)) {
      setPhase("editing");
      // Stays in the press handler and not in an effect after the phase change, because the field
      // has to take focus while the press is still being handled.
      field.current?.beginEdit();
    } else if (meant) {
      onAction(action, meant);
    }
  }

  async function save() {
    // A second press or key during a save ends here, so one save runs at a time.
    if (phase !== "editing" || !onSaveEdit || !field.current) return;
    const edited = field.current.edited();
    // Holds only until the first save. If "a" was saved as "ab" and then typed back to "a", it may
    // equal the `text` prop again, but what is stored is "ab", so it has to be saved.
    if (!saved && isSameContent(edited, messageContent({ text, marks }))) {
      field.current.endEdit();
      return setPhase("selecting");
    }
    // Set before the wait, because `close` and a further `save` are held off by this phase.
    setPhase("saving");
    // The owner gets the marks resolved from typed syntax, while `edited` stays as typed and can
    // be compared with the field afterwards.
    const isSaved = await onSaveEdit(resolveTypedSyntax(edited.text, edited.marks, text));
    if (isSaved) {
      feelSuccess();
      // What was typed meanwhile stands only here, so with it the edit goes on.
      if (field.current.text() === edited.text) return onClose();
      // From here on `close` measures unsaved changes against this content, not against the props.
      setSaved(edited);
    }
    // Reached after a failed save and after one that typing has overtaken; in both cases the field
    // keeps its text.
    setPhase("editing");
  }

  function close() {
    if (phase === "saving") return;
    // While selecting there is nothing typed, so `edited` stays undefined and `leaveEdits` is told
    // that no changes are at stake.
    const edited = editing ? field.current?.edited() : undefined;
    const stored = saved ?? messageContent({ text, marks });
    leaveEdits(edited !== undefined && !isSameContent(edited, stored), onClose);
  }

  // Outside an edit the key passes untouched. During a save it is still kept from the field,
  // though `save` then returns at once.
  function saveByKey(event: KeyboardEvent) {
    if (!editing || shortcutKey(event) !== "enter") return;
    event.preventDefault();
    void save();
  }

  const count = pick && countText(strings, "charactersSelected", pick.excerpt.length);
  // With 13 characters, a pick from 3 to 13 gets the addition and one from 3 to 7 doesn't. Without
  // a pick the status stays null, and the hint shows instead.
  const status = goesOn && pick?.end === text.length ? `${count}. ${viewerTexts(tag).goesOn}` : count;
  const button = { size: "composer", appearance: own ? "inverted" : "filled" } as const;
  return (
    <Layer
      modal
      aria-label={strings.selectText}
      testID="text-selection-bubble"
      onBack={close}
      onKey={saveByKey}
    >
      <BlurScrim label={strings.close} onPress={close} />
      <div className={styles.centre} style={clearance}>
        <div className={styles.column}>
          <div className={classes(styles.bubble, own && styles.own)}>
            <MessageBubbleTail color="var(--fill)" isOwn={own} testID="text-selection-tail" />
            <NativeGlassButton
              {...button}
              symbol="close"
              label={strings.close}
              testID="text-selection-close"
              onPress={close}
            />
            <SelectableText
              text={text}
              marks={marks}
              editing={editing}
              onSelection={follow}
              onEdit={(typed) => onEdit?.(typed)}
              fieldRef={field}
            />
            {editing && (
              <NativeGlassButton
                {...button}
                symbol="send"
                label={strings.done}
                disabled={phase === "saving"}
                testID="text-selection-save"
                onPress={save}
              />
            )}
          </div>
          <Text
            role="status"
            variant="footnote"
            color="textSecondary"
            align="center"
            className={styles.status}
            data-hint={strings.selectTextHint}
          >
            <span>{editing ? strings.edit : (status ?? strings.selectTextHint)}</span>
          </Text>
          {!editing && (
            <ExcerptCapsules
              actions={actions}
              marked={pick !== null && isRangeMarked(marks, pick, "highlight")}
              justCopied={justCopied}
              isDimmed={(action) => !pick && !editsInPlace(action)}
              onPress={press}
            />
          )}
        </div>
      </div>
    </Layer>
  );
}
