/*
 * Names the shown month on a button that opens a modal card, where the arrows step through the
 * years and twelve buttons choose a month. The picker is mounted only while it is open, so it
 * starts at the year of the shown month each time. Choosing closes it and hands on the first day
 * of that month; the scrim and the back action close it without a choice.
 */
import { useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { MaterialSymbol } from "@/design/icons/MaterialSymbol";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { EnterView } from "@/design/motion/EnterView";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import { type LocalDay, noonOf, sameDay } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { gridDateFormat } from "./gridDateFormat";
import styles from "./TemporalMonthSelector.module.css";

/**
 * Both limits can be reached: at 1000 the left arrow is disabled, at 9999 the right one.
 */
const FIRST_YEAR = 1000;
const LAST_YEAR = 9999;

/**
 * Also names the month in the picker's hidden labels and in the calendar's spoken summary, so that
 * a month is called the same everywhere. January 2026 is "January 2026" in English and "มกราคม
 * 2569" in Thai.
 */
export const monthAndYear = (month: LocalDay, tag: string) =>
  gridDateFormat(tag, { month: "long", year: "numeric" }).format(noonOf(month));

interface MonthChoice {
  /** The first day of the month that shows. */
  initial: LocalDay;
  /**
   * Gets day 1 of the chosen month, also when that is the month already shown.
   */
  onSelect: (month: LocalDay) => void;
}

function MonthPicker({ initial, onSelect, onClose }: MonthChoice & { onClose: () => void }) {
  const { strings, tag } = useAppLanguage();
  const reduceMotion = useReduceMotion();
  // Belongs to the picker alone: the arrows change it while the calendar behind stays at its month
  // until a choice is made.
  const [year, setYear] = useState(initial.year);
  // Months count from 0, as in Date, so index 2 of 2026 is March. With day 1 in each, sameDay
  // marks the shown month only if `initial` is a first day too, and marks none once another year
  // is chosen.
  const months = Array.from({ length: 12 }, (_, month) => ({ year, month, day: 1 }));
  return (
    <Layer modal onBack={onClose} aria-label={strings.selectMonthYear}>
      <EnterView variant="fade" reduceMotion={reduceMotion} className={styles.stage}>
        <Scrim dims label={strings.cancel} onPress={onClose} testID="temporal-month-picker-scrim" />
        <div className={styles.card} data-testid="temporal-month-picker">
          <Pressable
            className={styles.step}
            label={strings.previousYear}
            disabled={year <= FIRST_YEAR}
            onPress={() => setYear(year - 1)}
          >
            <MaterialSymbol name="chevron_left" size={20} />
          </Pressable>
          <Text
            as="h2"
            variant="headline"
            className={styles.year}
            aria-live="polite"
            testID="temporal-month-picker-year"
          >
            {year}
          </Text>
          <Pressable
            className={styles.step}
            label={strings.nextYear}
            disabled={year >= LAST_YEAR}
            onPress={() => setYear(year + 1)}
          >
            <MaterialSymbol name="chevron_right" size={20} />
          </Pressable>
          {months.map((month) => (
            <Pressable
              key={month.month}
              className={styles.month}
              aria-pressed={sameDay(initial, month)}
              testID={`temporal-month-${month.month}`}
              onPress={() => {
                onClose();
                onSelect(month);
              }}
            >
              <span className="visually-hidden">{monthAndYear(month, tag)}</span>
              <Text aria-hidden variant="callout" lines={1} cap={1.4}>
                {gridDateFormat(tag, { month: "short" }).format(noonOf(month))}
              </Text>
            </Pressable>
          ))}
        </div>
      </EnterView>
    </Layer>
  );
}

/** Names the shown month, and opens a picker of any other. */
export function TemporalMonthSelector({ onOpen, ...choice }: MonthChoice & { onOpen: () => void }) {
  const { strings, tag } = useAppLanguage();
  const [open, setOpen] = useState(false);
  const title = monthAndYear(choice.initial, tag);
  return (
    <>
      <NativeGlassButton
        title={title}
        label={`${title}, ${strings.selectMonthYear}`}
        testID="temporal-month-selector"
        onPress={() => {
          // The calendar passes dropLookup here. A day lookup still under way would otherwise open
          // a conversation while the picker is up.
          onOpen();
          setOpen(true);
        }}
      />
      {open && <MonthPicker {...choice} onClose={() => setOpen(false)} />}
    </>
  );
}
