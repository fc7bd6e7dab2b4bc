import { useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import {
  createMessageActionHandler,
  type MessageActionHandler,
  type MessageActionInputs,
} from "./messageActions";

/** Carries out the action chosen for a message. The handler keeps its identity and reads the newest inputs. */
export function useMessageActions(inputs: MessageActionInputs): MessageActionHandler {
  const readInputs = useLatestCallback(() => inputs);
  const [handler] = useState(() => createMessageActionHandler(readInputs));
  return handler;
}
