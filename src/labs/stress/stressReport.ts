/**
 * Condenses the raw timings of a stress run into a summary and prints that summary as one line.
 * Times stay unrounded milliseconds until `formatStress` rounds them.
 */
export interface StressSummary {
  sends: number;
  sendP50: number;
  sendP95: number;
  sendMax: number;
  stallMax: number;
  stallOver100: number;
  totalMs: number;
  cells: number;
  bigChars: number;
}

export function summarizeStress(
  sendMs: readonly number[],
  stallMs: readonly number[],
  totalMs: number,
  cells: number,
  bigChars: number,
): StressSummary {
  // `toSorted` copies, which leaves the caller's samples in the order of sending.
  const sorted = sendMs.toSorted((a, b) => a - b);
  // With 20 samples, 0.5 picks index 10 and 0.95 picks index 19. A share of 1 would give 20, so it
  // is held to the last index; without samples the result is 0.
  const at = (share: number) => sorted[Math.min(sorted.length - 1, Math.floor(share * sorted.length))] ?? 0;
  return {
    sends: sorted.length,
    sendP50: at(0.5),
    sendP95: at(0.95),
    sendMax: at(1),
    stallMax: stallMs.reduce((most, ms) => Math.max(most, ms), 0),
    stallOver100: stallMs.filter((ms) => ms > 100).length,
    totalMs,
    cells,
    bigChars,
  };
}

export function formatStress(summary: StressSummary): string {
  const { sends, sendP50, sendP95, sendMax, stallMax, stallOver100, totalMs, cells, bigChars } = summary;
  const ms = (value: number) => `${Math.round(value)}ms`;
  return [
    `STRESS DONE sends=${sends} send p50=${ms(sendP50)} p95=${ms(sendP95)} max=${ms(sendMax)}`,
    `page stall max=${ms(stallMax)} >100ms x${stallOver100}`,
    `total=${(totalMs / 1000).toFixed(1)}s cells=${cells} big=${bigChars}`,
  ].join(" | ");
}
