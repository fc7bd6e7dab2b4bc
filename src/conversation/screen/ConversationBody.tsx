/*
 * Lays out the conversation's viewport with the composer docked over the same surface, then an
 * archive notice and the keyboard's slot below. The screen's state decides which of them appear
 * and in which form the composer is drawn. The formatting tools and the slot share one keyboard
 * hold: the tools' store opens and closes it, and the slot is given the same one.
 */
import { type RefObject, useState } from "react";
import { KeyboardSlot } from "@/composer/textTools/KeyboardSlot";
import { createTextToolsStore } from "@/composer/textTools/textToolsStore";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import { closeKeyboardHold, type KeyboardHold, openKeyboardHold } from "@/surfaces/keyboard/keyboardHold";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import styles from "./ConversationScreen.module.css";
import { ConversationViewport } from "./ConversationViewport";
import { ArchivedNotice } from "./dock/ArchivedNotice";
import { ComposerDock } from "./dock/ComposerDock";
import { ScreenComposer } from "./dock/ScreenComposer";
import { viewportPresentation } from "./presentation";
import type { ConversationScreenProps } from "./screenProps";
import type { ScreenState } from "./useConversationScreen";

/**
 * The surface calls onTouch in the capture phase, so it runs before the handlers of whatever was
 * touched inside. The notice and the keyboard's slot lie outside the surface.
 */
interface ConversationBodyProps {
  screen: ConversationScreenProps;
  state: ScreenState;
  timelineRef: RefObject<TimelineFollowHandle | null>;
  hold: KeyboardHold;
  onTouch(): void;
}

/** From the top down: the viewport, the composer's dock, and the room of the keyboard. */
export function ConversationBody({ screen, state, timelineRef, hold, onTouch }: ConversationBodyProps) {
  const { presentation, canModify, focusLayer } = state;
  // Where this and editBubble are both true, the dock takes the expanded form, because that is
  // tested first.
  const expanded = presentation.kind === "composer-expanded";
  const editBubble = viewportPresentation(presentation).kind === "edit-focus";
  // The slot's tuck is this inset less spacing.sm, and never below 0, so a screen without a bottom
  // inset gets 0. It is also 0 without a composer or with the edit bubble.
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  // The initializer runs once per mount, so the panel's state outlasts later draws. Its callbacks
  // keep the hold of that first draw.
  const [textTools] = useState(() =>
    createTextToolsStore({ open: () => openKeyboardHold(hold), close: () => closeKeyboardHold(hold) }),
  );

  return (
    <>
      <div className={styles.surface} onPointerDownCapture={onTouch}>
        <ConversationViewport screen={screen} state={state} timelineRef={timelineRef} />
        {canModify && (
          <ComposerDock
            form={expanded ? "expanded" : editBubble ? "editBubble" : "docked"}
            countLabel={focusLayer.countLabel}
            firstChat={state.firstChat}
            concealed={state.actions.excerpts.selecting !== null}
            onHeightChange={state.geometry.onDockHeight}
          >
            <ScreenComposer
              screen={screen}
              expanded={expanded}
              editBubble={editBubble}
              contextual={focusLayer.visible && !expanded}
              focusRequest={state.focusRequest}
              textTools={textTools}
              onExpandedChange={state.commands.setExpanded}
              onMessageSent={state.onMessageSent}
            />
          </ComposerDock>
        )}
      </div>
      {state.composerOn && state.record.archived && <ArchivedNotice />}
      <KeyboardSlot
        store={textTools}
        hold={hold}
        tuck={canModify && !editBubble ? Math.max(0, bottomInset - spacing.sm) : 0}
        smooth={false}
      />
    </>
  );
}
