import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConfirmCard } from "@/surfaces/confirm/ConfirmCard";

interface DeleteMessageCardProps {
  /** What will be lost, where the message doesn't show it. */
  body?: string;
  confirm(): void;
  /** Called for either answer. */
  onClose(): void;
}

/** Asks before a message is deleted. */
export function DeleteMessageCard({ body, confirm, onClose }: DeleteMessageCardProps) {
  const { strings } = useAppLanguage();
  return (
    <ConfirmCard
      title={strings.deleteMessageQuestion}
      body={body ?? strings.deleteMessageBody}
      confirmLabel={strings.delete}
      onCancel={onClose}
      onConfirm={() => {
        onClose();
        confirm();
      }}
    />
  );
}
