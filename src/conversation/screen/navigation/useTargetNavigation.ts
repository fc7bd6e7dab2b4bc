import { type Dispatch, type RefObject, useEffect, useRef, useState } from "react";
import type { FocusKind } from "@/drafts/types";
import { createGeneration } from "@/lib/generation";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { announce } from "@/platform/announce";
import type { ConversationTarget, RelationType, UnavailableTargetReason } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { takePendingJump } from "../../marks/pendingJump";
import { type ConversationParams, conversationHref } from "../../shared/conversationHref";
import type { TimelineFollowHandle } from "../../timeline/timelineProps";
import { basePresentation, type ConversationPresentation, openViews } from "../presentation";
import type { PresentationAction } from "../presentationReducer";
import { routeToTarget } from "./targetRoute";

/** Where the timeline is asked to stand. A new `seq` asks again, also for the same message. */
export interface NavigationRequest {
  targetMessageId: string | undefined;
  seq: number;
  announcement?: string;
}

type NoticeReason = { reason: UnavailableTargetReason };

/** `origin` says which kind of quote was followed. */
export type NavigateTo = (messageId: string, origin?: RelationType) => void;

interface TargetRequest {
  messageId: string;
  announcement?: string;
  /** The timeline opens at this message by itself, and reports when it can't. */
  initial: boolean;
  draft?: FocusKind;
}

const NO_TARGET = {
  focusMessage: undefined,
  draft: undefined,
  provenanceOf: undefined,
  provenanceSource: undefined,
} satisfies Partial<ConversationParams>;

interface TargetNavigationInputs {
  conversationId: string;
  targetMessageId: string | undefined;
  targetDraft: FocusKind | undefined;
  /** The screen opens with the originals of its target shown, so that needs no looking up. */
  opensProvenance: boolean;
  presentation: ConversationPresentation;
  dispatch: Dispatch<PresentationAction>;
  active: boolean;
  relationsOn: boolean;
  provenanceShown: boolean;
  openProvenance(destinationMessageId: string, emphasizedSourceId: string): void;
  closeProvenance(): void;
  timeline: RefObject<TimelineFollowHandle | null>;
}

/**
 * Leads to a message wherever it lives: in the timeline, in a focus, in a combined message or in another
 * conversation. A running selection stays.
 */
export function useTargetNavigation({
  conversationId,
  targetMessageId,
  targetDraft,
  opensProvenance,
  presentation,
  dispatch,
  active,
  relationsOn,
  provenanceShown,
  openProvenance,
  closeProvenance,
  timeline,
}: TargetNavigationInputs) {
  const db = useDatabase();
  const router = useRouter();
  const { strings } = useAppLanguage();
  const [navigation, setNavigation] = useState<NavigationRequest>({ targetMessageId, seq: 0 });
  const [tapNotice, setTapNotice] = useState<{ key: number; reason: NoticeReason } | null>(null);
  const [requests] = useState(createGeneration);
  const [openedAt] = useState(targetMessageId);
  const showNotice = (reason: NoticeReason) =>
    setTapNotice((last) => ({ key: (last?.key ?? 0) + 1, reason }));

  const goElsewhere = (id: string, messageId: string) => router.replace(conversationHref(id, messageId));

  /** To call when the view that the route's target has opened is left: a restart would open it again. */
  const forgetTarget = useLatestCallback(() => {
    const { top } = router.state.getSnapshot();
    if (targetMessageId && top.params.focusMessage === targetMessageId) router.setParams(NO_TARGET);
  });
  const views = Number(provenanceShown) + openViews(basePresentation(presentation));
  const viewsBefore = useRef(0);
  const viewsAtTarget = useRef(1);
  useEffect(() => {
    // Only the top screen can change its route. A view that closed beneath it is noticed on the way back.
    if (!active) return;
    if (views < viewsBefore.current && views < viewsAtTarget.current) forgetTarget();
    viewsBefore.current = views;
  }, [active, views, forgetTarget]);

  const arrive = useLatestCallback((request: TargetRequest, target: ConversationTarget | null) => {
    const { messageId, announcement, initial, draft } = request;
    const screen = { conversationId, presentation, relationsOn };
    const route = routeToTarget(messageId, target, screen, draft);
    if (route.kind === "timeline" && route.combinedInto) openProvenance(route.combinedInto, messageId);
    else if (!initial) closeProvenance();
    if (route.kind === "focus") {
      if (messageId !== targetMessageId) forgetTarget();
      // A reply to a reply opens with the views that lead to it, and Back closes one at a time.
      viewsAtTarget.current = ("path" in route.open && route.open.path?.length) || 1;
      dispatch({ type: "close-focus" });
      dispatch(route.open);
    } else if (initial) {
      return;
    } else if (route.kind === "unavailable") {
      showNotice({ reason: route.reason });
    } else if (route.kind === "elsewhere") {
      goElsewhere(route.conversationId, messageId);
    } else if (route.inPlace && timeline.current?.revealInPlace(route.messageId)) {
      if (announcement) announce(announcement);
    } else {
      dispatch({ type: "close-focus" });
      setNavigation(({ seq }) => ({ targetMessageId: route.messageId, seq: seq + 1, announcement }));
    }
  });

  const resolve = useLatestCallback(async (request: TargetRequest) => {
    const isCurrent = requests.next();
    const target = await db.navigation.resolveConversationTarget(request.messageId).catch(() => null);
    if (isCurrent()) arrive(request, target ?? null);
  });

  const navigateTo: NavigateTo = useLatestCallback((messageId, origin) => {
    const announcements = { reply: strings.showingOriginal, continuation: strings.showingPreviousThought };
    void resolve({ messageId, announcement: origin && announcements[origin], initial: false });
  });

  useEffect(() => {
    const initial = targetMessageId === openedAt;
    if (targetMessageId && !(initial && opensProvenance))
      void resolve({ messageId: targetMessageId, initial, draft: targetDraft });
  }, [targetMessageId, targetDraft, opensProvenance, openedAt, resolve]);
  useEffect(() => requests.cancel, [requests]);

  useEffect(() => {
    const jump = active ? takePendingJump(conversationId) : undefined;
    if (jump) navigateTo(jump);
  }, [active, conversationId, navigateTo]);

  return { navigation, navigateTo, goElsewhere, tapNotice };
}
