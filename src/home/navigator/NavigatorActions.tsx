/*
 * Puts a question between each of the two buttons and the owner's callback, so a press by itself
 * changes nothing. A press measures its own button, builds the question for the current row and
 * hands both on, and the callback gets the row's id only from the answer. Both questions share one
 * callout. The effect's cleanup hides it when the row's id changes or the buttons unmount, so an
 * answer can't reach a card that is no longer selected.
 */
import { useEffect, useRef } from "react";
import { confirm } from "@/design/alerts/confirm";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { measureInFrame } from "@/platform/measure";
import type { ConversationRowVM } from "@/repositories/client";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { deletionTexts } from "@/strings/web/deletion";
import { useCallout } from "@/surfaces/callouts/useCallout";
import { askToDuplicate } from "../operations/questions";
import { spokenTitle } from "../row/rowTexts";
import styles from "./navigator.module.css";

interface NavigatorActionsProps {
  row: ConversationRowVM;
  bottom: number;
  onDuplicate: (id: string) => void;
  onDelete: (id: string) => void;
}

/** Duplicates or deletes the selected conversation, after a question. */
export function NavigatorActions({ row, bottom, onDuplicate, onDelete }: NavigatorActionsProps) {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(deletionTexts);
  const callout = useCallout();
  // Read at the press and not while drawing, because the element exists and has its place only
  // after mounting.
  const duplicateButton = useRef<HTMLElement>(null);
  const deleteButton = useRef<HTMLElement>(null);
  // A question is about the card that was selected when it was asked.
  useEffect(() => () => callout?.hide(), [callout, row.id]);

  function confirmDuplicate(): void {
    const anchor = measureInFrame(duplicateButton.current);
    askToDuplicate(strings, 1, () => onDuplicate(row.id), { callout, anchor });
  }

  function confirmDelete(): void {
    const anchor = measureInFrame(deleteButton.current);
    const question = {
      title: fillTemplate(texts.conversation, { title: spokenTitle(row, strings) }),
      message: strings.selectedConversationsRemoved,
    };
    // Holds the row of the render in which the button was pressed, so the id deleted is the one
    // whose title stands in the question.
    const onSelect = () => onDelete(row.id);
    const actions = [{ id: "delete", title: strings.delete, destructive: true }];
    // The callout needs a place to point at. Without a callout or a measured anchor the same
    // question goes to the general dialog, so deletion is asked about either way.
    if (callout && anchor) callout.show({ ...question, anchor, compact: true, actions, onSelect });
    else confirm({ ...question, action: strings.delete, destructive: true }, onSelect);
  }

  return (
    <div className={styles.actions} style={{ bottom }}>
      <NativeGlassButton
        ref={duplicateButton}
        appearance="filled"
        title={strings.duplicate}
        label={strings.duplicate}
        testID="spatial-duplicate"
        onPress={confirmDuplicate}
      />
      <NativeGlassButton
        ref={deleteButton}
        tone="danger"
        title={strings.delete}
        label={strings.delete}
        testID="spatial-delete"
        onPress={confirmDelete}
      />
    </div>
  );
}
