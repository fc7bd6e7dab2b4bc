import { type FormEvent, useLayoutEffect, useRef, useState } from "react";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { ResourceSheetHeader } from "@/surfaces/sheets/ResourceSheetHeader";
import { BottomSheetTextInput, BottomSheetView } from "@/surfaces/sheets/sheetContent";
import styles from "./DeriveSheet.module.css";

const SNAP_POINTS = ["60%"] as const;
const MAX_TITLE_LENGTH = 200;

interface DeriveSheetProps {
  excerpt: string;
  busy: boolean;
  onCancel: () => void;
  onDerive: (title: string) => void;
}

function DeriveForm({ excerpt, busy, onDerive }: Omit<DeriveSheetProps, "onCancel">) {
  const { strings } = useAppLanguage();
  const [title, setTitle] = useState("");
  const titleField = useRef<HTMLInputElement>(null);
  // Drawn within the press: an iPhone raises no keyboard for a later focus.
  useLayoutEffect(() => titleField.current?.focus({ preventScroll: true }), []);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    onDerive(title);
  };
  return (
    <BottomSheetView style={{ flex: 1 }}>
      <ResourceSheetHeader
        title={strings.deriveTitle}
        confirm={{ label: strings.deriveConversation, busy, onPress: () => onDerive(title) }}
      />
      {/* A press beside the fields takes the focus from them, and the keyboard with it. */}
      <form className={styles.body} data-testid="derive-sheet" onSubmit={submit}>
        <BottomSheetTextInput
          ref={titleField}
          className={styles.field}
          aria-label={strings.conversationTitle}
          placeholder={strings.conversationTitle}
          maxLength={MAX_TITLE_LENGTH}
          enterKeyHint="done"
          autoComplete="off"
          readOnly={busy}
          value={title}
          onChange={(event) => setTitle(event.target.value)}
          data-testid="derive-title"
        />
        {/* biome-ignore lint/a11y/useSemanticElements: a textarea doesn't take its text's height in every browser */}
        <div
          role="textbox"
          aria-readonly
          aria-multiline
          aria-label={strings.deriveFirstMessage}
          tabIndex={0}
          className={styles.excerpt}
          data-testid="derive-text"
        >
          {excerpt}
        </div>
        <Text as="p" variant="footnote" color="textSecondary" testID="derive-explain">
          {strings.deriveExplain}
        </Text>
      </form>
    </BottomSheetView>
  );
}

/** Asks for the title of the conversation that is to begin with an excerpt. */
export function DeriveSheet({ onCancel, ...form }: DeriveSheetProps) {
  return (
    <ResourceSheet snapPoints={SNAP_POINTS} showHandle={false} dismissible={!form.busy} onDismiss={onCancel}>
      {() => <DeriveForm {...form} />}
    </ResourceSheet>
  );
}
