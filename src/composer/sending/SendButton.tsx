import { useEffect, useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import type { ControlAppearance } from "@/design/theme/tinted";
import { systemTimers } from "@/platform/timers";
import { useAppLanguage } from "@/strings/useAppLanguage";

export const SEND_BUSY_DELAY_MS = 300;

interface SendButtonProps {
  editing: boolean;
  sending: boolean;
  canSend: boolean;
  appearance: ControlAppearance;
  onPress(): void;
}

/** Sends, or saves an edit. A send that is quick never shows as busy. */
export function SendButton({ editing, sending, canSend, appearance, onPress }: SendButtonProps) {
  const { strings } = useAppLanguage();
  const [slow, setSlow] = useState(false);
  useEffect(() => {
    if (sending) return systemTimers.after(SEND_BUSY_DELAY_MS, () => setSlow(true));
    setSlow(false);
  }, [sending]);
  return (
    <NativeGlassButton
      symbol={editing ? "save" : "send"}
      label={editing ? strings.saveEdit : strings.sendMessage}
      hint={editing ? strings.saveEditHint : strings.sendHint}
      size="composer"
      appearance={appearance}
      disabled={!canSend}
      busy={slow && sending}
      onPress={onPress}
      testID="composer-send"
    />
  );
}
