import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConfirmCard } from "@/surfaces/confirm/ConfirmCard";

/** Asks before a message is deleted. `onClose` is called for either answer. */
export function DeleteMessageCard({ confirm, onClose }: { confirm(): void; onClose(): void }) {
  const { strings } = useAppLanguage();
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
