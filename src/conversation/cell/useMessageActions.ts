import { useContext } from "react";
import {
  type ActionSubject,
  getMessageActions,
  type MessageAction,
  type MessageMarkState,
} from "@/message/actions";
import { calendarNewEventAvailable } from "@/message/calendarEvent";
import { useIntegrationEnabled } from "@/message/integrations";
import { MessageUndoContext } from "./contexts";

/** A message's actions under the user's switches and the screen's undo permissions, followed live. */
export function useMessageActions(
  message: ActionSubject,
  canModify: boolean,
  canMove = false,
  canMerge = false,
  marks?: MessageMarkState,
): readonly MessageAction[] {
  const calendar = useIntegrationEnabled("calendar") && calendarNewEventAvailable();
  const share = useIntegrationEnabled("share");
  const undo = useContext(MessageUndoContext);
  return getMessageActions(message, canModify, canMove, canMerge, calendar, share, marks, undo);
}
