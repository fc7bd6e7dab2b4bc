/** Whole milliseconds from the start of a video. */
export interface TrimRange {
  startMs: number;
  endMs: number;
}

/** The range from 0 to 0 is the whole video. The turn comes first, then the mirror, then the crop. */
export interface VideoExportOptions extends TrimRange {
  rotation: 0 | 90 | 180 | 270;
  flipped: boolean;
  /** In fractions of the turned and mirrored picture. */
  crop: { x: number; y: number; width: number; height: number } | null;
  mute: boolean;
  /** A transparent picture that is stretched over every frame of the result. */
  overlayUri: string | null;
}

/** A temporary file, for its receiver to remove. Only an export tells the size. */
export interface VideoEditResult {
  uri: string;
  durationMs: number;
  width?: number;
  height?: number;
}

/** Runs one job at a time. */
export interface VideoEditModule {
  /** From 1 it trims, from 2 it exports too. */
  protocol?: number;
  trim(uri: string, startMs: number, endMs: number): Promise<VideoEditResult>;
  export?(uri: string, options: VideoExportOptions): Promise<VideoEditResult>;
  cancel(): void;
  addListener(event: "onProgress", listener: (event: { fraction: number }) => void): { remove(): void };
}
