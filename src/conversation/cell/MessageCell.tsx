/*
 * Puts one message together: the focusable canvas, the menu round the bubble, the captions above
 * it and the summary of replies below. The actions host from the context makes the difference
 * between a live cell and a read-only one. cellLayout turns props, host, marks and font size into
 * one layout, which the label, the captions and the bubble share, so that they agree. The pointer
 * opens the menu through MessagePopover, the keyboard through its ref, and both end in the host's
 * `run`.
 */
import { type KeyboardEvent, type MouseEvent, memo, useContext, useRef } from "react";
import { classes, css, type StyleFragment } from "@/design/css";
import type { MenuViewHandle } from "@/design/menus/MenuView";
import { useSendEntry } from "@/design/motion/useSendEntry";
import { spacing } from "@/design/theme/tokens";
import { countRender } from "@/diagnostics/performanceProbes";
import { useStore } from "@/lib/useStore";
import { TAIL_ROOM } from "@/message/bubble/outline";
import { keysLead } from "@/platform/input/whoLeads";
import { presentNoon } from "@/platform/presentDay";
import { fontScale } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { Bubble } from "./Bubble";
import { CaptionAbove } from "./CaptionAbove";
import { CAPTION_THOUGHT_RISE } from "./CaptionThought";
import { cellLayout } from "./cellLayout";
import { type MessageCellProps, messageCellPropsEqual } from "./cellProps";
import { captionsOf, cellLabel } from "./cellSpeech";
import {
  ArrivalCompensationContext,
  LiftedMessageContext,
  MessageActionsContext,
  useMessageMarkState,
} from "./contexts";
import styles from "./MessageCell.module.css";
import { MessagePopover } from "./MessagePopover";
import { ReplySummary } from "./ReplySummary";
import { ResourceBubbleRow } from "./ResourceBubble";
import { useMessageActions } from "./useMessageActions";

/** Up to here the time and a video's length have room beside each other. */
const USUAL_FONT_SCALE = 1.05;

/**
 * Padding on the side where the layout reserves room for the tail; without such room no style is
 * set.
 */
const TAIL_PADDING = { left: { paddingLeft: TAIL_ROOM }, right: { paddingRight: TAIL_ROOM } };

/** The stylesheet takes the bubble's limit from the canvas's width, so no cell has to measure itself. */
function canvasStyle({ canvasWidth = 0 }: MessageCellProps, captionRises: boolean): StyleFragment {
  // Zero, which is also the default, and an infinite width set no cap. Captions that rise need
  // their 18 pixels on top of the small spacing, or the cloud would run into what stands above.
  return {
    "--canvas-cap": canvasWidth > 0 && Number.isFinite(canvasWidth) ? `${canvasWidth}px` : undefined,
    paddingTop: captionRises ? spacing.xs + CAPTION_THOUGHT_RISE : undefined,
  };
}

/** The keys that do on the focused message what a long press does. */
function isOpeningKey(event: KeyboardEvent): boolean {
  // A held key would open the menu again and again, and combinations with these modifiers belong
  // to the browser or the system.
  if (event.repeat || event.ctrlKey || event.metaKey || event.altKey) return false;
  // With Shift just F10 counts, so Shift+Enter does nothing here.
  return event.shiftKey ? event.key === "F10" : event.key === "Enter" || event.key === " ";
}

/** The menu key does it too, but sends the same event as a right click beside the bubble. */
function isMenuKey(event: MouseEvent): boolean {
  // Button 2 is a real right click, which is left to the popover. Other context menu events count
  // only while the keyboard leads.
  return event.button !== 2 && keysLead();
}

/**
 * Wrapped in `memo` at the end, with its own comparison of props. A new prop that changes the
 * drawing has to be part of that comparison, or cells keep their old look. Contexts and stores
 * redraw a cell regardless of it.
 */
