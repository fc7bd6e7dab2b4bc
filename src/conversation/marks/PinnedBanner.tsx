/*
 * Shows one pin out of a list and keeps its place as an index in state. The wheel, a vertical pan,
 * the arrow keys and two visually hidden buttons go through `step`, which wraps round at both ends
 * and does nothing for a single pin. A press opens the shown message and then moves one place on.
 * A long press or the options button shows a callout from which the pin is opened or unpinned. The
 * list belongs to the caller and may shrink at any time, so the index is clamped on each render.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { classes } from "@/design/css";
import { feelPress, feelSelection } from "@/design/haptics";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { MarkGlyph } from "@/message/MarkGlyph";
import { attachPan, LONG_PRESS_MS } from "@/platform/input/gestures";
import { attachWheelSteps } from "@/platform/input/wheelSteps";
import { fontScale } from "@/platform/window";
import type { MarkedMessage } from "@/repositories/client";
import { passFocusOnLeaving } from "@/shell/navigation/StackScreen";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { measureAnchor, useCallout } from "@/surfaces/callouts/useCallout";
import { bannerText } from "./entryTexts";
import styles from "./markStrips.module.css";
import { swipeStep } from "./pinSwipe";

const MAX_SEGMENTS = 6;
const TWO_LINES_FROM_SCALE = 1.3;
const KEY_STEPS: Record<string, number> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 };

interface PinnedBannerProps {
  /** At least one. */
  pins: readonly MarkedMessage[];
  onOpen(messageId: string): void;
  onUnpin(messageId: string): void;
}

/**
 * There are at most six segments, so with more pins the lit one starts over: of 8 pins, the one at
 * index 7 lights the segment at index 1 (7 % 6).
 */
function Segments({ pins, shown }: { pins: readonly MarkedMessage[]; shown: number }) {
  return (
    <span className={styles.segments}>
      {pins.slice(0, MAX_SEGMENTS).map(({ messageId }, place) => (
        <span key={messageId} className={classes(place === shown % MAX_SEGMENTS && styles.lit)} />
      ))}
    </span>
  );
}

/** One pinned message at a time. A press goes to it and shows the next; swipes, the wheel and the arrows only turn. */
export function PinnedBanner({ pins, onOpen, onUnpin }: PinnedBannerProps) {
  const { strings } = useAppLanguage();
  const callout = useCallout();
  const lines = useStore(fontScale) >= TWO_LINES_FROM_SCALE ? 2 : 1;
  const row = useRef<HTMLDivElement>(null);
  const main = useRef<HTMLElement>(null);
  const [index, setIndex] = useState(0);
  // Unpinning can leave the index past the end: index 3 of four pins is read as 2 once three are
  // left. An empty list gives -1, for which no pin is found and nothing is drawn.
  const shown = Math.min(index, pins.length - 1);
  const cycles = pins.length > 1;

  // Adding the length before taking the remainder keeps a step back from the first pin in range:
  // with 4 pins, (0 - 1 + 4) % 4 is 3. A step must therefore not reach further back than the list
  // is long.
  const step = useLatestCallback((by: number) => {
    if (!cycles || by === 0) return;
    feelSelection();
    setIndex((shown + by + pins.length) % pins.length);
  });
  // Runs again when `cycles` changes, so the gestures are attached only while there is another pin
  // to turn to.
  useEffect(() => {
    if (!cycles || !main.current) return;
    return together(
      attachWheelSteps(main.current, step),
      attachPan(main.current, {
        axis: "y",
        startDistance: 10,
        // Sideways movement starts the pan too, although its axis is `y`: dx 15 with dy 0 is
        // "start", while dx 14 with dy 10 still waits.
        judge: ({ dx, dy }) => (Math.abs(dy) > 10 || Math.abs(dx) > 14 ? "start" : "wait"),
        touchAction: "none",
        // A swipe that amounts to 0 steps ends in `step`'s first check, without a haptic.
        onEnd: (pan) => step(swipeStep(pan)),
      }),
    );
  }, [cycles, step]);

  const pin = pins[shown];
  // Must stay below the hooks, because React needs the same hooks to run on every render.
  if (!pin) return null;
  // Fixed for this render, so a callout opened on this pin still acts on it when the banner has
  // turned to another meanwhile.
  const { messageId } = pin;
  const text = bannerText(pin, strings);

  async function showOptions() {
    const anchor = await measureAnchor(row);
    if (!anchor) return;
    callout?.show({
      anchor,
      compact: true,
      title: strings.pinMark,
      actions: [
        { id: "go", title: strings.openAction },
        { id: "unpin", title: strings.unpin, destructive: true },
      ],
      onSelect: (id) => (id === "go" ? onOpen : onUnpin)(messageId),
    });
  }

  function onKeyDown(event: KeyboardEvent) {
    const by = KEY_STEPS[event.key];
    // Other keys are not in the table and keep their usual effect, as do arrows with Alt or Meta,
    // which browsers use for shortcuts such as going back.
    if (!by || event.altKey || event.metaKey) return;
    event.preventDefault();
    step(by);
  }

  return (
    <div ref={passFocusOnLeaving} className={styles.pinned} data-testid="pinned-banner">
      <MorphGlassPill ref={row} className={styles.banner}>
        <Pressable
          ref={main}
          label={`${strings.pinMark}${cycles ? ` ${shown + 1}/${pins.length}` : ""}: ${text}`}
          hint={cycles ? strings.pinnedBannerCycleHint : strings.pinnedChipHint}
          className={styles.main}
          testID="pinned-banner-main"
          delayLongPress={LONG_PRESS_MS}
          onKeyDown={onKeyDown}
          onPress={() => {
            // The shown pin is opened, and the banner then offers the next one. After the last
            // comes the first: at index 3 of 4 pins, (3 + 1) % 4 is 0. A single pin stays at 0.
            onOpen(messageId);
            setIndex((shown + 1) % pins.length);
          }}
          onLongPress={() => {
            feelPress();
            void showOptions();
          }}
        >
          <MarkGlyph kind="pin" size={13} color="var(--color-accentText)" />
          {cycles && <Segments pins={pins} shown={shown} />}
          <Text dir="auto" variant="footnote" lines={lines} cap={1.8} testID="pinned-banner-text">
            {text}
          </Text>
        </Pressable>
        {cycles && (
          <span className="visually-hidden">
            <button
              type="button"
              tabIndex={-1}
              aria-label={strings.previousPinned}
              onClick={() => step(-1)}
            />
            <button type="button" tabIndex={-1} aria-label={strings.nextPinned} onClick={() => step(1)} />
          </span>
        )}
        <Pressable
          label={strings.moreOptions}
          className={styles.options}
          testID="pinned-banner-menu"
          onPress={showOptions}
        >
          <NativeControlIcon name="more" size={20} />
        </Pressable>
      </MorphGlassPill>
    </div>
  );
}
