/*
 * Puts one conversation on screen. `useConversationScreen` turns the props into a single `screen`
 * object, and the views below read their state and handlers from it. `timelineRef` and `menuRef`
 * go both to that hook and to the views, so the hook's code can reach the mounted timeline and
 * menu, while `infoButtonRef` links the header with `InfoReveal`. A missing conversation gets the
 * header and a message instead of the timeline, and the sheets and hosts at the end of the tree
 * are rendered in either case.
 */
import { memo, type RefObject, useEffect, useRef } from "react";
import { Text } from "@/design/Text";
import { countRender } from "@/diagnostics/performanceProbes";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { MessageMenuHandle } from "../operations/NativeMessageMenu";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import { ActionSurfaces } from "./actions/ActionSurfaces";
import { CellContexts } from "./CellContexts";
import styles from "./ConversationScreen.module.css";
import { ConversationViewport } from "./ConversationViewport";
import { ScreenBackground } from "./chrome/ScreenBackground";
import { ArchivedNotice } from "./dock/ArchivedNotice";
import { ComposerDock } from "./dock/ComposerDock";
import { ScreenComposer } from "./dock/ScreenComposer";
import { ScreenKeyboardSlot } from "./dock/ScreenKeyboardSlot";
import { ScreenEdits } from "./edits/ScreenEdits";
import { ScreenCustomization } from "./header/ScreenCustomization";
import { ScreenHeader } from "./header/ScreenHeader";
import { InfoReveal } from "./info/InfoReveal";
import { TapNotice } from "./navigation/TapNotice";
import { ScreenMergePreview } from "./selection/ScreenMergePreview";
import { SelectionSheets } from "./selection/SelectionSheets";
import { ScreenTools } from "./tools/ScreenTools";
import {
  type ConversationScreenProps,
  type ScreenProps,
  useConversationScreen,
} from "./useConversationScreen";
import { useScreenChangeCauses } from "./useScreenChangeCauses";
import { ScreenViewerHost } from "./viewer/ScreenViewerHost";

function MissingConversation() {
  const { strings } = useAppLanguage();
  // `backed` is a plain class name and not one from the CSS module, so its rule has to live in a
  // global stylesheet under exactly that name.
  return (
    <Text as="p" color="textSecondary" align="center" selectable className={styles.missing}>
      <span className="backed">{strings.conversationUnavailable}</span>
    </Text>
  );
}

interface ConversationSurfaceProps extends ScreenProps {
  /**
   * Holds null until the timeline has mounted, so readers have to go through `current?.`.
   */
  timelineRef: RefObject<TimelineFollowHandle | null>;
}

/** The viewport, and under it the composer's dock or the notice that takes its place. */
function ConversationSurface({ screen, timelineRef }: ConversationSurfaceProps) {
  // The press is caught in the capture phase, so the menu session is released before the timeline
  // or the composer handles the same press. The dock's form is picked in order: an expanded
  // composer wins over an edit bubble, so with both set the form is "expanded", and with neither
  // it is "docked".
  return (
    <>
      <div className={styles.surface} onPointerDownCapture={() => screen.menuSession.release("touch")}>
        <ConversationViewport screen={screen} timelineRef={timelineRef} />
        {screen.canModify && (
          <ComposerDock
            form={screen.expanded ? "expanded" : screen.editBubble ? "editBubble" : "docked"}
            countLabel={screen.focusLayer.countLabel}
            firstChat={screen.firstChat && !screen.selection.running}
            concealed={screen.composerConcealed}
            onHeightChange={screen.geometry.onDockHeight}
            watchLayout={screen.watchLayout}
          >
            <ScreenComposer screen={screen} />
          </ComposerDock>
        )}
      </div>
      {screen.composerOn && screen.record.archived && <ArchivedNotice />}
    </>
  );
}

/** The whole screen of one conversation. Its views each take `screen`, and keep what only they need. */
export const ConversationScreen = memo(function ConversationScreenBase(props: ConversationScreenProps) {
  // There is no dependency list on purpose: the effect runs after each committed render, also
  // those that state inside the hook causes and `memo` can't prevent.
  useEffect(() => countRender("conversation_screen"));
  const timelineRef = useRef<TimelineFollowHandle>(null);
  // Filled by the menu inside `ActionSurfaces`, so it stays null while the conversation is
  // missing.
  const menuRef = useRef<MessageMenuHandle>(null);
  // The header that receives this ref isn't rendered while `headerShown` is false, so the ref can
  // be null even when the conversation is there.
  const infoButtonRef = useRef<HTMLElement>(null);
  const screen = useConversationScreen(props, timelineRef, menuRef);
  useScreenChangeCauses(props, screen);

  // `CellContexts` wraps the card as well as the tools and action surfaces, so a view that needs
  // those contexts must stay within it. The five views after the branch are outside it. They keep
  // their place in the tree when `missing` flips, so React keeps their state.
  return (
    <main className={styles.screen} data-testid="conversation-screen">
      {screen.backdrop.chatBackdrop}
      {screen.record.missing ? (
        <>
          <ScreenHeader screen={screen} />
          <MissingConversation />
        </>
      ) : (
        <CellContexts screen={screen}>
          {/* What lifts or pulls the conversation wraps this card; the keyboard's room stays outside. */}
          <InfoReveal screen={screen} timelineRef={timelineRef} infoButtonRef={infoButtonRef}>
            <ScreenMergePreview screen={screen}>
              <div className={styles.card}>
                {screen.headerShown && <ScreenHeader screen={screen} infoButtonRef={infoButtonRef} />}
                <ConversationSurface screen={screen} timelineRef={timelineRef} />
              </div>
            </ScreenMergePreview>
          </InfoReveal>
          <ScreenKeyboardSlot screen={screen} />
          <ScreenTools screen={screen} />
          <TapNotice screen={screen} />
          <ActionSurfaces screen={screen} menuRef={menuRef} />
        </CellContexts>
      )}
      <SelectionSheets screen={screen} />
      <ScreenCustomization screen={screen} />
      <ScreenBackground screen={screen} />
      <ScreenEdits screen={screen} />
      <ScreenViewerHost screen={screen} />
    </main>
  );
});
