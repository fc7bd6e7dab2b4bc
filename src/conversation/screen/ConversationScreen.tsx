import { memo, useEffect, useRef } from "react";
import { countRender } from "@/diagnostics/performanceProbes";
import type { MessageMenuHandle } from "../operations/NativeMessageMenu";
import { useMessageMenuSession } from "../operations/useMessageMenuSession";
import { TargetUnavailableNotice } from "../timeline/TargetUnavailableNotice";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import { ActionSurfaces } from "./actions/ActionSurfaces";
import { CellContexts } from "./CellContexts";
import { ConversationBody } from "./ConversationBody";
import styles from "./ConversationScreen.module.css";
import { ScreenHeader } from "./header/ScreenHeader";
import { MissingConversation } from "./MissingConversation";
import type { ConversationScreenProps } from "./screenProps";
import { useConversationScreen } from "./useConversationScreen";

/** The whole screen of one conversation. */
export const ConversationScreen = memo(function ConversationScreenBase(screen: ConversationScreenProps) {
  useEffect(() => countRender("conversation_screen"));
  const timelineRef = useRef<TimelineFollowHandle>(null);
  const menuRef = useRef<MessageMenuHandle>(null);
  const menus = useMessageMenuSession();
  const state = useConversationScreen(screen, timelineRef, menuRef);
  const { record, backdrop, focusLayer, canModify, topInset } = state;
  const { tapNotice, navigateTo } = state.targets;

  const covered = state.firstChat || focusLayer.on || state.presentation.kind === "composer-expanded";
  return (
    <main className={styles.screen} data-testid="conversation-screen">
      {backdrop.chatBackdrop}
      {/* The header is the only way out of a conversation that is gone. */}
      {(record.missing || !covered) && (
        <ScreenHeader
          screen={screen}
          record={record}
          amend={state.amend}
          backdrop={backdrop}
          onHeightChange={state.geometry.onHeaderHeight}
        />
      )}
      {record.missing ? (
        <MissingConversation />
      ) : (
        <CellContexts
          conversationId={screen.conversationId}
          canUndoRelations={canModify && screen.undoMessageRelation !== undefined}
          menuSession={menus.session}
          navigateTo={navigateTo}
        >
          <ConversationBody
            screen={screen}
            state={state}
            timelineRef={timelineRef}
            hold={menus.hold}
            onTouch={() => menus.session.release("touch")}
          />
          {tapNotice && (
            <TargetUnavailableNotice
              key={tapNotice.key}
              reason={tapNotice.reason}
              topInset={focusLayer.on ? Math.max(topInset, focusLayer.headerHeight) : topInset}
            />
          )}
          <ActionSurfaces screen={screen} actions={state.actions} canModify={canModify} menuRef={menuRef} />
        </CellContexts>
      )}
    </main>
  );
});
