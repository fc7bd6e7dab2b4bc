import type { Device, DeviceOptions } from "../tools/device.ts";

/** One line of the table. Machines are noisy, so a bound is on the comparison within one run. */
export interface Figure {
  scenario: string;
  value: number;
  /** "ms" unless given. */
  unit?: string;
  baseline?: number;
  /** The most that `value / baseline`, `value - baseline` or `value` itself may be. */
  bound?: { ratio: number } | { extra: number } | { atMost: number };
}

export interface Bench {
  /** Where the instrumented build is served. */
  origin: string;
  /** A browser with an empty profile and no service worker; it is closed when the scenario has ended. */
  device(options?: DeviceOptions): Promise<Device>;
}

/** What a file in `scenarios/` exports as `scenario`. */
export type Scenario = (bench: Bench) => Promise<Figure[]>;

export function median(values: readonly number[]): number {
  const sorted = values.toSorted((a, b) => a - b);
  const middle = (sorted.length - 1) / 2;
  return ((sorted[Math.floor(middle)] ?? Number.NaN) + (sorted[Math.ceil(middle)] ?? Number.NaN)) / 2;
}

/** Runs the measurements in turn, so that noise falls on all alike, and answers each one's median. */
export async function alternate<Name extends string>(
  rounds: number,
  measurements: Record<Name, () => Promise<number>>,
): Promise<Record<Name, number>> {
  const runs = (Object.keys(measurements) as Name[]).map((name) => ({ name, samples: [] as number[] }));
  // The first round only warms caches and compilers.
  for (let round = 0; round <= rounds; round++) {
    for (const { name, samples } of round % 2 ? runs.toReversed() : runs) {
      const sample = await measurements[name]();
      if (round > 0) samples.push(sample);
    }
  }
  return Object.fromEntries(runs.map(({ name, samples }) => [name, median(samples)])) as Record<Name, number>;
}
