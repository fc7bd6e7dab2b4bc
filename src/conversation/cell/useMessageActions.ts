/*
 * Gathers what decides a message's actions, namely two user switches, the platform's calendar and
 * the screen's host, and leaves the choice to getMessageActions.
 */
import { useContext } from "react";
import {
  type ActionSubject,
  getMessageActions,
  type MessageAction,
  type MessageMarkState,
} from "@/message/actions";
import { calendarNewEventAvailable } from "@/message/calendarEvent";
import { useIntegrationEnabled } from "@/message/integrations";
import { MessageActionsContext } from "./contexts";

/**
 * One shared array, so that without a host the result keeps its identity between renders.
 */
const NONE: readonly MessageAction[] = [];

/** A message's actions under the user's switches and the screen's abilities, followed live. */
export function useMessageActions(
  message: ActionSubject,
  marks?: MessageMarkState,
): readonly MessageAction[] {
  // The hook stands first because && may skip what follows it, and hooks must run on every render.
  const calendar = useIntegrationEnabled("calendar") && calendarNewEventAvailable();
  const share = useIntegrationEnabled("share");
  const host = useContext(MessageActionsContext);
  return host ? getMessageActions(message, host.abilities, marks, { calendar, share }) : NONE;
}
