import { type Dispatch, type RefObject, useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { announce } from "@/platform/announce";
import type { ConversationTarget, RelationType, UnavailableTargetReason } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { TimelineFollowHandle } from "../../timeline/timelineProps";
import type { ConversationPresentation } from "../presentation";
import type { PresentationAction } from "../presentationReducer";
import type { ConversationScreenProps } from "../screenProps";
import { routeToTarget, withStepInReach } from "./targetRoute";

/** Where the timeline is asked to stand. A new `seq` asks again, also for the same message. */
export interface NavigationRequest {
  targetMessageId: string | undefined;
  seq: number;
  announcement?: string;
}

type NoticeReason =
  { reason: UnavailableTargetReason } | { reason: "moved"; conversationId: string; messageId: string };

/** `origin` says which kind of quote was followed. */
export type NavigateTo = (messageId: string, origin?: RelationType) => void;

interface TargetRequest {
  messageId: string;
  announcement?: string;
  /** The timeline opens at this message by itself, and tells when it can't. */
  initial: boolean;
}

interface TargetNavigationInputs {
  screen: ConversationScreenProps;
  presentation: ConversationPresentation;
  dispatch: Dispatch<PresentationAction>;
  relationsOn: boolean;
  timeline: RefObject<TimelineFollowHandle | null>;
}

/** Leads to a message wherever it lives: in the timeline, in a focus or in another conversation. */
export function useTargetNavigation({
  screen,
  presentation,
  dispatch,
  relationsOn,
  timeline,
}: TargetNavigationInputs) {
  const { conversationId, navigationRepository, targetMessageId, onTargetElsewhere } = screen;
  const { strings } = useAppLanguage();
  const [navigation, setNavigation] = useState<NavigationRequest>({ targetMessageId, seq: 0 });
  const [tapNotice, setTapNotice] = useState<{ key: number; reason: NoticeReason } | null>(null);
  const [journeys] = useState(createGeneration);
  const [openedAt] = useState(targetMessageId);
  const showNotice = (reason: NoticeReason) =>
    setTapNotice((last) => ({ key: (last?.key ?? 0) + 1, reason }));

  const arrive = useLatestCallback((request: TargetRequest, target: ConversationTarget | null) => {
    const { messageId, announcement, initial } = request;
    const route = routeToTarget(messageId, target, { conversationId, presentation, relationsOn });
    if (route.kind === "focus") {
      dispatch({ type: "close-focus" });
      dispatch(route.open);
    } else if (initial) {
      return;
    } else if (route.kind === "unavailable") {
      showNotice({ reason: route.reason });
    } else if (route.kind === "elsewhere") {
      if (onTargetElsewhere) onTargetElsewhere(route.conversationId, messageId);
      else showNotice({ reason: "moved", conversationId: route.conversationId, messageId });
    } else if (route.inPlace && timeline.current?.revealInPlace(route.messageId)) {
      if (announcement) announce(announcement);
    } else {
      dispatch({ type: "close-focus" });
      setNavigation(({ seq }) => ({ targetMessageId: route.messageId, seq: seq + 1, announcement }));
    }
  });

  const setOut = useLatestCallback(async (request: TargetRequest) => {
    const isCurrent = journeys.next();
    const target = await navigationRepository
      ?.resolveConversationTarget(request.messageId)
      .then((found) => withStepInReach(found, screen.relationRepository))
      .catch(() => null);
    if (isCurrent()) arrive(request, target ?? null);
  });

  const navigateTo: NavigateTo = useLatestCallback((messageId, origin) => {
    const announcements = { reply: strings.showingOriginal, continuation: strings.showingPreviousThought };
    void setOut({ messageId, announcement: origin && announcements[origin], initial: false });
  });

  useEffect(() => {
    if (targetMessageId) void setOut({ messageId: targetMessageId, initial: targetMessageId === openedAt });
    return journeys.cancel;
  }, [targetMessageId, openedAt, setOut, journeys]);

  return { navigation, navigateTo, tapNotice };
}
