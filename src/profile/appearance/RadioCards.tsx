import type { KeyboardEvent, ReactNode, Ref } from "react";
import { Pressable } from "@/design/Pressable";

export interface RadioCard<Value> {
  value: Value;
  label: string;
  content: ReactNode;
}

interface RadioCardsProps<Value> {
  label: string;
  cards: RadioCard<Value>[];
  value: Value;
  onChange(value: Value): void;
  className?: string;
  cardClassName?: string;
  testID: string;
  /** Each card's identifier is this, a hyphen and its value. */
  cardTestID: string;
  ref?: Ref<HTMLDivElement>;
}

/** The place to which a key moves from `place` among `count`, round the ends. */
function placeAfterKey(key: string, place: number, count: number): number | null {
  if (key === "ArrowRight" || key === "ArrowDown") return (place + 1) % count;
  if (key === "ArrowLeft" || key === "ArrowUp") return (place + count - 1) % count;
  if (key === "Home") return 0;
  return key === "End" ? count - 1 : null;
}

/** A radio group: one stop of the Tab key, in which the arrow keys move the choice. */
export function RadioCards<Value extends string>({
  label,
  cards,
  value,
  onChange,
  className,
  cardClassName,
  testID,
  cardTestID,
  ref,
}: RadioCardsProps<Value>) {
  // A stored value may be one that isn't offered here; the first card is the stop then.
  const stop = Math.max(
    0,
    cards.findIndex((card) => card.value === value),
  );

  function moveChoice(event: KeyboardEvent<HTMLElement>) {
    const place = event.altKey || event.metaKey ? null : placeAfterKey(event.key, stop, cards.length);
    const card = place === null ? undefined : cards[place];
    if (!card) return;
    event.preventDefault();
    onChange(card.value);
    const element = event.currentTarget.querySelector<HTMLElement>(`[data-value="${card.value}"]`);
    element?.focus({ preventScroll: true });
    element?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }

  return (
    <div
      ref={ref}
      role="radiogroup"
      aria-label={label}
      className={className}
      onKeyDown={moveChoice}
      data-testid={testID}
    >
      {cards.map((card, place) => (
        <Pressable
          key={card.value}
          role="radio"
          label={card.label}
          aria-checked={card.value === value}
          tabIndex={place === stop ? 0 : -1}
          className={cardClassName}
          onPress={() => onChange(card.value)}
          data-value={card.value}
          testID={`${cardTestID}-${card.value}`}
        >
          {card.content}
        </Pressable>
      ))}
    </div>
  );
}
