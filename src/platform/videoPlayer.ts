import { followedStore, listen, together } from "@/lib/listen";
import type { Store } from "@/lib/store";
import { systemTimers } from "./timers";

/** Times are in seconds. */
export interface VideoState {
  playing: boolean;
  time: number;
  /** 0 while it isn't known. */
  duration: number;
  /** The browser lacks the codec of its picture, which fires no error. */
  soundOnly: boolean;
}

export interface VideoSound {
  muted: boolean;
  rate: number;
}

/** No call on it throws or rejects: what the browser refuses simply doesn't happen. */
export interface VideoPlayer {
  /** Changes about four times a second while the video plays. */
  state: Store<VideoState>;
  /** The position right now, which `state` may lag behind. */
  time(): number;
  play(): void;
  pause(): void;
  seek(seconds: number): void;
  setSound(sound: VideoSound): void;
  /** Works only shortly after a tap, and once the file's size is known. */
  startPictureInPicture(): void;
  onPictureInPicture(listener: { started(): void; stopped(playing: boolean): void }): () => void;
  /** Frees the decoder, and ends picture-in-picture. */
  release(): void;
}

const STATE_EVENTS = [
  "play",
  "pause",
  "timeupdate",
  "seeking",
  "durationchange",
  "loadedmetadata",
  "resize",
  "ended",
];

const CLOSE_PAUSES_WITHIN_MS = 50;

function quietly(action: () => unknown): void {
  // The executor runs at once, so the call still counts as part of the tap.
  new Promise((resolve) => resolve(action())).catch(() => {});
}

export function pictureInPictureSupported(): boolean {
  return globalThis.document?.pictureInPictureEnabled === true;
}

/** `knownDuration` stands in where a file names none, as a browser's own recordings don't. */
export function createVideoPlayer(
  element: HTMLVideoElement,
  url: string,
  { startAt = 0, knownDuration = 0 } = {},
): VideoPlayer {
  element.src = url;
  if (startAt > 0) element.currentTime = startAt;
  const isPlaying = () => !element.paused && !element.ended;
  const read = (): VideoState => ({
    playing: isPlaying(),
    time: element.currentTime,
    duration: Number.isFinite(element.duration) ? element.duration : knownDuration,
    soundOnly: element.readyState >= element.HAVE_METADATA && element.videoWidth === 0,
  });
  return {
    state: followedStore(read, (changed) => listen(element, STATE_EVENTS, changed)),
    time: () => element.currentTime,
    play: () => quietly(() => element.play()),
    pause: () => quietly(() => element.pause()),
    seek: (currentTime) => quietly(() => Object.assign(element, { currentTime })),
    setSound: ({ muted, rate }) =>
      quietly(() => Object.assign(element, { muted, playbackRate: rate, defaultPlaybackRate: rate })),
    startPictureInPicture: () => quietly(() => element.requestPictureInPicture()),
    onPictureInPicture({ started, stopped }) {
      let cancel = () => {};
      // The window's close button pauses the video only after the event that reports the end.
      const left = () => {
        cancel = systemTimers.after(CLOSE_PAUSES_WITHIN_MS, () => stopped(isPlaying()));
      };
      return together(
        listen(element, "enterpictureinpicture", started),
        listen(element, "leavepictureinpicture", left),
        () => cancel(),
      );
    },
    release() {
      if (document.pictureInPictureElement === element) quietly(() => document.exitPictureInPicture());
      element.removeAttribute("src");
      element.load();
    },
  };
}
