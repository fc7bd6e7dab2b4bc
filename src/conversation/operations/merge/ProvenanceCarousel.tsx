/*
 * Lays the originals of a combined message out as a row of pressable cards. On opening, it scrolls
 * to the emphasized source and focuses it; after that, wheel steps page the row by a card's width
 * and arrow keys move the focus, which brings the card into view. What a press means is left to
 * the parent: it gets the card's `index`, and answers with `selectedIndex`.
 */
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef } from "react";
import { classes } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { focusNeighbour, tabStops } from "@/design/layers/focus";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { radius, spacing } from "@/design/theme/tokens";
import { AttachmentGrid } from "@/media/tiles/AttachmentGrid";
import { mediaSummary } from "@/message/mediaLabels";
import { attachWheelSteps } from "@/platform/input/wheelSteps";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ProvenanceSheet.module.css";
import type { ProvenanceCard } from "./provenanceCards";

/**
 * Other keys give undefined here and are left to the browser.
 */
const ARROW_STEPS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowLeft: -1 };

interface CardProps {
  card: ProvenanceCard;
  total: number;
  /**
   * It is the source that the sheet was opened for; `selected` follows the presses instead. Both
   * give the same outline, and a card can be both.
   */
  emphasized: boolean;
  selected: boolean;
  onPress(): void;
}

/**
 * A card without a message can't be pressed and says that the original is unavailable. A removed
 * one still has its message, so it stays readable and pressable, with a mark.
 */
function Card({ card: { index, message, removed }, total, emphasized, selected, onPress }: CardProps) {
  const { strings, tag } = useAppLanguage();
  const { localUserId } = useDatabase();
  // A removed original doesn't get the look of an own message, even if the local user wrote it.
  const own = message?.authorId === localUserId && !removed;
  const assets = message?.assets ?? [];
  // `index` counts from 0 and the spoken place from 1: index 1 with a total of 3 is read as 2 of
  // 3.
  const place = `${strings.original} ${index + 1} ${strings.of} ${total}${emphasized ? `, ${strings.matchesYourSearch}` : ""}`;
  // The wording for a missing original follows a colon within the label, hence the lower case, by
  // the rules of the app's language.
  const spoken = message
    ? mediaSummary(assets, strings, { caption: message.text, icon: false })
    : strings.originalUnavailable.toLocaleLowerCase(tag);
  // The attachments inside are inert, so the card is pressed as a whole and its tiles add no tab
  // stops between two cards.
  return (
    <Pressable
      as="div"
      tabIndex={0}
      label={`${place}: ${spoken}${removed ? `. ${strings.originalRemoved}` : ""}`}
      hint={message ? strings.showOriginalInCombinationHint : undefined}
      aria-pressed={selected}
      disabled={!message}
      className={classes(
        styles.card,
        own && styles.own,
        removed && styles.removed,
        (emphasized || selected) && styles.outlined,
      )}
      testID={emphasized ? "provenance-source-emphasized" : "provenance-source"}
      onPress={onPress}
    >
      {(!message || removed) && (
        <span
          className={styles.badge}
          data-testid={message ? "provenance-removed-mark" : "provenance-deleted-mark"}
        >
          <NativeControlIcon name="delete" size={13} />
        </span>
      )}
      {assets.length > 0 && (
        <div inert className={styles.assets}>
          <AttachmentGrid
            assets={assets}
            tileRadius={radius.md}
            secondaryColor={own ? "textOnBubbleOwnSecondary" : "textSecondary"}
          />
        </div>
      )}
      {message?.text?.trim() && (
        <Text dir="auto" lines={assets.length > 0 ? 3 : 6} cap={1.6} className={styles.text}>
          {message.text}
        </Text>
      )}
      {removed && (
        <Text variant="footnoteStrong" color="textSecondary">
          {strings.originalRemoved}
        </Text>
      )}
      {!message && (
        <Text color="textSecondary" cap={2}>
          <i>{strings.originalUnavailable}</i>
        </Text>
      )}
    </Pressable>
  );
}

interface ProvenanceCarouselProps {
  cards: readonly ProvenanceCard[];
  cardHeight: number;
  /** The source to open at. */
  emphasizedId: string | undefined;
  selectedIndex: number | undefined;
  /**
   * Gets `card.index`, the same number that `selectedIndex` is compared with, and not the position
   * in `cards`.
   */
  onPress(index: number): void;
}

function stepByArrowKeys(event: KeyboardEvent<HTMLElement>): void {
  const step = ARROW_STEPS[event.key];
  if (!step) return;
  // Otherwise the browser would scroll the row by itself as well, against the scrolling that
  // follows the focus.
  event.preventDefault();
  focusNeighbour(tabStops(event.currentTarget), step);
}

/** The originals side by side, paged by finger, wheel and arrow keys. */
export function ProvenanceCarousel({
  cards,
  cardHeight,
  emphasizedId,
  selectedIndex,
  onPress,
}: ProvenanceCarouselProps) {
  const carousel = useRef<HTMLDivElement>(null);
  // A position in `cards`, which is also the one among the row's children, as each card renders
  // one element. An element added before the cards would shift it.
  const opensAt = cards.findIndex(({ messageId }) => messageId === emphasizedId);
  // Runs again only if that position changes, so a press or a re-read of the data doesn't throw
  // the reader back to the first place.
  useLayoutEffect(() => {
    // Without a match `opensAt` is -1, the child is undefined, and the row stays at its start with
    // the focus untouched.
    const card = carousel.current?.children[opensAt];
    if (!(card instanceof HTMLElement)) return;
    carousel.current?.scrollTo({ left: card.offsetLeft - spacing.lg });
    // So that a screen reader reads the original that was looked for.
    card.focus({ preventScroll: true });
  }, [opensAt]);
  useEffect(() => {
    const element = carousel.current;
    if (!element) return;
    // The width is read at each step, so it holds after a resize too: with cards 280 px wide, a
    // step of -1 scrolls by -280. An empty row scrolls by 0.
    const page = (step: number) =>
      element.scrollBy({ left: step * (element.firstElementChild?.clientWidth ?? 0), behavior: "smooth" });
    return attachWheelSteps(element, page);
  }, []);

  // Focus scrolls a card into view only when the browser shows it as focus from the keyboard; a
  // card pressed by finger or mouse stays where it is.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only leads the arrow keys between its cards
    <div
      ref={carousel}
      className={styles.carousel}
      style={{ maxHeight: cardHeight + spacing.sm }}
      data-testid="provenance-carousel"
      onKeyDown={stepByArrowKeys}
      onFocus={({ target }) =>
        target.matches(":focus-visible") && target.scrollIntoView({ block: "nearest", inline: "start" })
      }
    >
      {cards.map((card) => (
        <Card
          key={card.messageId}
          card={card}
          total={cards.length}
          emphasized={card.messageId === emphasizedId}
          selected={card.index === selectedIndex}
          onPress={() => onPress(card.index)}
        />
      ))}
    </div>
  );
}
