import { useState, useSyncExternalStore } from "react";
import type { ComposerSession } from "@/drafts/types";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { announce } from "@/platform/announce";
import { keyboard } from "@/platform/keyboard/keyboard";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { FieldControl } from "./useFieldControl";

interface FormInputs {
  session: ComposerSession;
  field: FieldControl;
  active: boolean;
  expanded: boolean;
  onExpandedChange?(expanded: boolean): void;
}

export interface ComposerForm {
  expanded: boolean;
  /** The person put the composer away, and its field hasn't had the focus since. */
  dismissed: boolean;
  /** Dismissed, or without its keyboard. */
  retracted: boolean;
  /** Absent when the host has no large editor. */
  expand?(): void;
  collapse(): void;
  dismiss(): void;
  open(): void;
  noteFocus(focused: boolean): void;
}

const isKeyboardVisible = () => keyboard.isVisible() ?? true;

/** How much room the composer takes: put away, compact or expanded. */
export function useComposerForm({
  session,
  field,
  active,
  expanded,
  onExpandedChange,
}: FormInputs): ComposerForm {
  const { strings } = useAppLanguage();
  const [dismissed, setDismissed] = useState(false);
  const keyboardVisible = useSyncExternalStore(keyboard.subscribe, isKeyboardVisible);
  const empty = useStore(session, ({ text }) => text === "");

  function askToCollapse() {
    if (expanded) onExpandedChange?.(false);
  }
  function expand() {
    announce(strings.composerExpanded);
    onExpandedChange?.(true);
  }
  useOnChange(empty, () => empty && askToCollapse());
  useOnChange(expanded, () => expanded && field.focus());

  return {
    expanded,
    dismissed,
    retracted: dismissed || !keyboardVisible,
    expand: onExpandedChange && expand,
    collapse() {
      field.takeKeyboardFocus();
      announce(strings.composerCollapsed);
      askToCollapse();
    },
    dismiss() {
      if (!active) return;
      field.blur();
      askToCollapse();
      setDismissed(true);
      void session.flush();
    },
    open() {
      if (!active) return;
      setDismissed(false);
      // A field that kept the focus when its keyboard was closed raises it only by taking the focus anew.
      field.blur();
      field.focus();
    },
    noteFocus(focused) {
      if (focused) setDismissed(false);
    },
  };
}
