import { useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { createMessageUndoHandler, type MessageUndoHandler, type MessageUndoInputs } from "./messageUndo";

/** Carries out a message's three undo actions. The handler keeps its identity and reads the newest inputs. */
export function useMessageUndo(inputs: MessageUndoInputs): MessageUndoHandler {
  const readInputs = useLatestCallback(() => inputs);
  const [handler] = useState(() => createMessageUndoHandler(readInputs));
  return handler;
}
