import { type RefObject, use, useState } from "react";
import { createTextToolsStore } from "@/composer/textTools/textToolsStore";
import { useMorphingComposerTools } from "@/composer/tools/useMorphingComposerTools";
import { countRender } from "@/diagnostics/performanceProbes";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import type { FocusKind } from "@/drafts/types";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useOnChange } from "@/lib/useOnChange";
import type { MessageWithRelation } from "@/repositories/client";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useIsFocused } from "@/shell/navigation/navigation";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { closeKeyboardHold, openKeyboardHold } from "@/surfaces/keyboard/keyboardHold";
import { useConversationMarks } from "../marks/useConversationMarks";
import type { MessageMenuHandle } from "../operations/NativeMessageMenu";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import { useScreenActions } from "./actions/useScreenActions";
import { BenchmarkContext } from "./benchmarkContext";
import { useChatBackdrop } from "./chrome/useChatBackdrop";
import { useFieldFocusOnArrival } from "./dock/useFieldFocusOnArrival";
import { useFirstChat } from "./dock/useFirstChat";
import { createAttachmentEdits } from "./edits/attachmentEdits";
import { useFocusLayer } from "./focusLayer/useFocusLayer";
import { useInfoReveal } from "./info/useInfoReveal";
import { useFollowing } from "./navigation/useFollowing";
import { useTargetNavigation } from "./navigation/useTargetNavigation";
import { basePresentation, timelineIsActive, viewportPresentation } from "./presentation";
import { type ProvenanceRequest, useProvenance } from "./selection/useProvenance";
import { useReturnedWords } from "./selection/useReturnedWords";
import { useScreenSelection } from "./selection/useScreenSelection";
import { useConversationRecord } from "./useConversationRecord";
import { usePresentation } from "./usePresentation";
import { useReadiness } from "./useReadiness";
import { useScreenGeometry } from "./useScreenGeometry";
import { useTracedMenuSession } from "./useTracedMenuSession";

export interface ConversationScreenProps {
  /** A screen serves one conversation for its whole life: give it this id as its `key`. */
  conversationId: string;
  /** The message to open at. */
  targetMessageId: string | undefined;
  /** The kind of answer to that message whose view, with the unsent text, is to open. */
  targetDraft?: FocusKind;
  /** The originals to show from the start. */
  initialProvenance: ProvenanceRequest | undefined;
  /** Each increase opens the customisation sheet. */
  renameRequest: number;
  /** The composer may open. */
  composerEnabled: boolean;
  /** A picture of the conversation still lies over it, and it takes no input. */
  waiting: boolean;
  /** Called once, when everything of the first picture stands in its place. */
  onPresentationReady: (() => void) | undefined;
}

