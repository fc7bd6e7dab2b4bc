/*
 * Draws a window onto a conversation in a modal layer, with the menu of its actions beneath. A
 * press on the title or the window's body starts the expansion, whose `progress` runs from 0 to 1
 * and drives both the window's rectangle and the fading of the menu; once it has finished, the
 * expansion calls `onOpen` through the host. Closing and going to the background put the expansion
 * back to rest, and unmounting disposes of it.
 */
import { useEffect, useRef, useState } from "react";
import { ConversationPreviewItems } from "@/conversation/preview/ConversationPreviewItems";
import { PreviewTitle } from "@/conversation/preview/PreviewTitle";
import { usePreviewItems } from "@/conversation/preview/usePreviewItems";
import { ChatBackdropImage } from "@/conversation/screen/chrome/ChatBackdropImage";
import { useChatChrome } from "@/conversation/screen/chrome/useChatChrome";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { css } from "@/design/css";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { useViewport } from "@/design/layers/viewport";
import { MenuRows } from "@/design/menus/MenuRows";
import { moveBetweenRows } from "@/design/menus/menuKeys";
import { Pressable } from "@/design/Pressable";
import { ProgressiveHeaderBackdrop } from "@/design/panes/ProgressiveHeaderBackdrop";
import { motion } from "@/design/theme/tokens";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { showAlert } from "@/platform/alert";
import { appState } from "@/platform/appState";
import { fontScale } from "@/platform/window";
import type { ConversationRowVM } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useSpatialNavigation } from "@/shell/SpatialNavigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { type ConversationAction, type ConversationActionHandler, rowActions } from "../row/rowActions";
import { spokenTitle } from "../row/rowTexts";
import styles from "./ConversationPreview.module.css";
import { createExpansion } from "./expansion";
import { previewGeometry } from "./previewGeometry";

/**
 * The window's radius at rest, in pixels; it shrinks to 0 as the window comes to fill the screen.
 */
const CORNER = 28;
/**
 * The actions are a flat list, so no entry is ever open. A constant keeps the prop's identity from
 * render to render.
 */
const NONE_OPEN: ReadonlySet<string> = new Set();

interface ConversationPreviewProps {
  conversation: ConversationRowVM;
  onClose: () => void;
  /** The window fills the screen. Its owner removes it once the conversation is there. */
  onOpen: (conversationId: string, options?: { spatialEntry: string }) => void;
  /**
   * A choice neither closes the preview nor rests the expansion here; that is left to the owner.
   */
  onAction: ConversationActionHandler;
}

/** A look into a conversation, with its actions beneath. A press makes the window grow into the conversation. */
export function ConversationPreview({ conversation, onClose, onOpen, onAction }: ConversationPreviewProps) {
  const { strings } = useAppLanguage();
  const db = useDatabase();
  const spatial = useSpatialNavigation();
  const viewport = useViewport();
  const chrome = useChatChrome(db, conversation.id);
  const { items, failed } = usePreviewItems(conversation.id);
  // With reduced motion the growth takes no time but still goes through `expand`, so opening
  // follows the same path.
  const duration = useReduceMotion() ? 0 : motion.moderate;
  const menuElement = useRef<HTMLDivElement>(null);
  const actions = rowActions(conversation, strings);
  // The number of actions counts because a taller menu leaves the window less height: with seven
  // rows of 48 px in a viewport 800 high with insets of 24 and 16, the menu takes 348 and the
  // window gets 376.
  const { pane, menu, rowHeight } = previewGeometry(viewport, useStore(fontScale), actions.length);

  // The expansion is created once but calls `host()` anew each time it needs something, and so
  // reaches the callbacks and strings of the latest render.
  const host = useLatestCallback(() => ({
    spatial,
    onOpen: (token: string | undefined) =>
      onOpen(conversation.id, token ? { spatialEntry: token } : undefined),
    onFailure: () => showAlert(strings.loadFailed),
  }));
  // The initializer runs once per mount. A new expansion at each render would lose a growth under
  // way, along with its token.
  const [expansion] = useState(() => createExpansion(host));
  const { progress } = expansion;
  const expanding = useStore(expansion.expanding);
  // On unmount this finishes the token of a growth that was cut short, but leaves alone one that
  // was handed over.
  useEffect(() => expansion.dispose, [expansion]);
  useEffect(
    () => appState.subscribe(() => appState.getSnapshot() === "background" && expansion.rest()),
    [expansion],
  );

  const { localUserId } = db;
  // Spread into both the title's button and the body, so that either starts the same growth.
  // `expand` also ignores a call while one is running.
  const opener = {
    label: `${strings.open} ${spokenTitle(conversation, strings)}`,
    disabled: expanding,
    feedback: "none" as const,
    // The items go along as they stand at the press; nothing here waits for them to load.
    onPress: () => expansion.expand({ conversation, localUserId, items, failed }, duration),
  };
  // Rests first, so that a token already begun is finished now and not only when the owner removes
  // the preview.
  const close = () => {
    expansion.rest();
    onClose();
  };
  // In a viewport 390 wide the window rests at left 16 with a width of 358; at a progress of 0.5
  // it stands at 8px, 374px wide, with a radius of 14px.
  const grows = animatedStyle([progress], () => {
    const between = (from: number, to: number) => `${from + (to - from) * progress.get()}px`;
    return {
      left: between(pane.left, 0),
      top: between(pane.top, 0),
      width: between(pane.width, viewport.width),
      height: between(pane.height, viewport.height),
      borderRadius: between(CORNER, 0),
      "--grown": progress.get(),
    };
  });

  // The items take the viewport's width as soon as the growth starts, so they are laid out for one
  // new width and not for one per frame. The menu is inert from that moment too, though it is
  // still fading.
  return (
    <Layer
      modal
      onBack={close}
      onKey={(event) => menuElement.current && moveBetweenRows(menuElement.current, event)}
      aria-label={spokenTitle(conversation, strings)}
      testID="conversation-preview"
    >
      <div className={styles.stage}>
        <Scrim dims label={strings.done} onPress={close} />
        <div ref={grows} className={styles.window} data-testid="conversation-preview-window">
          {chrome?.backgroundUri && <ChatBackdropImage uri={chrome.backgroundUri} veil={chrome.veil} />}
          <div className={styles.header}>
            <ProgressiveHeaderBackdrop />
            <div className={styles.title}>
              <PreviewTitle conversation={conversation} tags={chrome?.tags} />
              <Pressable {...opener} className={styles.opener} />
            </div>
            <NativeGlassButton symbol="close" label={strings.done} onPress={close} />
          </div>
          {/* No button, whose content a screen reader would skip: the title above is the one. */}
          <Pressable {...opener} as="div" role="group" label={strings.messagesPlural} className={styles.body}>
            <ConversationPreviewItems
              items={items}
              failed={failed}
              localUserId={localUserId}
              width={expanding ? viewport.width : pane.width}
            />
          </Pressable>
        </div>
        <div ref={animatedStyle([progress], () => ({ opacity: 1 - progress.get() }))} inert={expanding}>
          <div
            ref={menuElement}
            role="menu"
            className={styles.menu}
            style={css(menu, { "--menu-row": `${rowHeight}px` })}
          >
            <MenuRows
              actions={actions}
              depth={0}
              openIds={NONE_OPEN}
              onChoose={(id) => onAction(conversation, id as ConversationAction)}
              onToggle={() => {}}
            />
          </div>
        </div>
      </div>
    </Layer>
  );
}
