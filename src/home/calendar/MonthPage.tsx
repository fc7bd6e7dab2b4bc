import type { AnimatedValue } from "@/design/animation/animatedValue";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { Pressable } from "@/design/Pressable";
import { type LocalDay, monthDays, noonOf, sameDay } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { monthNumber } from "./calendar";
import { gridDateFormat } from "./gridDateFormat";
import styles from "./HomeCalendar.module.css";

interface MonthPageProps {
  month: LocalDay;
  /** The month number that stands in the middle, with its fraction while the pages move. */
  position: AnimatedValue;
  current: boolean;
  /** For each day, whether something was written on it; absent until that is known. */
  flags: readonly boolean[] | undefined;
  today: LocalDay;
  selected: LocalDay | null;
  /** The selected day is being looked up. */
  busy: boolean;
  onSelect: (day: LocalDay) => void;
}

/** Six weeks from Sunday to Saturday, with a dot on each day that has messages. */
export function MonthPage({
  month,
  position,
  current,
  flags,
  today,
  selected,
  busy,
  onSelect,
}: MonthPageProps) {
  const { strings, tag } = useAppLanguage();
  const fullDate = gridDateFormat(tag, { weekday: "long", day: "numeric", month: "long", year: "numeric" });
  const slides = animatedStyle([position], () => ({
    translate: `${(monthNumber(month) - position.get()) * 100}%`,
  }));
  return (
    <div
      ref={slides}
      className={styles.page}
      inert={!current}
      data-testid={current ? "home-calendar-month-page" : undefined}
    >
      {monthDays(month).map((day, index) => {
        const active = flags?.[index];
        const isToday = sameDay(today, day);
        const isSelected = sameDay(selected, day);
        const spoken = [
          fullDate.format(noonOf(day)),
          isToday && strings.today,
          active !== undefined && (active ? strings.hasMessages : strings.noMessagesOnDay),
        ];
        return (
          <Pressable
            key={day.day}
            className={styles.day}
            style={index === 0 ? { gridColumnStart: String(noonOf(day).getDay() + 1) } : undefined}
            label={spoken.filter(Boolean).join(", ")}
            hint={strings.navigateDayHint}
            aria-pressed={isSelected}
            aria-busy={isSelected && busy}
            aria-current={isToday ? "date" : undefined}
            data-active={active || undefined}
            testID={current ? `home-calendar-day-${day.day}` : undefined}
            onPress={() => onSelect(day)}
          >
            <span className={styles.circle}>{day.day}</span>
          </Pressable>
        );
      })}
    </div>
  );
}
