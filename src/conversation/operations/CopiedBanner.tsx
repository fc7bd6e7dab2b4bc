import { UndoFeedback } from "@/design/banner/UndoFeedback";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { COPIED_MS } from "./copy";

/** Says, also to a screen reader, that something was copied. Give each copy a key of its own. */
export function CopiedBanner({ onDismiss }: { onDismiss: () => void }) {
  const { strings } = useAppLanguage();
  const dismiss = useLatestCallback(onDismiss);
  return (
    <UndoFeedback
      text={strings.copied}
      icon="check"
      lifetimeMs={COPIED_MS}
      onUndo={dismiss}
      onDismiss={dismiss}
    />
  );
}
