/*
 * Previews a photo as the chat's background, with two sample messages over it, and lets the veil
 * be changed before anything is applied. The chosen veil lives in the sheet until `apply` hands it
 * to `onApply`; the owner decides when the sheet goes. While applying, the veil steps, both
 * buttons and leaving are blocked, so the choice can't change under way.
 */
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { animateElement } from "@/design/animation/animateElement";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Layer } from "@/design/layers/Layer";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { durations } from "@/design/timing";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useStore } from "@/lib/useStore";
import { useAssetUri } from "@/media/files/useAssetUri";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./BackgroundSheet.module.css";
import { ChatBackdropImage } from "./ChatBackdropImage";
import { type BackgroundPhoto, isDrawable } from "./useBackgroundChoice";
import { VEIL_STEPS, type Veil } from "./veil";

export interface BackgroundSheetProps {
  asset: BackgroundPhoto;
  /**
   * Where the choice starts, and what `leave` compares with to tell whether there are edits to
   * lose.
   */
  initialVeil: Veil;
  /** Never rejects. The owner takes the sheet away when it is done with it. */
  onApply(veil: Veil): Promise<void>;
  onClose(): void;
}

/**
 * Left and up go one step back, right and down one step on, as usual in a radio group. Other keys
 * have no entry and are left to the browser.
 */
const ARROWS: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

function VeilSteps({
  veil,
  disabled,
  onChange,
}: {
  veil: Veil;
  disabled: boolean;
  onChange(veil: Veil): void;
}) {
  const { strings } = useAppLanguage();

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    const step = ARROWS[event.key];
    if (!step || disabled) return;
    event.preventDefault();
    // Adding the length before the remainder keeps the index from going negative, so the steps
    // wrap round. With n steps, going back from index 0 gives (0 - 1 + n) % n = n - 1, the last;
    // going on from n - 1 gives 0.
    const index = (VEIL_STEPS.indexOf(veil) + step + VEIL_STEPS.length) % VEIL_STEPS.length;
    onChange(VEIL_STEPS[index] ?? veil);
    // The buttons stand in the order of `VEIL_STEPS`, so one index serves both; a button added
    // before them would break this. Focus moves by hand because only the checked step can be
    // reached with Tab. The new step can take focus even while its `tabIndex` is still -1.
    event.currentTarget.querySelectorAll("button")[index]?.focus();
  }

  return (
    <MorphGlassPill
      role="radiogroup"
      aria-label={strings.backgroundVeil}
      className={styles.steps}
      onKeyDown={onKeyDown}
    >
      <Text variant="callout" color="textSecondary" className={styles.word} aria-hidden>
        {strings.backgroundVeil}
      </Text>
      {VEIL_STEPS.map((step) => {
        // Rounding removes floating-point residue: 0.55 * 100 is 55.00000000000001, which would
        // otherwise show in the text, the label and the test id.
        const percent = Math.round(step * 100);
        return (
          <Pressable
            key={step}
            role="radio"
            label={`${strings.backgroundVeil} ${percent}%`}
            aria-checked={step === veil}
            tabIndex={step === veil ? 0 : -1}
            disabled={disabled}
            className={styles.step}
            onPress={() => onChange(step)}
            testID={`veil-${percent}`}
          >
            <Text variant="calloutStrong">{percent}</Text>
          </Pressable>
        );
      })}
    </MorphGlassPill>
  );
}

/** Shows a photo as the background it would be, and lets the person choose the veil over it. */
export function BackgroundSheet({ asset, initialVeil, onApply, onClose }: BackgroundSheetProps) {
  const { strings } = useAppLanguage();
  const insets = useStore(safeAreaInsets);
  // A photo that can't be drawn is passed on as null, so its file isn't asked for.
  const uri = useAssetUri(isDrawable(asset) ? asset : null);
  const [veil, setVeil] = useState(initialVeil);
  const [applying, setApplying] = useState(false);
  const sheet = useRef<HTMLDivElement>(null);
  const moves = !useReduceMotion();
  // Starts the fade before the first paint, so the sheet doesn't flash at full opacity. With
  // reduced motion the effect does nothing and the sheet simply appears.
  useLayoutEffect(() => {
    if (moves && sheet.current)
      return animateElement(sheet.current, { opacity: [0, 1] }, { duration: durations.standard });
  }, [moves]);

  // While applying, the expression stops at true, so neither Back nor the cancel button gets as
  // far as `onClose`. After that, `leaveEdits` is told whether the veil differs from the initial
  // one.
  const leave = () => applying || leaveEdits(veil !== initialVeil, onClose);

  // There is no `try` because `onApply` promises not to reject; a rejection would skip the last
  // line and leave the sheet disabled. That line matters when the owner keeps the sheet open, as
  // the person can then try again or leave.
  async function apply() {
    setApplying(true);
    await onApply(veil);
    setApplying(false);
  }

  const action = applying ? strings.backgroundApplying : strings.setBackground;
  return (
    <Layer modal aria-label={strings.backgroundTitle} onBack={leave} testID="background-sheet">
      <div ref={sheet} className={styles.sheet}>
        <ChatBackdropImage uri={uri} veil={veil} />
        <div
          className={styles.content}
          style={{ paddingTop: insets.top + spacing.md, paddingBottom: insets.bottom + spacing.lg }}
        >
          <Text as="h2" variant="headline" align="center" className={styles.title}>
            {strings.backgroundTitle}
          </Text>
          <div className={styles.samples}>
            <Text className={styles.other}>{strings.introWrite}</Text>
            <Text className={styles.own}>{strings.introReply}</Text>
          </div>
          <VeilSteps veil={veil} disabled={applying} onChange={setVeil} />
          <div className={styles.buttons}>
            <NativeGlassButton symbol="close" label={strings.cancel} disabled={applying} onPress={leave} />
            <NativeGlassButton
              appearance="filled"
              title={action}
              label={action}
              busy={applying}
              disabled={applying}
              onPress={apply}
              className={styles.apply}
              testID="background-apply"
            />
          </div>
        </div>
      </div>
    </Layer>
  );
}
