/*
 * Draws one pill that shows either the selection's status with its buttons or, after a press on an
 * action that needs confirming, the question with a way back. The only state is the status text at
 * which the question was asked. From it each render derives whether the question is open, and the
 * same buttons then change their label, look and effect.
 */
import { useState } from "react";
import { AdaptiveNumericText } from "@/design/AdaptiveNumericText";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { classes } from "@/design/css";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { isTinted } from "@/design/theme/tinted";
import { useTheme } from "@/design/theme/useTheme";
import { awaitReading } from "@/platform/input/repeatedTaps";
import styles from "./SelectionPill.module.css";

interface PillButton {
  label: string;
  hint?: string;
  onPress: () => void;
}

interface GlyphButton extends PillButton {
  icon: ControlIconName;
  disabled: boolean;
}

export interface SelectionPillProps {
  status: string;
  cancel: PillButton;
  /**
   * An entry without a `testID` is keyed by its icon, so two such entries need different icons.
   */
  secondaries: readonly (GlyphButton & { testID?: string })[];
  action: GlyphButton & {
    danger?: boolean;
    /** Asked inside the pill before the action runs. */
    confirm?: { question: string; label: string; back: string; onAsk?: () => void };
  };
  testID?: string;
}

/** What is selected and what can be done with it. A change of the status takes an open question back. */
export function SelectionPill({ status, cancel, secondaries, action, testID }: SelectionPillProps) {
  const tinted = isTinted(useTheme());
  // Holding the text and not a flag ties the question to what it was asked about: asked at "3
  // selected", it no longer stands at "2 selected".
  const [askedAt, setAskedAt] = useState<string | null>(null);
  // Setting state during the render makes React render again at once. Without this reset, going
  // from 3 to 2 and back to 3 would open the old question again.
  if (askedAt !== null && askedAt !== status) setAskedAt(null);
  const confirm = askedAt === status ? action.confirm : undefined;

  const act = () => {
    // The first press only asks. The second finds `confirm` set and runs the action; an action
    // without a `confirm` runs at the first press.
    const asks = action.confirm && !confirm;
    if (asks) {
      awaitReading();
      action.confirm?.onAsk?.();
    }
    // When the action runs, the question is cleared along with it, so the pill doesn't go on
    // asking if the selection stays, as after a failed deletion.
    setAskedAt(asks ? status : null);
    if (!asks) action.onPress();
  };

  // Both views share their elements, so that the keyboard's focus stays and the question is read out.
  return (
    <MorphGlassPill control className={classes(styles.pill, tinted && styles.tinted)} testID={testID}>
      <Pressable
        className={styles.button}
        label={confirm ? confirm.back : cancel.label}
        hint={confirm ? undefined : cancel.hint}
        testID={confirm && "selection-confirm-back"}
        onPress={confirm ? () => setAskedAt(null) : cancel.onPress}
      >
        <NativeControlIcon name="close" size={19} />
      </Pressable>
      <AdaptiveNumericText
        role="status"
        variant={confirm ? "calloutStrong" : "callout"}
        className={confirm ? styles.question : styles.status}
        lines={confirm && 5}
        value={confirm ? confirm.question : status}
      />
      {!confirm &&
        secondaries.map((secondary) => (
          <Pressable
            key={secondary.testID ?? secondary.icon}
            className={styles.button}
            label={secondary.label}
            disabled={secondary.disabled}
            testID={secondary.testID ?? "selection-secondary-action"}
            onPress={secondary.onPress}
          >
            <NativeControlIcon name={secondary.icon} size={20} />
          </Pressable>
        ))}
      <Pressable
        className={confirm ? styles.confirm : classes(styles.button, action.danger && styles.danger)}
        label={confirm ? confirm.label : action.label}
        hint={confirm ? undefined : action.hint}
        disabled={!confirm && action.disabled}
        testID={confirm && "selection-confirm-action"}
        onPress={act}
      >
        {confirm ? confirm.label : <NativeControlIcon name={action.icon} size={20} />}
      </Pressable>
    </MorphGlassPill>
  );
}
