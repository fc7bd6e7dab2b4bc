/*
 * Draws a single example conversation as a card whose place, size and corners come from the
 * animated values in `motion`, so a drag or transition can restyle it without new props. The
 * card's `index` is its page number, and `spatialCardGeometry` turns it and the current values
 * into a style. The `selected` and `overview` flags decide which part of the card takes input, and
 * a press on the cover goes back to the parent through `onExpand`.
 */
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useLabLanguage } from "../useLabLanguage";
import styles from "./SpatialNavigatorLab.module.css";
import { type SpatialExample, spatialCardGeometry } from "./spatialModel";
import type { SpatialMotion } from "./spatialMotion";

interface SpatialExampleCardProps {
  index: number;
  example: SpatialExample;
  width: number;
  selected: boolean;
  overview: boolean;
  motion: SpatialMotion;
  onExpand(): void;
}

/** A fictional conversation: a live screen, or in the overview one large button. Its field keeps its own text. */
export function SpatialExampleCard({
  index,
  example,
  width,
  selected,
  overview,
  motion,
  onExpand,
}: SpatialExampleCardProps) {
  const pick = useLabLanguage();
  const title = pick(example.title, example.enTitle);
  const { progress, position, drag } = motion;
  // With a width of 400, the card at index 2 and position 1 sits 400px to the right at progress 0.
  // At progress 1 it sits 320px to the right, with scale 0.76 and radius 28.
  const moves = animatedStyle([progress, position, drag], () => {
    const { scale, radius, translationX } = spatialCardGeometry(
      index,
      position.get(),
      drag.get(),
      progress.get(),
      width,
    );
    // The translation comes before the scale so that it stays in unscaled pixels. In the other
    // order, 320px at scale 0.76 would move the card by about 243px.
    return { transform: `translateX(${translationX}px) scale(${scale})`, borderRadius: `${radius}px` };
  });
  // The outer `inert` silences the unselected cards on a conversation's screen. The inner one
  // silences the screen during the overview but leaves the cover, its sibling, pressable. The
  // textarea is uncontrolled and stays mounted in both modes, which is why its text survives a
  // transition.
  return (
    <div
      ref={moves}
      className={styles.card}
      inert={!overview && !selected}
      data-testid={`spatial-card-${index}`}
    >
      <div className={styles.screen} inert={overview}>
        <div className={styles.cardHeader} data-testid={`spatial-screen-header-${index}`}>
          <Text as="h2" variant="headline">
            {title}
          </Text>
          <Text variant="caption" color="textSecondary">
            {pick("Conversa de exemplo", "Example conversation")}
          </Text>
        </div>
        <div className={styles.messages}>
          {pick(example.messages, example.enMessages).map((text) => (
            <Text key={text} as="p" className={styles.bubble}>
              {text}
            </Text>
          ))}
        </div>
        <textarea
          rows={1}
          aria-label={`${pick("Rascunho sintético", "Synthetic draft")} ${title}`}
          placeholder={pick("Texto local do exemplo", "Local example text")}
          className={styles.draft}
          data-testid={`spatial-draft-${index}`}
        />
      </div>
      {overview && (
        <Pressable
          label={`${pick("Abrir tela da conversa", "Open conversation screen")} ${title}`}
          feedback="none"
          className={styles.cover}
          onPress={onExpand}
        />
      )}
    </div>
  );
}
