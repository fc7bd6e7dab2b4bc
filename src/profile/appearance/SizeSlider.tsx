/*
 * Turns pointer positions and key presses into one of three text sizes. Both ways end in moveTo,
 * which rounds, clamps and reports a step only if it differs from the current one. The slider
 * keeps no state: the thumb moves when the parent hands back the new value.
 */
import type { KeyboardEvent, PointerEvent } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { css } from "@/design/css";
import { Text } from "@/design/Text";
import type { TextSize } from "@/strings/preferences";
import styles from "./SizeSlider.module.css";

const STEPS: readonly TextSize[] = ["small", "medium", "large"];
const LAST = STEPS.length - 1;
/** From each end of the control to the track. */
const TRACK_INSET = 18;
/**
 * Distances in steps, not places. Home and End go the whole length and rely on the clamp in
 * moveTo: from "medium", End asks for 1 + 2 = 3 and lands on 2.
 */
const KEY_STEPS: Record<string, number | undefined> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  End: LAST,
  Home: -LAST,
};

interface SizeSliderProps {
  value: TextSize;
  onChange(value: TextSize): void;
  labels: Record<TextSize, string>;
  hint: string;
}

/** A slider of three steps, for finger, mouse and arrow keys. */
export function SizeSlider({ value, onChange, labels, hint }: SizeSliderProps) {
  const current = STEPS.indexOf(value);

  // Accepts fractions and places beyond the ends. Leaving out an unchanged step matters while
  // dragging, since many pointer moves fall within the same one.
  function moveTo(place: number) {
    const step = STEPS[Math.min(LAST, Math.max(0, Math.round(place)))];
    if (step && step !== value) onChange(step);
  }
  // Only a captured pointer counts, so a mouse that merely passes over changes nothing. With a
  // width of 236 the track is 200 long; a pointer 118 from the left edge gives (118 - 18) / 200 *
  // 2 = 1, "medium". The floor of 1 avoids a division by zero or a reversed direction in a very
  // narrow control.
  function followPointer({ currentTarget, clientX, pointerId }: PointerEvent<HTMLElement>) {
    if (!currentTarget.hasPointerCapture(pointerId)) return;
    const { left, width } = currentTarget.getBoundingClientRect();
    moveTo(((clientX - left - TRACK_INSET) / Math.max(1, width - 2 * TRACK_INSET)) * LAST);
  }
  function followKey(event: KeyboardEvent) {
    const steps = KEY_STEPS[event.key];
    if (!steps) return;
    event.preventDefault();
    moveTo(current + steps);
  }

  return (
    <MorphGlassPill className={styles.pill}>
      <div
        role="slider"
        tabIndex={0}
        aria-label={hint}
        aria-valuemin={0}
        aria-valuemax={LAST}
        aria-valuenow={current}
        aria-valuetext={labels[value]}
        className={styles.slider}
        style={css({ "--track-inset": `${TRACK_INSET}px`, "--reach": `${(current / LAST) * 100}%` })}
        onPointerDown={(event) => {
          // Capture has to come before followPointer, which ignores a pointer without it. It also
          // keeps the drag going when the finger leaves the control, and the browser ends it when
          // the pointer is lifted.
          if (event.button === 0) event.currentTarget.setPointerCapture(event.pointerId);
          followPointer(event);
        }}
        onPointerMove={followPointer}
        onKeyDown={followKey}
        data-testid="text-size-slider"
      >
        <div className={styles.track}>
          <span className={styles.reached} />
          {STEPS.map((step, place) => (
            <span key={step} className={styles.dot} data-reached={place <= current} />
          ))}
          <span className={styles.thumb} />
        </div>
        <div className={styles.labels}>
          {STEPS.map((step) => (
            <Text
              key={step}
              variant={step === value ? "footnoteStrong" : "footnote"}
              color={step === value ? "accentText" : "textSecondary"}
              cap={1.4}
            >
              {labels[step]}
            </Text>
          ))}
        </div>
      </div>
    </MorphGlassPill>
  );
}
