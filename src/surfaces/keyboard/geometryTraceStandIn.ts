// The geometry trace isn't part of this build: it is always off and records nothing.

export const SPACER_SAMPLE_REASON = {
  willShow: 1,
  reconciled: 2,
  willHide: 3,
  didHide: 4,
  watchdog: 5,
  resumeFast: 6,
  resumeLate: 7,
} as const;

export function isGeometryTraceEnabled(): boolean {
  return false;
}

export function traceGeometry(_event: string, _values: Record<string, unknown> = {}): void {}
