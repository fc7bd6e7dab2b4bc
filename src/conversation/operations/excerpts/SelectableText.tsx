/*
 * Mounts the element of the selection bubble's field and keeps a `SelectionField` attached to it.
 * React renders the element without children; the field object writes the text into it whenever
 * `draw` is called. The object reads its props through `host`, and the parent reaches it through
 * `fieldRef`.
 */
import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import { FieldElement } from "@/composer/field/FieldElement";
import { availableFieldKind } from "@/composer/field/fieldChoice";
import { useViewport } from "@/design/layers/viewport";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { size, spacing } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import type { TextMark, TextRange } from "@/domain";
import type { Content } from "@/drafts/content";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { createSelectionField, type SelectionField } from "./selectionField";
import styles from "./TextSelectionBubble.module.css";

/** What the status line and the capsules under the bubble need. */
const ROOM_BELOW = 150;

interface SelectableTextProps {
  text: string;
  marks: readonly TextMark[];
  editing: boolean;
  onSelection: (selection: TextRange) => void;
  onEdit: (typed: Content) => void;
  fieldRef: RefObject<SelectionField | null>;
}

/**
 * At most 30% of the viewport's height, less when the keyboard leaves little room, but at least
 * two touch targets. With a height of 800, 500 free gives 240; 100 free gives 100, if two targets
 * are no taller than that.
 */
function useMaxFieldHeight(): number {
  const { height, insets } = useViewport();
  const free = height - useSheetKeyboardHeight() - insets.top - insets.bottom - 2 * spacing.xl - ROOM_BELOW;
  return Math.max(2 * size.touchMin, Math.round(Math.min(0.3 * height, free)));
}

/** The field of the selection bubble. React draws only the empty element; its text belongs to the field. */
export function SelectableText({ text, marks, editing, onSelection, onEdit, fieldRef }: SelectableTextProps) {
  const { strings } = useAppLanguage();
  const theme = useTheme();
  // Chosen once, at mounting: another kind would mean another element, and with it the loss of
  // what the field holds.
  const [kind] = useState(availableFieldKind);
  const element = useRef<HTMLDivElement & HTMLTextAreaElement>(null);
  // Keeps its identity over renders while giving the current props. A plain closure would make the
  // effect below dispose of the field and create it anew on each render.
  const host = useLatestCallback(() => ({ text, marks, theme, onSelection, onEdit }));

  // Has to stand before the effect that draws: effects run in order, so the first drawing finds a
  // field. `dispose` is handed over detached from its object and so can't rely on `this`.
  useLayoutEffect(() => {
    if (!element.current) return;
    fieldRef.current = createSelectionField(element.current, kind, host);
    return fieldRef.current.dispose;
  }, [kind, host, fieldRef]);
  // Editing brings one more button, beside which the lines break elsewhere.
  useLayoutEffect(() => fieldRef.current?.draw(), [fieldRef, text, marks, theme, editing]);

  const maxHeight = useMaxFieldHeight();
  return (
    <FieldElement
      ref={element}
      kind={kind}
      className={styles.field}
      style={{ maxHeight }}
      spellCheck={editing}
      autoCorrect={editing ? "on" : "off"}
      autoCapitalize={editing ? "sentences" : "off"}
      aria-label={strings.selectText}
      aria-description={strings.selectTextHint}
      data-testid="text-selection-field"
    />
  );
}
