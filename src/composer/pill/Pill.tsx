/*
 * Draws the surface around the field and wraps it in the pull gesture. The form and the edit state
 * choose between a glass plate, a sheet and a message bubble with a tail. Sections stand above a
 * row that holds the leading control and the field; the row stays in place in each look, so a
 * change of form doesn't remount the field. The pill's measured height goes to the text tools'
 * store while the composer is active.
 */
import { type ReactNode, useEffect, useRef } from "react";
import { GlassBackground } from "@/design/controls/GlassBackground";
import { classes } from "@/design/css";
import { isTinted } from "@/design/theme/tinted";
import { useTheme } from "@/design/theme/useTheme";
import { MessageBubbleTail } from "@/message/bubble/BubbleShape";
import { observeSize } from "@/platform/measure";
import { PullToDismiss } from "../motion/PullToDismiss";
import type { TextToolsStore } from "../textTools/textToolsStore";
import type { ComposerForm } from "../useComposerForm";
import styles from "./Pill.module.css";

const PILL_RADIUS = 26;

interface PillProps {
  form: ComposerForm;
  active: boolean;
  sending: boolean;
  editBubble: boolean;
  /**
   * Changes nothing here but the plate's test id.
   */
  contextual: boolean;
  textTools?: TextToolsStore;
  /** What opens above the field. */
  sections: ReactNode;
  /** The control before the field; an expanded pill has none. */
  leading: ReactNode;
  children: ReactNode;
}

/** The composer's body: a plate, a sheet when expanded, or the bubble of the message that is edited. */
export function Pill({
  form,
  active,
  sending,
  editBubble,
  contextual,
  textTools,
  sections,
  leading,
  children,
}: PillProps) {
  const pill = useRef<HTMLDivElement>(null);
  const { expanded } = form;
  const tinted = isTinted(useTheme());
  // An edit bubble counts as accent in both forms. A tinted theme does so only until the pill
  // expands, since the sheet has no glass plate behind it.
  const onAccent = editBubble || (tinted && !expanded);
  const plateId = contextual ? "context-composer-pill" : "composer-pill";

  // Measures the inner pill, sections included, so a section that opens also changes the published
  // height. When the composer stops being active the observation ends, but nothing here resets
  // composerHeight: the store keeps the last value.
  useEffect(() => {
    if (!active || !textTools || !pill.current) return;
    return observeSize(pill.current, ({ height }) => textTools.publish({ composerHeight: height }));
  }, [active, textTools]);

  // Pulling is off while a message is being sent, so the composer can't be dismissed or opened by
  // a pull in the middle of it.
  return (
    <PullToDismiss
      enabled={active && !sending}
      retracted={form.retracted}
      onDismiss={form.dismiss}
      onOpen={form.open}
      className={classes(styles.frame, expanded && styles.fills)}
    >
      <div
        ref={pill}
        className={classes(
          styles.pill,
          expanded && styles.sheet,
          editBubble && styles.bubble,
          onAccent && "on-accent",
        )}
        data-testid={expanded ? undefined : editBubble ? "edit-message-bubble" : plateId}
      >
        {!expanded && !editBubble && <GlassBackground radius={PILL_RADIUS} />}
        {!expanded && editBubble && (
          <MessageBubbleTail color="var(--color-bubblePrimary)" testID="edit-bubble-tail" />
        )}
        {sections}
        <div className={classes(styles.row, expanded && styles.fills)} data-testid="composer-input-row">
          {!expanded && leading}
          {children}
        </div>
      </div>
    </PullToDismiss>
  );
}
