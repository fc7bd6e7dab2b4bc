/*
 * Draws a slider that follows the player's state, except while a finger is down, when a local
 * share from 0 to 1 takes over. Moves change only that share and the seek waits for the release,
 * so until then the times, the fill and the knob preview a target that the player hasn't been sent
 * to. Keys skip the preview and seek at once.
 */
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { css } from "@/design/css";
import { Text } from "@/design/Text";
import { clamp } from "@/lib/clamp";
import { useStore } from "@/lib/useStore";
import { formatDuration } from "@/message/attachmentFacts";
import { claimPress, observePointer } from "@/platform/input/pointers";
import type { VideoPlayer } from "@/platform/videoPlayer";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./video.module.css";

const STEP_S = 10;
/**
 * The infinite steps rely on the clamp in `step`: from 42 s of 60, End gives 42 + Infinity, cut to
 * 60, and Home ends at 0.
 */
const KEY_STEPS = new Map([
  ["ArrowRight", STEP_S],
  ["ArrowUp", STEP_S],
  ["ArrowLeft", -STEP_S],
  ["ArrowDown", -STEP_S],
  ["Home", -Infinity],
  ["End", Infinity],
]);

/** Reports the share of the track under the finger, then null; the release seeks there. */
function attachScrub(track: HTMLElement, player: VideoPlayer, onDrag: (share: number | null) => void) {
  return observePointer(track, (down) => {
    claimPress(down);
    // Measured once per press, so a layout change during the drag isn't followed. With left 100
    // and width 200, x 150 gives 0.25, and x 400 gives 1.5, cut to 1.
    const { left, width } = track.getBoundingClientRect();
    const shareAt = (event: PointerEvent) => clamp((event.clientX - left) / Math.max(width, 1), 0, 1);
    onDrag(shareAt(down));
    return {
      onMove: (event) => onDrag(shareAt(event)),
      onUp(event) {
        // Read at the release, since the duration may have become known after the press. While it
        // is 0 there is nowhere to seek, and only the preview ends.
        const { duration } = player.state.getSnapshot();
        if (duration > 0) player.seek(shareAt(event) * duration);
        onDrag(null);
      },
      onCancel: () => onDrag(null),
    };
  });
}

interface VideoScrubberProps {
  player: VideoPlayer;
  leading: ReactNode;
  trailing: ReactNode;
}

/** The seek bar between the elapsed and the remaining time. */
export function VideoScrubber({ player, leading, trailing }: VideoScrubberProps) {
  const { strings } = useAppLanguage();
  const { time, duration } = useStore(player.state);
  const track = useRef<HTMLDivElement>(null);
  const [dragged, setDragged] = useState<number | null>(null);
  // `setDragged` keeps its identity between renders, so only another player attaches again. What
  // `observePointer` returns serves as the effect's cleanup.
  useEffect(() => (track.current ? attachScrub(track.current, player, setDragged) : undefined), [player]);

  const shown = dragged !== null && duration > 0 ? dragged * duration : time;
  const progress = duration > 0 ? clamp(shown / duration, 0, 1) : 0;
  const elapsed = formatDuration(shown * 1000);

  function step(event: KeyboardEvent) {
    const by = KEY_STEPS.get(event.key);
    if (by === undefined) return;
    // Keeps the arrows, Home and End from also scrolling the page. Other keys have returned by
    // now, so Tab still moves the focus.
    event.preventDefault();
    player.seek(clamp(player.time() + by, 0, duration));
  }

  return (
    <MorphGlassPill className={styles.scrubber} style={{ borderRadius: 24 }} testID="video-scrubber">
      {leading}
      <Text variant="footnote">{elapsed}</Text>
      <div
        ref={track}
        role="slider"
        tabIndex={0}
        aria-label={strings.videoPosition}
        aria-valuemin={0}
        aria-valuemax={Math.round(duration)}
        aria-valuenow={Math.round(shown)}
        aria-valuetext={elapsed}
        className={styles.track}
        style={css({ "--progress": `${progress * 100}%`, "--knob": dragged === null ? "12px" : "18px" })}
        data-testid="video-scrubber-track"
        onKeyDown={step}
      />
      <Text variant="footnote" color="textSecondary">
        {`-${formatDuration(Math.max(duration - shown, 0) * 1000)}`}
      </Text>
      {trailing}
    </MorphGlassPill>
  );
}
