/*
 * Shows the form for a new conversation in a sheet that opens at a computed height and has 90% as
 * its second snap point. The height is worked out on each render from the viewport, its insets and
 * the keyboard's height. Everything but visible goes on to the form; the sheet itself also uses
 * saving, which blocks dismissal, and onCancel, which a dismissal calls.
 */
import { useViewport } from "@/design/layers/viewport";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { size, spacing } from "@/design/theme/tokens";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { ResourceSheetHeader } from "@/surfaces/sheets/ResourceSheetHeader";
import { NewConversationForm, type NewConversationFormProps } from "./NewConversationForm";

const HEADER = 64;
const FOOTER = 52;
const LEAST_NOTE = 96;

interface Room {
  windowHeight: number;
  top: number;
  bottom: number;
  keyboardHeight: number;
}

/** The height at which the sheet opens: its note is as tall as a keyboard would leave room for. */
function openingHeight({ windowHeight, top, bottom, keyboardHeight }: Room): number {
  const share = (fraction: number) => Math.round(fraction * windowHeight);
  const keyboardReserve = Math.max(keyboardHeight, share(0.41));
  const topGap = top + Math.round(0.1 * (windowHeight - top));
  const aroundNote = HEADER + spacing.lg + size.touchMin + 2 * spacing.sm + FOOTER;
  // While this value is the one chosen, aroundNote cancels out of the sheet's height. With 800, no
  // insets and no keyboard, 800 - 328 - 80 leaves 392, and only spacing is still added or taken.
  const free = windowHeight - keyboardReserve - topGap - (aroundNote + spacing.xs + spacing.sm);
  // The cap wins over LEAST_NOTE: a window 200 high gets a note of 71, not 96.
  const note = Math.min(share(0.355), Math.max(LEAST_NOTE, free));
  return Math.min(share(0.9), Math.round(aroundNote + note + spacing.xl + bottom));
}

export interface NewConversationSheetProps extends NewConversationFormProps {
  /** Turning it false closes the sheet. */
  visible: boolean;
}

/** Takes the title and the first note of a conversation; its owner creates it. */
export function NewConversationSheet({ visible, ...form }: NewConversationSheetProps) {
  const { strings } = useAppLanguage();
  const { height, insets } = useViewport();
  const keyboardHeight = useSheetKeyboardHeight();
  const opening = openingHeight({
    windowHeight: height,
    top: insets.top,
    bottom: insets.bottom,
    keyboardHeight,
  });
  return (
    <ResourceSheet
      open={visible}
      dismissible={!form.saving}
      snapPoints={[opening, "90%"]}
      onDismiss={form.onCancel}
    >
      {() => (
        <>
          <ResourceSheetHeader title={strings.newConversation} />
          <NewConversationForm {...form} />
        </>
      )}
    </ResourceSheet>
  );
}
