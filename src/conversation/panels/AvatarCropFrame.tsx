/*
 * Shows a pending photo at its current crop and turns drags, pinches, wheel turns and keys into
 * changes of that crop. They all end in the pan or zoom of `movesOf`, which reads the crop store,
 * computes the next crop and writes it back. The image takes its size and place from the same
 * store through `animatedStyle`, so the store is what input and picture share.
 */
import { type KeyboardEvent, useEffect, useRef } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { listen, together } from "@/lib/listen";
import { useObjectUrl } from "@/media/files/useObjectUrl";
import { attachFreePan } from "@/platform/input/freePan";
import { attachPinch } from "@/platform/input/touches";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { avatarImageFrame, panAvatarCrop, zoomAvatarCrop } from "./avatarCrop";
import type { PendingPhoto } from "./avatarPhoto";
import styles from "./CustomizeConversationSheet.module.css";

const KEY_STEP = 8;
const KEY_ZOOM = 1.15;
/** So many pixels of the wheel double the zoom. */
const WHEEL_PER_DOUBLING = 400;

/**
 * The signs are the reverse of the arrow's own direction: ArrowLeft pans by +8 and ArrowRight by
 * -8.
 */
const ARROWS: Record<string, [number, number]> = {
  ArrowLeft: [KEY_STEP, 0],
  ArrowRight: [-KEY_STEP, 0],
  ArrowUp: [0, KEY_STEP],
  ArrowDown: [0, -KEY_STEP],
};
/**
 * On many layouts "=" is the unshifted "+" key, so zooming in needs no Shift.
 */
const ZOOMS: Record<string, number> = { "+": KEY_ZOOM, "=": KEY_ZOOM, "-": 1 / KEY_ZOOM };

function movesOf({ photo: { width, height }, crop }: PendingPhoto, side: number) {
  return {
    pan: (dx: number, dy: number) => crop.set(panAvatarCrop(width, height, crop.getSnapshot(), dx, dy, side)),
    zoom: (factor: number) => crop.set(zoomAvatarCrop(width, height, crop.getSnapshot(), factor)),
  };
}

/**
 * Both gestures report totals since their start, while pan and zoom expect steps, so the last
 * total is remembered and only the change is passed on. Totals of 5 and 12 pan by 5 and 7; scales
 * of 1.2 and 1.5 zoom by 1.2 and 1.25. Each start must reset its total, or the first step would
 * include the previous gesture.
 */
function attachGestures(frame: HTMLElement, { pan, zoom }: ReturnType<typeof movesOf>): () => void {
  let moved = { dx: 0, dy: 0 };
  let scaled = 1;
  return together(
    attachFreePan(frame, {
      startDistance: 0,
      onStart() {
        moved = { dx: 0, dy: 0 };
      },
      onMove({ dx, dy }) {
        pan(dx - moved.dx, dy - moved.dy);
        moved = { dx, dy };
      },
    }),
    attachPinch(frame, {
      onStart() {
        scaled = 1;
      },
      onMove({ scale }) {
        zoom(scale / scaled);
        scaled = scale;
      },
    }),
    listen<WheelEvent>(
      frame,
      "wheel",
      (event) => {
        // Keeps the page from scrolling along; the browser honours it only because the listener is
        // registered as not passive.
        event.preventDefault();
        // A deltaY of -400 doubles the zoom and +400 halves it. As a power, two turns of -200
        // equal one of -400.
        zoom(2 ** (-event.deltaY / WHEEL_PER_DOUBLING));
      },
      { passive: false },
    ),
  );
}

/** A photo in the avatar's frame, fitted by dragging and pinching, the wheel, or the arrows with + and −. */
export function AvatarCropFrame({ pending, side }: { pending: PendingPhoto; side: number }) {
  const { photo, crop } = pending;
  const { strings } = useAppLanguage();
  const url = useObjectUrl(photo.uri, photo.mimeType);
  const frame = useRef<HTMLDivElement>(null);
  // Attached anew when the photo or the side changes, since `movesOf` holds on to both.
  useEffect(() => {
    if (frame.current) return attachGestures(frame.current, movesOf(pending, side));
  }, [pending, side]);

  function onKeyDown(event: KeyboardEvent) {
    const [step, factor] = [ARROWS[event.key], ZOOMS[event.key]];
    // Keys with Ctrl or Meta stay with the browser, such as its own page zoom.
    if (event.ctrlKey || event.metaKey || (!step && !factor)) return;
    event.preventDefault();
    if (step) movesOf(pending, side).pan(...step);
    if (factor) movesOf(pending, side).zoom(factor);
  }

  const place = animatedStyle([crop], () => {
    const { width, height, left, top } = avatarImageFrame(
      photo.width,
      photo.height,
      crop.getSnapshot(),
      side,
    );
    return { width: `${width}px`, height: `${height}px`, translate: `${left}px ${top}px` };
  });
  return (
    <div
      ref={frame}
      className={styles.crop}
      style={{ width: side, height: side }}
      role="application"
      aria-label={strings.avatarPhoto}
      aria-description={strings.avatarAdjustHint}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it takes keys of its own
      tabIndex={0}
      onKeyDown={onKeyDown}
      data-testid="customize-crop"
    >
      {url && <img ref={place} src={url} alt="" draggable={false} />}
    </div>
  );
}
