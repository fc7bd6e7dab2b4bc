import { useViewport } from "@/design/layers/viewport";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { ResourceSheetHeader } from "@/surfaces/sheets/ResourceSheetHeader";
import { NewConversationForm, type NewConversationFormProps } from "./NewConversationForm";
import { openingHeight } from "./sheetHeight";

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
