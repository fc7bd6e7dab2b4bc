/*
 * Draws up to three favourites as chips, followed by a pill with the number of the others. A press
 * on a chip hands its message id to `onOpen`. A long press, or the visually hidden button beside
 * the chip, measures the chip and shows a callout whose single action hands the id to
 * `onUnfavorite`. No mark is changed here: a chip goes away once the caller passes `favorites`
 * without it.
 */
import { useRef } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { feelPress } from "@/design/haptics";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { MarkGlyph } from "@/message/MarkGlyph";
import { LONG_PRESS_MS } from "@/platform/input/gestures";
import type { MarkedMessage } from "@/repositories/client";
import { passFocusOnLeaving } from "@/shell/navigation/StackScreen";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { measureAnchor, useCallout } from "@/surfaces/callouts/useCallout";
import { pinChipText } from "./entryTexts";
import styles from "./markStrips.module.css";

export const FAVORITE_CHIPS_MAX = 3;

interface ChipHandlers {
  onOpen(messageId: string): void;
  onUnfavorite(messageId: string): void;
}

function FavoriteChip({ entry, onOpen, onUnfavorite }: ChipHandlers & { entry: MarkedMessage }) {
  const { strings } = useAppLanguage();
  const callout = useCallout();
  const chip = useRef<HTMLDivElement>(null);
  // Already cut to the chip's length, so the label for screen readers is cut in the same way as
  // the visible text.
  const text = pinChipText(entry, strings);

  // Only the choice in the callout unfavourites. Where measuring yields no anchor, nothing is
  // shown and the favourite stays.
  async function askToUnfavorite() {
    const anchor = await measureAnchor(chip);
    if (!anchor) return;
    callout?.show({
      anchor,
      compact: true,
      title: strings.favoriteMark,
      actions: [{ id: "unpin", title: strings.unfavorite, destructive: true }],
      onSelect: () => onUnfavorite(entry.messageId),
    });
  }

  return (
    <li ref={passFocusOnLeaving} className={styles.chip}>
      <MorphGlassPill ref={chip}>
        <Pressable
          label={`${strings.favoriteMark}: ${text}`}
          hint={`${strings.favoriteChipHint}. ${strings.favoriteChipLongPressHint}`}
          className={styles.chipButton}
          testID="favorite-chip"
          delayLongPress={LONG_PRESS_MS}
          onPress={() => onOpen(entry.messageId)}
          onLongPress={() => {
            // Comes before the measuring, which is awaited, so that the finger feels the long
            // press at once.
            feelPress();
            void askToUnfavorite();
          }}
        >
          <MarkGlyph kind="favorite" color="var(--color-accentText)" />
          <Text dir="auto" variant="footnote" lines={1} cap={1.5}>
            {text}
          </Text>
        </Pressable>
      </MorphGlassPill>
      <button
        type="button"
        tabIndex={-1}
        className="visually-hidden"
        aria-label={`${strings.unfavorite}: ${text}`}
        onClick={askToUnfavorite}
      />
    </li>
  );
}

interface FavoriteChipsProps extends ChipHandlers {
  /** The most recently marked first; at least one. */
  favorites: readonly MarkedMessage[];
  onSeeAll(): void;
}

/** The newest favourites as chips, and a pill that counts the others and leads to all of them. */
export function FavoriteChips({ favorites, onSeeAll, ...handlers }: FavoriteChipsProps) {
  const { strings } = useAppLanguage();
  // Zero or less when all of them fit, which leaves out the pill. Five favourites give three chips
  // and `+2`, while the pill's label names the full 5; three favourites give no pill.
  const others = favorites.length - FAVORITE_CHIPS_MAX;
  return (
    <ul aria-label={strings.favoriteMessages} className={styles.chips} data-testid="favorite-chips">
      {favorites.slice(0, FAVORITE_CHIPS_MAX).map((entry) => (
        <FavoriteChip key={entry.messageId} entry={entry} {...handlers} />
      ))}
      {others > 0 && (
        <li className={styles.more}>
          <MorphGlassPill testID="favorite-chips-more-pill">
            <Pressable
              label={`${strings.seeAllFavorites}, ${favorites.length}`}
              className={styles.chipButton}
              testID="favorite-chips-more"
              onPress={onSeeAll}
            >
              <Text variant="footnoteStrong" color="accentText" cap={1.5}>{`+${others}`}</Text>
            </Pressable>
          </MorphGlassPill>
        </li>
      )}
    </ul>
  );
}
