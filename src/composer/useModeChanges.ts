import { useRef } from "react";
import type { ComposerSnapshot } from "@/drafts/types";
import { useOnChange } from "@/lib/useOnChange";
import { announce } from "@/platform/announce";
import { keyboard } from "@/platform/keyboard/keyboard";
import { systemTimers } from "@/platform/timers";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { FieldControl } from "./useFieldControl";

const BLUR_AFTER_EDIT_MS = 60;

/** An edit, reply or continuation that the person begins is announced and gets the focus; a restored one doesn't. */
export function useModeChanges(snapshot: ComposerSnapshot, field: FieldControl): void {
  const { strings } = useAppLanguage();
  const keyboardAtEditStart = useRef(true);
  const cancelBlur = useRef(() => {});

  useOnChange(snapshot, (before) => {
    const begun = (target: "editingMessageId" | "replyToMessageId" | "continueFromMessageId") =>
      snapshot[target] !== null && snapshot[target] !== before[target] && before.hydration === "hydrated";
    const welcome = (announcement: string) => {
      announce(announcement);
      field.focus();
    };

    if (snapshot.editingMessageId !== before.editingMessageId) {
      cancelBlur.current();
      if (begun("editingMessageId")) {
        keyboardAtEditStart.current = keyboard.isVisible() ?? true;
        welcome(strings.editingMessage);
      } else if (snapshot.editingMessageId === null && !keyboardAtEditStart.current) {
        // The soft keyboard came up for the edit, so it goes with it. With a real keyboard the focus stays.
        cancelBlur.current = systemTimers.after(BLUR_AFTER_EDIT_MS, () => {
          if (keyboard.isVisible() && field.hasFocus()) field.blur();
        });
      }
    }
    if (before.focusKind !== null || snapshot.focusKind !== null) return;
    if (begun("replyToMessageId")) welcome(strings.replyingToMessage);
    if (begun("continueFromMessageId")) welcome(strings.continuingFromMessage);
  });
}
