import { type Ref, useImperativeHandle, useState } from "react";
import type { MessageActionId } from "@/message/actions";
import type { MessageViewModel } from "@/message/messageViewModel";
import { CopiedBanner } from "./CopiedBanner";
import { MessageActionSheet } from "./MessageActionSheet";

export interface MessageMenuHandle {
  /** Shows the sheet for this message, in place of any other. */
  open(message: MessageViewModel): void;
  close(): void;
  showCopied(): void;
}

interface NativeMessageMenuProps {
  canModify: boolean;
  canMove?: boolean;
  canMerge?: boolean;
  onAction: (message: MessageViewModel, action: MessageActionId) => void;
  ref?: Ref<MessageMenuHandle>;
}

/** The sheet of actions for a message that has no menu beside it, and the confirmation of a copy. */
export function NativeMessageMenu({
  canModify,
  canMove = false,
  canMerge = false,
  onAction,
  ref,
}: NativeMessageMenuProps) {
  const [message, setMessage] = useState<MessageViewModel | null>(null);
  const [copies, setCopies] = useState(0);
  const close = () => setMessage(null);
  useImperativeHandle(ref, () => ({
    open: setMessage,
    close,
    showCopied: () => setCopies((count) => count + 1),
  }));
  return (
    <>
      {message && (
        <MessageActionSheet
          message={message}
          canModify={canModify}
          canMove={canMove}
          canMerge={canMerge}
          onClose={close}
          onChoose={(action) => {
            close();
            onAction(message, action);
          }}
        />
      )}
      {copies > 0 && <CopiedBanner key={copies} onDismiss={() => setCopies(0)} />}
    </>
  );
}
