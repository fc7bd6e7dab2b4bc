import { useBackHandler } from "@/design/useBackHandler";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConfirmCard } from "@/surfaces/confirm/ConfirmCard";

/** Asks before a message is deleted. Back cancels, so that it never leaves the screen from under the question. */
export function DeleteConfirmation({ confirm, onClose }: { confirm(): void; onClose(): void }) {
  const { strings } = useAppLanguage();
  useBackHandler(true, onClose);
  return (
    <ConfirmCard
      title={strings.deleteMessageQuestion}
      body={strings.deleteMessageBody}
      confirmLabel={strings.delete}
      onCancel={onClose}
      onConfirm={() => {
        onClose();
        confirm();
      }}
    />
  );
}
