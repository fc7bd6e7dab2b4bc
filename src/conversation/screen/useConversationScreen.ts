import { type RefObject, useState } from "react";
import { countRender } from "@/diagnostics/performanceProbes";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { Message } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { useDomainEvents } from "@/shell/useDomainEvents";
import type { MessageMenuHandle } from "../operations/NativeMessageMenu";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import { useScreenActions } from "./actions/useScreenActions";
import { useChatBackdrop } from "./chrome/useChatBackdrop";
import { useFirstChat } from "./dock/useFirstChat";
import { useFocusLayer } from "./focusLayer/useFocusLayer";
import { useFollowing } from "./navigation/useFollowing";
import { useTargetNavigation } from "./navigation/useTargetNavigation";
import { basePresentation } from "./presentation";
import type { ConversationScreenProps } from "./screenProps";
import { useConversationRecord } from "./useConversationRecord";
import { usePresentation } from "./usePresentation";
import { useReadiness } from "./useReadiness";
import { useScreenGeometry } from "./useScreenGeometry";

/** Joins the screen's pieces of state. Nothing in it changes with a key press. */
export function useConversationScreen(
  screen: ConversationScreenProps,
  timeline: RefObject<TimelineFollowHandle | null>,
  menuRef: RefObject<MessageMenuHandle | null>,
) {
  const { conversationId, composerEnabled = true, active = true, onPresentationReady } = screen;
  const { record, amend } = useConversationRecord(screen);
  const backdrop = useChatBackdrop(conversationId, useOptionalDatabase());
  const geometry = useScreenGeometry(conversationId);

  const [built, setBuilt] = useState(false);
  const onBuilt = useLatestCallback(() => {
    countRender("why_built");
    setBuilt(true);
  });
  const composerOn = composerEnabled || (onPresentationReady !== undefined && built);
  const canModify = composerOn && record.archived === false;
  const relationsOn = composerOn && screen.relationRepository !== undefined;
  const session = composerOn ? screen.composerDrafts.session(conversationId) : null;

  const [focusRequest, setFocusRequest] = useState(0);
  const requestKeyboard = () => setFocusRequest((count) => count + 1);
  const { firstChat, endFirstChat } = useFirstChat(conversationId, canModify, requestKeyboard);

  const [presentation, commands] = usePresentation({ session, active, canModify, requestKeyboard });
  const { dispatch } = commands;
  const focusLayer = useFocusLayer(presentation);
  useDomainEvents(screen.events, (event) => {
    if (event.conversationId !== conversationId) return;
    if (event.type === "conversation.deleted") dispatch({ type: "close-focus" });
    if (event.type === "message.deleted") session?.noteMessageDeleted(event.messageId);
  });

  const targets = useTargetNavigation({ screen, presentation, dispatch, relationsOn, timeline });
  const following = useFollowing(screen, timeline, targets.navigateTo);
  const actions = useScreenActions({ screen, canModify, relationsOn, commands, requestKeyboard, menuRef });

  function onMessageSent(message: Message) {
    endFirstChat();
    if (basePresentation(presentation).kind === "timeline") following.followSent(message);
  }

  useReadiness({
    contentReady: record.settled && (built || record.missing),
    chromeReady: geometry.headerMeasured && backdrop.tagsLoaded && (geometry.dockMeasured || !canModify),
    onReady: onPresentationReady,
  });

  const { title, archived, pinned, duplicated, missing } = record;
  useChangeCauses({
    ...{ title, archived, pinned, duplicated, missing, built, presentation, firstChat, focusRequest, active },
    header: geometry.header,
    dock: geometry.dock,
    insetTop: geometry.safeTop,
    avatar: backdrop.avatar,
    headerTags: backdrop.headerTags,
    backgroundUri: backdrop.backgroundUri,
    navigation: targets.navigation,
    tapNotice: targets.tapNotice,
    following: following.following,
    sentWhileReading: following.sentWhileReading,
    focusHeaderHeight: focusLayer.headerHeight,
    selecting: actions.excerpts.selecting,
    deleteAsk: actions.deleteAsk,
    calendarFeedback: actions.calendarFeedback,
  });

  return {
    active,
    record,
    amend,
    backdrop,
    geometry,
    /** What the header hides of the timeline. The first conversation has none. */
    topInset: firstChat ? geometry.safeTop : geometry.header,
    onBuilt,
    composerOn,
    canModify,
    relationsOn,
    focusRequest,
    firstChat,
    presentation,
    commands,
    focusLayer,
    targets,
    following,
    actions,
    onMessageSent,
  };
}

export type ScreenState = ReturnType<typeof useConversationScreen>;
