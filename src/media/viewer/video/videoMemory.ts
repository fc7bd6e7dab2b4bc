/** Where each video was left, and which have started by themselves. Both last until the page is closed. */

const CAPACITY = 40;
const TOO_NEAR_START_S = 0.5;
const TOO_NEAR_END_S = 0.75;

/** The oldest write first. */
const positions = new Map<string, number>();
const started = new Set<string>();

/** A position near the start or the end forgets the video. `duration` is 0 when it isn't known. */
export function rememberVideoPosition(video: string, time: number, duration: number): void {
  if (!Number.isFinite(time)) return;
  positions.delete(video);
  if (time < TOO_NEAR_START_S || (duration > 0 && time >= duration - TOO_NEAR_END_S)) return;
  positions.set(video, time);
  if (positions.size > CAPACITY) positions.delete(positions.keys().next().value as string);
}

export const recallVideoPosition = (video: string): number => positions.get(video) ?? 0;
export const hasStartedVideo = (video: string): boolean => started.has(video);
export const markVideoStarted = (video: string): void => void started.add(video);
