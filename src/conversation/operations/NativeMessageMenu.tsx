import { type Ref, useImperativeHandle, useState } from "react";
import type { MessageViewModel } from "@/message/messageViewModel";
import { MessageActionSheet } from "./MessageActionSheet";
import type { MessageActionHandler } from "./messageActions";

export interface MessageMenuHandle {
  /** Shows the sheet for this message, in place of any other. */
  open(message: MessageViewModel): void;
}

interface NativeMessageMenuProps {
  onAction: MessageActionHandler;
  ref: Ref<MessageMenuHandle>;
}

/** A message's actions as one flat list: with a screen reader that is quicker than the menu beside the bubble. */
export function NativeMessageMenu({ onAction, ref }: NativeMessageMenuProps) {
  const [message, setMessage] = useState<MessageViewModel | null>(null);
  useImperativeHandle(ref, () => ({ open: setMessage }));
  return (
    message && (
      <MessageActionSheet
        message={message}
        onClose={() => setMessage(null)}
        onChoose={(action) => {
          setMessage(null);
          onAction(message, action);
        }}
      />
    )
  );
}
