import { useLayoutEffect, useRef, useState } from "react";
import { css, type StyleFragment } from "@/design/css";
import { Icon } from "@/design/icons/Icon";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { fontScale } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./CardList.module.css";
import { RadioCards } from "./RadioCards";

const CARD_WIDTH = 104;
/** The cards widen with their text, or a name would break in the middle. */
const TEXT_CAP = 1.4;

export interface ListedChoice<Value> {
  value: Value;
  glyph: string;
  glyphStyle?: StyleFragment;
  name: string;
  /** What a screen reader says, where that isn't the name. */
  label?: string;
  /** Gives way to "In use" on the applied choice. */
  caption?: string;
}

interface CardListProps<Value> {
  label: string;
  choices: ListedChoice<Value>[];
  applied: Value;
  pending: Value;
  onChoose(value: Value): void;
  /** Names the list and its cards: "font" gives "font-options" and "font-option-lora". */
  kind: string;
}

/** A row of cards that scrolls sideways and opens at the applied choice. */
export function CardList<Value extends string>({
  label,
  choices,
  applied,
  pending,
  onChoose,
  kind,
}: CardListProps<Value>) {
  const { strings } = useAppLanguage();
  const list = useRef<HTMLDivElement>(null);
  const cardWidth = CARD_WIDTH * useStore(fontScale, (scale) => Math.min(Math.max(scale, 1), TEXT_CAP));
  const [firstPlace] = useState(() => choices.findIndex(({ value }) => value === applied));
  useLayoutEffect(() => {
    if (firstPlace > 0) list.current?.scrollTo({ left: firstPlace * (cardWidth + spacing.sm) });
  }, [firstPlace, cardWidth]);

  const cards = choices.map(({ value, glyph, glyphStyle, name, label = name, caption }) => {
    const note = value === applied ? strings.inUse : caption;
    const content = (
      <>
        {value === pending && (
          <span className={styles.badge} data-testid={`${kind}-option-${value}-check`}>
            <Icon name="check" size={14} />
          </span>
        )}
        <span className={styles.glyph} style={css({ fontSize: 30, lineHeight: 36 }, glyphStyle)} aria-hidden>
          {glyph}
        </span>
        <Text variant="footnoteStrong" lines={2} cap={TEXT_CAP}>
          {name}
        </Text>
        {note && (
          <Text variant="caption" color="textSecondary" lines={2} cap={TEXT_CAP}>
            {note}
          </Text>
        )}
      </>
    );
    return { value, label, content };
  });

  return (
    <div style={css({ "--card-width": `${cardWidth}px` })}>
      <RadioCards
        ref={list}
        label={label}
        cards={cards}
        value={pending}
        onChange={onChoose}
        className={styles.list}
        cardClassName={styles.card}
        testID={`${kind}-options`}
        cardTestID={`${kind}-option`}
      />
    </div>
  );
}
