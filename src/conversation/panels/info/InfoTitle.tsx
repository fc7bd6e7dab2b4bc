/*
 * Shows the conversation's title as a button and swaps it for a text field while it is being
 * renamed. Enter, Escape, loss of focus and a change of the panel's presentation all run through
 * one ending function, which lets only the first of them count. It closes the field and passes on
 * a title that has really changed. A layout effect then places the focus after each swap.
 */
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useOnChange } from "@/lib/useOnChange";
import { showAlert } from "@/platform/alert";
import { isCompositionKey } from "@/platform/input/textEditing";
import type { Conversation } from "@/repositories/client";
import { finishBeforeNewStart } from "@/shell/boot/unsentText";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { plainTitle, titleContent } from "../../shared/titleContent";
import styles from "./InfoPage.module.css";

interface InfoTitleProps {
  conversation: Conversation | null;
  presented: boolean;
  /** Resolves once the new title is shown. */
  onRename(title: string | null): Promise<void>;
  onRenamingChange(renaming: boolean): void;
}

/** The title, which a press turns into a field. Enter, leaving the field and closing the panel all keep the text. */
export function InfoTitle({ conversation, presented, onRename, onRenamingChange }: InfoTitleProps) {
  const { strings } = useAppLanguage();
  const stored = conversation?.title ?? "";
  const [renaming, setRenaming] = useState(false);
  const field = useRef<HTMLInputElement>(null);
  const button = useRef<HTMLElement>(null);
  /** Ending the edit makes the field lose the focus, which must not end it a second time. */
  const ending = useRef<"key" | "other" | null>(null);

  // The cleanup also runs if the title is unmounted in the middle of an edit, so the parent is
  // never left believing that a rename is going on.
  useEffect(() => {
    if (!renaming) return;
    onRenamingChange(true);
    return () => onRenamingChange(false);
  }, [renaming, onRenamingChange]);

  // Waits for the swap, since the field and the button exist only in turn. After a key the focus
  // returns to the button; after any other ending it stays wherever the user took it. Clearing the
  // mark readies the next edit.
  useLayoutEffect(() => {
    if (ending.current === "key") button.current?.focus({ preventScroll: true });
    ending.current = null;
    field.current?.focus({ preventScroll: true });
    field.current?.select();
  }, [renaming]);

  // The mark must be set before the state changes, because removing the field can blur it and call
  // this again. The text is read from the field itself, which is uncontrolled.
  function end(by: "key" | "other", keep: boolean): void {
    if (!field.current || ending.current) return;
    ending.current = by;
    const typed = field.current.value;
    setRenaming(false);
    // Spaces at the ends don't count as a change: " Trip " over "Trip" saves nothing. A field left
    // blank removes the title by passing null.
    if (!keep || typed.trim() === stored.trim()) return;
    const renamed = onRename(typed.trim() === "" ? null : typed);
    finishBeforeNewStart(renamed.catch(() => showAlert(strings.renameFailed)));
  }
  // Runs on opening too, where it returns at once if there is no field.
  useOnChange(presented, () => end("other", true));

  function endByKey(event: KeyboardEvent): void {
    // An Enter that only confirms a composed character, as in Japanese input, must not end the
    // edit.
    if (isCompositionKey(event.nativeEvent) || (event.key !== "Enter" && event.key !== "Escape")) return;
    event.preventDefault();
    end("key", event.key === "Enter");
  }

  if (renaming) {
    return (
      <input
        ref={field}
        className={styles.titleField}
        defaultValue={stored}
        placeholder={strings.untitled}
        aria-label={strings.conversationTitle}
        enterKeyHint="done"
        autoComplete="off"
        onKeyDown={endByKey}
        onBlur={() => end("other", true)}
        data-testid="conversation-info-title-input"
      />
    );
  }
  // A title of nothing but spaces counts as untitled, so the button always has something to show.
  const label = stored.trim() || strings.untitled;
  return (
    <Pressable
      ref={button}
      className={styles.title}
      label={plainTitle(label)}
      hint={conversation ? strings.renameInPlaceHint : undefined}
      disabled={!conversation}
      onPress={() => setRenaming(true)}
      testID="conversation-info-title"
    >
      <Text variant="title" lines={2} cap={1.8} align="center">
        {titleContent(label)}
      </Text>
    </Pressable>
  );
}
