/*
 * Lays the screen's props, its state and a few shared stores out under flat names and hands them
 * to the diagnostics at every render. The values come from the same hooks and records that the
 * screen draws from, so a changed entry points to what changed. Nothing is returned, and nothing
 * here alters the screen.
 */
import { useTheme } from "@/design/theme/useTheme";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useStore } from "@/lib/useStore";
import { frameSize, safeAreaInsets } from "@/platform/window";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ConversationScreenProps, ScreenState } from "./useConversationScreen";

/** Counts what changed between two drawings of the screen. State that one view keeps is counted in that view. */
export function useScreenChangeCauses(props: ConversationScreenProps, screen: ScreenState): void {
  // These are the hooks' records as the screen holds them. Single fields are taken from them
  // below, because a record can be new while its fields are the same.
  const { record, geometry, backdrop, targets, following, actions, selection, provenance, info } = screen;
  const db = useDatabase();
  // Some entries call hooks inside this literal. They run in the order in which they stand, so
  // none of them may become conditional. The selectors take one number each: a window that changes
  // its width alone leaves `windowHeight` equal.
  useChangeCauses({
    composerEnabledProp: props.composerEnabled,
    onPresentationReady: props.onPresentationReady,
    targetMessageId: props.targetMessageId,
    renameRequest: props.renameRequest,
    initialProvenance: props.initialProvenance,
    active: screen.active,

    database: db,
    timelineRepository: db.timeline,
    composerDrafts: useComposerDraftStore(),
    theme: useTheme(),
    strings: useAppLanguage().strings,
    windowHeight: useStore(frameSize, (size) => size.height),
    insetTop: geometry.safeTop,
    insetBottom: useStore(safeAreaInsets, (insets) => insets.bottom),

    title: record.title,
    archived: record.archived,
    pinned: record.pinned,
    duplicated: record.duplicated,
    missing: record.missing,
    marks: screen.marks,
    avatar: backdrop.avatar,
    headerTags: backdrop.headerTags,
    backgroundUri: backdrop.backgroundUri,
    chatBackdrop: backdrop.chatBackdrop,

    header: geometry.header,
    dock: geometry.dock,
    focusHeaderHeight: screen.focusLayer.headerHeight,
    presentation: screen.presentation,
    firstChat: screen.firstChat,
    focusRequest: screen.focusRequest,
    renaming: screen.renaming,
    navigation: targets.navigation,
    tapNotice: targets.tapNotice,
    following: following.following,
    sentWhileReading: following.sentWhileReading,
    selecting: actions.excerpts.selecting,
    deleteAsk: actions.deleteAsk,
    provenance: provenance.shown,
    mergeHighlight: provenance.highlight,
    info: info.presented,
    galleryRequest: info.galleryRequest,

    // Whole records of the hooks. One that is new although nothing above has changed doesn't keep its identity.
    pMerge: selection,
    pTools: screen.tools,
    pInfo: info,
    pMarks: screen.marks,
    pMenu: screen.menuSession,
  });
}
