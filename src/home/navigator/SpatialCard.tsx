/*
 * Draws one card of the deck: a preview that takes no input, with a pressable layer over it that
 * starts the opening. Rendering supplies the content, while size, place and opacity come from the
 * deck's two animated values through a style callback. What the preview shows is also registered
 * with the owner under the row's id. A press only calls the deck, which decides whether the card
 * may open.
 */
import { useLayoutEffect } from "react";
import { SpatialConversationPreview } from "@/conversation/preview/SpatialConversationPreview";
import { type PreviewItems, usePreviewItems } from "@/conversation/preview/usePreviewItems";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { Pressable } from "@/design/Pressable";
import { countRender } from "@/diagnostics/performanceProbes";
import type { ConversationRowVM } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { spokenTitle } from "../row/rowTexts";
import type { Deck } from "./deck";
import styles from "./navigator.module.css";
import { type DeckArea, spatialFrame } from "./spatialModel";

/** A card further from the middle than this fades while another one opens. */
const NEIGHBOUR_DISTANCE = 0.55;

interface SpatialCardProps {
  row: ConversationRowVM;
  /**
   * The card's place on the same scale as the deck's position: the card is centred when the two
   * are equal.
   */
  index: number;
  /**
   * Unselected cards are hidden from assistive technology and left out of the tab order, yet a
   * pointer can still press them.
   */
  selected: boolean;
  /** The app is in the foreground. */
  active: boolean;
  disabled: boolean;
  deck: Deck;
  area: DeckArea;
  /** Registers what the card shows, until the returned function is called. */
  registerPreview: (id: string, preview: PreviewItems) => () => void;
}

/** One conversation as a small screen. It follows the deck frame by frame without being drawn again. */
export function SpatialCard({
  row,
  index,
  selected,
  active,
  disabled,
  deck,
  area,
  registerPreview,
}: SpatialCardProps) {
  countRender("spatial_card");
  const { strings } = useAppLanguage();
  const { localUserId } = useDatabase();
  const { items, failed } = usePreviewItems(row.id, active);
  // Registers again when the items or the failure change, after the former registration has been
  // undone. As a layout effect it does so before the browser paints.
  useLayoutEffect(() => registerPreview(row.id, { items, failed }), [registerPreview, row.id, items, failed]);

  const { position, progress } = deck;
  // Both values are read inside the callback, so each run sees the current motion and not the one
  // of the last render.
  const follows = animatedStyle([position, progress], () => {
    // With the position at 1, card 2 is 1 away, more than 0.55, so at progress 0.4 its opacity is
    // 0.6. Card 1 is 0 away and stays at 1 while it grows.
    const { scale, height, radius, x, y } = spatialFrame(index, position.get(), progress.get(), area);
    return {
      height: `${height}px`,
      borderRadius: `${radius}px`,
      transform: `translate(${x}px, ${y}px) scale(${scale})`,
      opacity: Math.abs(index - position.get()) > NEIGHBOUR_DISTANCE ? 1 - progress.get() : 1,
    };
  });

  return (
    <div
      ref={follows}
      className={styles.card}
      aria-hidden={!selected}
      data-testid={`spatial-conversation-${row.id}`}
    >
      <div className="fill" inert>
        <SpatialConversationPreview
          conversation={row}
          items={items}
          failed={failed}
          localUserId={localUserId}
          width={area.width}
        />
      </div>
      <Pressable
        as="div"
        className={styles.opener}
        feedback="none"
        label={`${strings.open} ${spokenTitle(row, strings)}`}
        aria-current={selected}
        disabled={disabled}
        tabIndex={selected ? 0 : -1}
        testID={`spatial-select-${row.id}`}
        onPress={() => deck.beginOpen(index)}
      />
    </div>
  );
}
