/*
 * Draws the buttons for a text selection, one capsule for each action offered, and times the
 * confirmation of a copy. `useCopyConfirmation` turns a growing count of copies into a flag that
 * holds for `COPIED_MS`; passed in as `justCopied`, that flag changes the label and icon of the
 * copy capsule. Whether a capsule is dimmed is decided by the caller, and a dimmed one still
 * reports its presses.
 */
import { useEffect, useState } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { feelSuccess, feelTap } from "@/design/haptics";
import { Icon } from "@/design/icons/Icon";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { size } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { announce } from "@/platform/announce";
import { systemTimers } from "@/platform/timers";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { COPIED_MS } from "../copy";
import type { ExcerptAction } from "./excerptPick";
import styles from "./TextSelectionBubble.module.css";

const ICONS: Record<ExcerptAction, ControlIconName> = {
  copy: "copyText",
  edit: "rename",
  mark: "highlight",
  derive: "continue",
};

interface CapsuleProps {
  action: ExcerptAction;
  label: string;
  dimmed: boolean;
  confirmed: boolean;
  onPress: () => void;
}

function Capsule({ action, label, dimmed, confirmed, onPress }: CapsuleProps) {
  const { strings } = useAppLanguage();
  const { colors } = useTheme();
  // Only an available derive button is filled with the accent; dimming takes the fill away as well
  // as the colour.
  const filled = action === "derive" && !dimmed;
  const color = dimmed ? colors.textSecondary : filled ? colors.textOnAccent : colors.accent;
  return (
    // Dimmed but not disabled: the press that collapsed the selection may be this very one.
    <Pressable
      className={styles.capsule}
      feedback="morph"
      label={label}
      hint={dimmed ? strings.selectTextHint : undefined}
      aria-disabled={dimmed}
      testID={`text-selection-${action}`}
      onPress={() => {
        // A dimmed press gives no tap feedback but is still passed on, so `onPress` has to cope
        // with an action that can't be carried out.
        if (!dimmed) feelTap();
        onPress();
      }}
    >
      <MorphGlassPill
        className={styles.pill}
        style={{ borderRadius: 20, color }}
        tint={filled ? colors.accentFill : undefined}
        testID={`text-selection-${action}-pill`}
      >
        {confirmed ? (
          <Icon name="check" size={size.icon.md} />
        ) : (
          <NativeControlIcon name={ICONS[action]} size={size.icon.md} />
        )}
        <Text variant="footnote" lines={1} cap={1.3} testID={confirmed ? "text-selection-copied" : undefined}>
          {label}
        </Text>
      </MorphGlassPill>
    </Pressable>
  );
}

/** Confirms each new count of copies, and says whether one is being confirmed. */
export function useCopyConfirmation(copied: number): boolean {
  const text = useAppLanguage().strings.copied;
  // Holds the count confirmed last. Starting from the current count means that copies made before
  // this mounted aren't confirmed again.
  const [confirmed, setConfirmed] = useState(copied);
  // From 0 to 1 this turns true, and it turns false when the timer sets `confirmed` to 1. A count
  // of 0 confirms nothing.
  const confirming = copied > 0 && copied !== confirmed;
  useEffect(() => {
    if (!confirming) return;
    feelSuccess();
    announce(text);
    // What `after` returns serves as the effect's cleanup. A second copy during the first
    // confirmation changes `copied`, so the effect runs anew: with 2 as the count, the feedback is
    // repeated and the full time starts again.
    return systemTimers.after(COPIED_MS, () => setConfirmed(copied));
  }, [confirming, copied, text]);
  return confirming;
}

interface ExcerptCapsulesProps {
  actions: readonly ExcerptAction[];
  /** All of the selection is highlighted. */
  marked: boolean;
  justCopied: boolean;
  /**
   * Asked for each action separately, since not all need the same of the selection.
   */
  isDimmed: (action: ExcerptAction) => boolean;
  onPress: (action: ExcerptAction) => void;
}

/** The row of what can be done with a selection. */
export function ExcerptCapsules({ actions, marked, justCopied, isDimmed, onPress }: ExcerptCapsulesProps) {
  const { strings } = useAppLanguage();
  // The label is also the button's accessible name, so a screen reader finds "copied" there for as
  // long as the check icon shows.
  const labels: Record<ExcerptAction, string> = {
    copy: justCopied ? strings.copied : strings.copy,
    edit: strings.edit,
    mark: marked ? strings.excerptUnmark : strings.excerptMark,
    derive: strings.deriveConversation,
  };
  return (
    <div className={styles.capsules}>
      {actions.map((action) => (
        <Capsule
          key={action}
          action={action}
          label={labels[action]}
          dimmed={isDimmed(action)}
          confirmed={action === "copy" && justCopied}
          onPress={() => onPress(action)}
        />
      ))}
    </div>
  );
}
