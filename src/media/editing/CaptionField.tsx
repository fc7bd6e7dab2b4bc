/*
 * A caption field controlled by its parent: typing is reported through `onChange`, and the text
 * that comes back as `value` also sets the height.
 */
import { useRef } from "react";
import { useFittedHeight } from "@/design/useFittedHeight";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./editor.module.css";

/**
 * Counted in UTF-16 units, and it limits typing only, not a longer `value` from the parent.
 */
const MAX_CAPTION_LENGTH = 4000;

interface CaptionFieldProps {
  value: string;
  busy: boolean;
  testID: string;
  onChange: (text: string) => void;
}

export function CaptionField({ value, busy, testID, onChange }: CaptionFieldProps) {
  const { strings } = useAppLanguage();
  const field = useRef<HTMLTextAreaElement>(null);
  // Takes the value so that the height follows each change.
  useFittedHeight(field, value);
  return (
    <textarea
      ref={field}
      rows={1}
      value={value}
      readOnly={busy}
      maxLength={MAX_CAPTION_LENGTH}
      placeholder={strings.attachmentAddCaption}
      aria-label={strings.attachmentAddCaption}
      aria-description={strings.editorCaptionHint}
      className={styles.caption}
      data-testid={testID}
      onChange={(event) => onChange(event.target.value)}
    />
  );
}