/** Joins the pieces of state that several views of the screen share. Nothing in it changes with a key press. */
export function useConversationScreen(
  {
    conversationId,
    targetMessageId,
    targetDraft,
    initialProvenance,
    renameRequest,
    composerEnabled,
    waiting,
    onPresentationReady,
  }: ConversationScreenProps,
  timeline: RefObject<TimelineFollowHandle | null>,
  menuRef: RefObject<MessageMenuHandle | null>,
) {
  const db = useDatabase();
  const composerDrafts = useComposerDraftStore();
  const active = useIsFocused();
  const backdrop = useChatBackdrop(conversationId);
  const { record, amend } = useConversationRecord(conversationId, backdrop.chrome, active);
  const marks = useConversationMarks(conversationId);
  const geometry = useScreenGeometry(conversationId);
  const [renaming, setRenaming] = useState(false);
  useOnChange(renameRequest, () => setRenaming(renameRequest > 0));

  const [built, setBuilt] = useState(false);
  const onBuilt = useLatestCallback(() => {
    countRender("why_built");
    setBuilt(true);
  });
  const benchmark = use(BenchmarkContext);
  const composerOn = !benchmark && (composerEnabled || (onPresentationReady !== undefined && built));
  const canModify = composerOn && record.archived === false;
  const session = composerOn ? composerDrafts.session(conversationId) : null;

  const { menuSession, hold, watchLayout } = useTracedMenuSession();
  const [textTools] = useState(() =>
    createTextToolsStore({ open: () => openKeyboardHold(hold), close: () => closeKeyboardHold(hold) }),
  );
  const tools = useMorphingComposerTools();
  const [edits] = useState(() => createAttachmentEdits(db.assets, conversationId));
  const [focusRequest, setFocusRequest] = useState(0);
  const requestKeyboard = () => setFocusRequest((count) => count + 1);
  const { firstChat, headerless, endFirstChat } = useFirstChat(
    conversationId,
    record,
    canModify,
    requestKeyboard,
  );
  const opensAtMessage = targetMessageId !== undefined || initialProvenance !== undefined;
  useFieldFocusOnArrival(canModify && !waiting, opensAtMessage, requestKeyboard);

  const [presentation, commands] = usePresentation({ session, active, canModify, requestKeyboard });
  const { dispatch } = commands;
  const focusLayer = useFocusLayer(presentation, commands.goBack);
  const expanded = presentation.kind === "composer-expanded";
  useDomainEvents(db.events, (event) => {
    if (event.conversationId !== conversationId) return;
    if (event.type === "conversation.deleted") dispatch({ type: "close-focus" });
    if (event.type === "message.deleted") dispatch({ type: "message-deleted", messageId: event.messageId });
  });

  const provenance = useProvenance(initialProvenance);
  const targets = useTargetNavigation({
    conversationId,
    targetMessageId,
    targetDraft,
    opensProvenance: initialProvenance !== undefined,
    presentation,
    dispatch,
    active,
    relationsOn: composerOn,
    provenanceShown: provenance.shown !== null,
    openProvenance: provenance.open,
    closeProvenance: provenance.close,
    timeline,
  });
  const { navigateTo } = targets;
  const following = useFollowing(conversationId, timeline, navigateTo);
  const selection = useScreenSelection({
    conversationId,
    active,
    canModify,
    presentation,
    dispatch,
    onBegin: () => menuSession.release("action"),
    onCombined: following.goToNew,
  });
  const info = useInfoReveal(
    active &&
      !benchmark &&
      !record.missing &&
      !renaming &&
      timelineIsActive(presentation) &&
      !selection.sheetOpen,
    tools,
  );
  useReturnedWords(selection, active && presentation.kind === "timeline" && !info.presented);
  const actions = useScreenActions({
    conversationId,
    canModify,
    commands,
    toggleMark: marks.toggle,
    selection,
    info,
    openProvenance: provenance.open,
    navigateTo,
    requestKeyboard,
    menuRef,
  });

  function onMessageSent(message: MessageWithRelation) {
    endFirstChat();
    const { id: currentId, continuation } = message;
    if (continuation) dispatch({ type: "step-sent", fromId: continuation.targetMessageId, currentId });
    if (basePresentation(presentation).kind === "timeline") following.followSent(message);
  }

  useReadiness({
    contentReady: record.settled && (built || record.missing),
    chromeReady: geometry.headerMeasured && backdrop.tagsLoaded && (geometry.dockMeasured || !canModify),
    onReady: onPresentationReady,
  });

  useChangeCauses({ built });

  return {
    conversationId,
    /** The screen is the top one. */
    active,
    record,
    amend,
    backdrop,
    marks,
    geometry,
    /** What the header hides of the timeline. A new first conversation has none. */
    topInset: headerless ? geometry.safeTop : geometry.header,
    headerShown: !headerless && !focusLayer.on && !expanded,
    /** The customisation sheet is open. */
    renaming,
    setRenaming,
    onBuilt: onPresentationReady && onBuilt,
    benchmark,
    composerOn,
    canModify,
    menuSession,
    hold,
    watchLayout,
    textTools,
    /** The menu of the composer's "+". */
    tools,
    /** Where edited photos and trimmed videos go. */
    edits,
    focusRequest,
    requestKeyboard,
    firstChat,
    presentation,
    commands,
    expanded,
    /** Another surface stands in the composer's place. */
    composerConcealed: selection.running || actions.excerpts.selecting !== null,
    editBubble: viewportPresentation(presentation).kind === "edit-focus",
    /** The timeline is in front, and no focus still fades over it. */
    timelineShown: timelineIsActive(presentation) && !focusLayer.visible,
    focusLayer,
    /** The reveal of the info pages. */
    info,
    targets,
    following,
    selection,
    provenance,
    actions,
    onMessageSent,
  };
}

export type ScreenState = ReturnType<typeof useConversationScreen>;

/** What every view of the screen takes. */
export interface ScreenProps {
  screen: ScreenState;
}