export function MessageCellBase(cell: MessageCellProps) {
  // Counts real draws: a render that the memo skips never gets here.
  countRender("message_cell");
  const { message, derivedPanel = false, focusPreview = false } = cell;
  const host = useContext(MessageActionsContext);
  const language = useAppLanguage();
  const marks = useMessageMarkState(message.id);
  const lifted = useStore(useContext(LiftedMessageContext), (id) => id === message.id);
  // Strictly greater, so a scale of exactly 1.05 still counts as usual and 1.1 as enlarged.
  const enlarged = useStore(fontScale, (scale) => scale > USUAL_FONT_SCALE);
  const noon = useStore(presentNoon);
  // Has to follow the marks and the font scale, which it takes in, and come before the arrival
  // motion, which needs its `plain` and `own`.
  const layout = cellLayout(cell, host !== null, { marks, enlarged });
  const { own, interactive } = layout;
  const actions = useMessageActions(message, marks);
  const arrival = useSendEntry(message.createdAt, layout.plain, own, useContext(ArrivalCompensationContext));
  const menu = useRef<MenuViewHandle>(null);
  // One caption to a line. The empty string, as in a preview, draws no cloud and reserves no room
  // for one.
  const captions = focusPreview ? "" : captionsOf(message.assets).join("\n");

  const openByKeyboard = (event: KeyboardEvent | MouseEvent) => {
    // Keys pressed on a control inside the message, such as the quote or the toggle, bubble up to
    // here; their target differs from the article, so they keep their own effect. A read-only cell
    // leaves the browser's behaviour as it is.
    if (!interactive || event.target !== event.currentTarget) return;
    // Otherwise Space would also scroll the page, and the menu key would bring up the browser's
    // own menu.
    event.preventDefault();
    menu.current?.show();
  };

  // The reply summary stands beside the article and not in it, so its key presses don't pass
  // through the article's handlers. It is left out when there are no replies or the cell is
  // centred.
  return (
    <>
      <article
        tabIndex={focusPreview ? undefined : 0}
        aria-label={cellLabel({ cell, layout }, marks, language, noon)}
        aria-description={interactive ? language.strings.messageActionsHint : undefined}
        className={classes(
          styles.canvas,
          styles[layout.align],
          focusPreview && styles.preview,
          lifted && styles.lifted,
        )}
        style={css(canvasStyle(cell, captions !== "" && !layout.headed), arrival)}
        data-testid="message-canvas"
        data-message-id={message.id}
        onKeyDown={(event) => isOpeningKey(event) && openByKeyboard(event)}
        onContextMenu={(event) => isMenuKey(event) && openByKeyboard(event)}
      >
        <div className={classes(styles.column, derivedPanel && styles.panel)}>
          <ResourceBubbleRow enabled={layout.avatarRow}>
            <MessagePopover
              ref={menu}
              enabled={interactive}
              anchorKey={message.id}
              actions={actions}
              onSelect={(action) => host?.run(message, action)}
            >
              <ResourceBubbleRow enabled={derivedPanel}>
                <div
                  className={styles.anchor}
                  style={layout.tailRoom ? TAIL_PADDING[layout.tailRoom] : undefined}
                  data-testid="message-anchor-content"
                  onPointerDown={() => cell.highlighted && cell.onHighlightEnd?.(message.id)}
                >
                  {captions && <CaptionAbove cell={cell} layout={layout} text={captions} />}
                  <Bubble cell={cell} layout={layout} marks={marks} />
                </div>
              </ResourceBubbleRow>
            </MessagePopover>
          </ResourceBubbleRow>
        </div>
        {/* For a screen reader on a touch screen, which has neither a menu key nor an easy long press. */}
        {interactive && (
          <button
            type="button"
            tabIndex={-1}
            className="visually-hidden"
            aria-label={language.strings.messageActions}
            onClick={() => host?.openSheet(message)}
          />
        )}
      </article>
      {layout.replyCount > 0 && !cell.centered && (
        <ReplySummary
          count={layout.replyCount}
          excerpt={cell.latestReplyExcerpt}
          isOwn={own}
          onPress={host ? () => host.openReplies(message.id) : undefined}
        />
      )}
    </>
  );
}

/** Draws one message, wherever one is shown; its props choose the mode. */
export const MessageCell = memo(MessageCellBase, messageCellPropsEqual);
