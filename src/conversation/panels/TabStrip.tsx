/*
 * Draws a tab list in which choosing a chip, by press or arrow key, goes through one function that
 * scrolls, reports and returns the chip. The caller owns the selection: the strip only calls
 * onSelect and redraws when a new selected arrives.
 */
import { type KeyboardEvent, type ReactNode, useRef } from "react";
import { classes } from "@/design/css";
import { feelSelection } from "@/design/haptics";
import { Pressable } from "@/design/Pressable";
import { useReduceMotion } from "@/design/useReduceMotion";
import styles from "./TabStrip.module.css";

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowLeft: -1 };

interface TabStripProps<Id> {
  label: string;
  tabs: { id: Id; label: string; content: ReactNode; testID: string }[];
  selected: Id;
  onSelect(id: Id): void;
  /** It may set `--chip-fill`. */
  className?: string;
}

/** A row of chips that scrolls sideways; the one that is chosen moves to the middle. */
export function TabStrip<Id extends string>({
  label,
  tabs,
  selected,
  onSelect,
  className,
}: TabStripProps<Id>) {
  // Someone who asked for less motion gets the jump without the glide.
  const behavior = useReduceMotion() ? "instant" : "smooth";
  const strip = useRef<HTMLDivElement>(null);

  function select(index: number): HTMLElement | undefined {
    const tab = tabs[index];
    // Chips are found by position, so the strip may hold no children but the tabs, in their order.
    const chip = strip.current?.children[index] as HTMLElement | undefined;
    if (!tab || !chip || !strip.current) return;
    // Lines up the two middles: a chip at 300 that is 80 wide, in a strip 200 wide, gives 300 +
    // (80 - 200) / 2 = 240.
    const left = chip.offsetLeft + (chip.offsetWidth - strip.current.clientWidth) / 2;
    strip.current.scrollTo({ left, behavior });
    // Pressing the chosen chip again still centres it, but gives no feedback and no second
    // onSelect.
    if (tab.id !== selected) {
      feelSelection();
      onSelect(tab.id);
    }
    return chip;
  }

  function moveByArrowKey(event: KeyboardEvent): void {
    const step = STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    // There is no wrapping: past either end select finds no tab and the focus stays. preventScroll
    // keeps focus() from disturbing the scroll that select has just begun.
    select(tabs.findIndex(({ id }) => id === selected) + step)?.focus({ preventScroll: true });
  }

  return (
    <div
      ref={strip}
      role="tablist"
      aria-label={label}
      className={classes(styles.strip, className)}
      onKeyDown={moveByArrowKey}
      // A mouse has only this wheel, and there is no scroll bar to drag.
      onWheel={({ currentTarget, deltaX, deltaY }) => deltaX === 0 && currentTarget.scrollBy(deltaY, 0)}
    >
      {tabs.map(({ id, content, ...chip }, index) => (
        <Pressable
          key={id}
          {...chip}
          role="tab"
          aria-selected={id === selected}
          tabIndex={id === selected ? 0 : -1}
          hitSlop={{ top: 7, bottom: 7 }}
          className={styles.chip}
          onPress={() => select(index)}
        >
          {content}
        </Pressable>
      ))}
    </div>
  );
}
