/*
 * Draws the composer's main button, which either sends or saves an edit, and lays a ring over it
 * while a message waits for files. Its owner supplies the state and acts on the press.
 */
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import type { ControlAppearance } from "@/design/theme/tinted";
import { size } from "@/design/theme/tokens";
import { useSlow } from "@/design/useSlow";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SendButton.module.css";

interface SendButtonProps {
  editing: boolean;
  sending: boolean;
  /** A message waits for files that are still being copied. */
  waiting: boolean;
  /**
   * The one input to disabled. Sending and waiting don't disable the button here, so the caller
   * has to include whatever should block a press.
   */
  canSend: boolean;
  appearance: ControlAppearance;
  onPress(): void;
}

/** Sends, or saves an edit. A send that is quick never shows as busy. */
export function SendButton({ editing, sending, waiting, canSend, appearance, onPress }: SendButtonProps) {
  const { strings } = useAppLanguage();
  // Only sending passes through useSlow. Waiting feeds busy directly, so the button turns busy at
  // once.
  const slow = useSlow(sending);
  return (
    <div className={styles.button}>
      <NativeGlassButton
        symbol={editing ? "save" : "send"}
        label={editing ? strings.saveEdit : strings.sendMessage}
        hint={editing ? strings.saveEditHint : strings.sendHint}
        size="composer"
        appearance={appearance}
        disabled={!canSend}
        busy={waiting || slow}
        onPress={onPress}
        testID="composer-send"
      />
      {waiting && (
        <span className={styles.ring}>
          <ActivityIndicator size={size.composerAction + 6} />
        </span>
      )}
    </div>
  );
}
