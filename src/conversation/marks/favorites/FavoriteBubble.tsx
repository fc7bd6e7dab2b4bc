/*
 * Draws one favourite as a bubble that behaves in two ways, depending on whether favourites are
 * being picked. Outside picking, a press calls `onOpen` and a long press shows a callout to go to,
 * copy, unfavourite or delete the message. While picking, the row is a checkbox and a press
 * toggles it. The actions take lists, so the menu passes this item as a list of one. A long text
 * is clamped, with a button to unfold it, and the parent keeps whether it is unfolded.
 */
import { useRef } from "react";
import { feelPress } from "@/design/haptics";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { MarkGlyph } from "@/message/MarkGlyph";
import { mediaSummary, onOneLine } from "@/message/mediaLabels";
import { formatMessageTime } from "@/message/wording";
import { LONG_PRESS_MS } from "@/platform/input/gestures";
import { fontScale } from "@/platform/window";
import type { MarkedMessage } from "@/repositories/client";
import { passFocusOnLeaving } from "@/shell/navigation/StackScreen";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { measureAnchor, useCallout } from "@/surfaces/callouts/useCallout";
import { SelectionMark } from "../../cell/SelectionMark";
import { cutTo } from "../entryTexts";
import styles from "./Favorites.module.css";
import { bubbleLineLimit, isLongMessage } from "./favoriteRows";
import { type FavoriteActions, textToCopy } from "./useFavoriteActions";

const LABEL_LIMIT = 200;

interface FavoriteBubbleProps {
  item: MarkedMessage;
  actions: FavoriteActions;
  expanded: boolean;
  onToggleExpanded(): void;
  onOpen(): void;
}

/** One favourite: a press goes to its message or picks it, a long press opens its menu. */
export function FavoriteBubble({ item, actions, expanded, onToggleExpanded, onOpen }: FavoriteBubbleProps) {
  const { strings, tag } = useAppLanguage();
  const callout = useCallout();
  const bubble = useRef<HTMLSpanElement>(null);
  const lineLimit = bubbleLineLimit(useStore(fontScale));
  // `||` passes over an empty text as well as a null one, then tries a summary of the media and at
  // last a fixed string, so the bubble has something to show and to be labelled with.
  const text = item.text || mediaSummary(item.media, strings) || strings.emptyMessage;
  // The limit is 12 lines, or 8 from a font scale of 1.5, so a text estimated at 10 lines is
  // folded only at the larger scale.
  const long = isLongMessage(text, lineLimit);
  // Holds three answers: undefined while nothing is being picked, otherwise whether this one is.
  // `aria-checked` relies on that, since React leaves out an attribute that is undefined.
  const picked = actions.pickedIds?.has(item.messageId);
  const selecting = picked !== undefined;

  async function showMenu() {
    // Stands before the haptic, so that a long press while picking does not feel as if a menu were
    // coming.
    if (selecting) return;
    feelPress();
    const anchor = await measureAnchor(bubble);
    if (!anchor) return;
    // Each row carries its own `run`, which `onSelect` finds by the chosen id. Copying is offered
    // only where the message yields text to copy.
    const rows = [
      { id: "go", title: strings.goToMessage, run: onOpen },
      ...(textToCopy([item]) ? [{ id: "copy", title: strings.copy, run: () => actions.copy([item]) }] : []),
      { id: "unfavorite", title: strings.unfavorite, run: () => actions.unfavorite([item]) },
      {
        id: "delete",
        title: strings.delete,
        destructive: true,
        run: () => actions.askToDelete([item], bubble),
      },
    ];
    const onSelect = (chosen: string) => rows.find(({ id }) => id === chosen)?.run();
    callout?.show({ anchor, title: strings.favoriteMessages, actions: rows, onSelect });
  }

  return (
    <div ref={passFocusOnLeaving} className={styles.favorite}>
      <Pressable
        role={selecting ? "checkbox" : undefined}
        aria-checked={picked}
        label={cutTo(onOneLine(text), LABEL_LIMIT)}
        hint={selecting ? undefined : strings.favoritesFocusHint}
        className={selecting ? styles.pickRow : styles.openRow}
        testID="favorite-bubble"
        delayLongPress={LONG_PRESS_MS}
        onPress={selecting ? () => actions.togglePick(item.messageId) : onOpen}
        onLongPress={showMenu}
      >
        {selecting && <SelectionMark selected={picked} selectable />}
        <span ref={bubble} className={styles.bubble}>
          <Text dir="auto" lines={long && !expanded ? lineLimit : undefined} className={styles.text}>
            {text}
          </Text>
          <span className={styles.footer}>
            <MarkGlyph kind="favorite" size={11} />
            <span>{formatMessageTime(item.createdAt, tag)}</span>
          </span>
        </span>
      </Pressable>
      {long && (
        <Pressable className={styles.readMore} aria-expanded={expanded} onPress={onToggleExpanded}>
          {expanded ? strings.readLess : strings.readMore}
        </Pressable>
      )}
    </div>
  );
}
