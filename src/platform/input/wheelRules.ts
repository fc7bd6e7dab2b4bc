/** A busy page gets its wheel events late, but hardly ever this late. */
const PAUSE_MS = 250;
/** A touchpad's turns follow each other more closely, unless the page is busy. */
const LEAST_NOTCH_GAP_MS = 50;
/** Some mice turn by few pixels. A touchpad's swipe on a busy page may fade by two turns alike, but not begin so. */
const LEAST_NOTCH = { alikeFromTheStart: 10, otherwise: 40 };
const LEAST_TURN = 4;
const SMOOTHED_OVER_MS = 60;

/**
 * Tells which turns of the wheel begin a new swipe. A touchpad goes on turning after the fingers have left it, but
 * ever more slowly: a new swipe shows by a speed that grows again. The speed is the same when a busy page gets
 * several turns late and as one. A mouse wheel's notches are all alike, and each begins anew.
 */
export function createSwipeStarts(): (time: number, distance: number) => boolean {
  let last = { time: Number.NEGATIVE_INFINITY, distance: 0 };
  /** Since the last pause. */
  let alike = true;
  let speed = 0;
  let fades = true;
  /** The lowest speed while it fades, else the highest. */
  let extreme = 0;

  return (time, distance) => {
    let gap = Math.max(1, time - last.time);
    const paused = gap > PAUSE_MS;
    const repeats = distance === last.distance;
    alike = paused || (alike && repeats);
    const leastNotch = alike ? LEAST_NOTCH.alikeFromTheStart : LEAST_NOTCH.otherwise;
    const notch = repeats && gap > LEAST_NOTCH_GAP_MS && distance >= leastNotch;
    const afresh = notch || paused;
    // Turns that come late in a burst look faster, but aren't larger.
    const grows = distance >= LEAST_TURN && (afresh || distance > last.distance);
    last = { time, distance };
    if (afresh) {
      gap = 16;
      speed = 0;
      fades = true;
      extreme = 0;
    }
    speed += (distance / gap - speed) * (1 - Math.exp(-gap / SMOOTHED_OVER_MS));
    const turned = fades ? grows && speed > 2 * extreme : speed < extreme / 2;
    if (turned) fades = !fades;
    extreme = turned ? speed : fades ? Math.min(extreme, speed) : Math.max(extreme, speed);
    return turned && !fades;
  };
}
