/*
 * Draws the events that stand between two messages as centred lines of small text. A group of two
 * or more folds behind a toggle that tells their number, while a single event is shown without
 * one. Whether a group is open is the parent's state: a press hands the group's key up through
 * `onToggle`, and the answer comes back as `expanded`.
 */
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { animateGrowth } from "@/design/motion/layoutMotion";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import type { ConversationEvent } from "@/repositories/client";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { systemEventLabel } from "./eventLabel";
import { groupKey } from "./placement";
import styles from "./SystemEvents.module.css";

/** From this many events on, a group folds. */
const COLLAPSE_FROM = 2;

export function SystemEventLine({ event }: { event: ConversationEvent }) {
  const label = systemEventLabel(useAppLanguage().strings, event);
  // Without a label nothing is drawn, not even an empty line; this is the case for a kind that has
  // no text.
  if (!label) return null;
  return (
    <Text
      variant="footnote"
      color="textSecondary"
      cap={2}
      align="center"
      className={styles.line}
      testID={`timeline-event-${event.kind.replace("_", "-")}`}
    >
      <span className="backed">{label}</span>
    </Text>
  );
}

interface SystemEventGroupProps {
  events: readonly ConversationEvent[];
  expanded: boolean;
  onToggle(groupKey: string): void;
}

/** The events that stand together between two messages. */
export function SystemEventGroup({ events, expanded, onToggle }: SystemEventGroupProps) {
  const { strings } = useAppLanguage();
  const reduceMotion = useReduceMotion();
  const folds = events.length >= COLLAPSE_FROM;
  const toggle = () => {
    // Stands before the state change, so that the growth which follows from `onToggle` is the one
    // animated.
    animateGrowth(reduceMotion);
    // The key is the first event's id, so an event that joins the group's end leaves it as it was.
    onToggle(groupKey(events));
  };
  return (
    <div className={styles.group}>
      {folds && (
        <Pressable
          aria-expanded={expanded}
          hitSlop={8}
          onPress={toggle}
          feedback="none"
          className={styles.toggle}
          testID="timeline-events-toggle"
        >
          <span className={styles.count}>
            <Text variant="footnote" cap={2}>
              {fillTemplate(expanded ? strings.eventsHide : strings.eventsShow, { n: events.length })}
            </Text>
            <NativeControlIcon name="latest" size={14} />
          </span>
        </Pressable>
      )}
      {(expanded || !folds) && events.map((event) => <SystemEventLine key={event.id} event={event} />)}
    </div>
  );
}
