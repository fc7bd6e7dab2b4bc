import { useSyncExternalStore } from "react";
import { durations } from "../timing";

/** How long one section of the composer takes to open or close. */
export const COMPOSER_GROWTH_MS = durations.standard + 40;

function createSignal<Args extends unknown[]>() {
  const listeners = new Set<(...args: Args) => void>();
  return {
    listen(listener: (...args: Args) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    send(...args: Args) {
      for (const listener of [...listeners]) listener(...args);
    },
  };
}

let growths = 0;
const growing = createSignal<[]>();
const planned = createSignal<[change: number]>();
const settled = createSignal<[]>();

/** Starts one growth. Each needs its `endComposerGrowth`, also when it is interrupted or its section unmounts. */
export function beginComposerGrowth(change = 0): void {
  growths += 1;
  if (growths === 1) growing.send();
  planComposerGrowth(change);
}

/** Announces a change of the composer's height without starting a growth. */
export function planComposerGrowth(change: number): void {
  if (change !== 0) planned.send(change);
}

export function endComposerGrowth(): void {
  growths = Math.max(0, growths - 1);
  if (growths > 0) return;
  growing.send();
  settled.send();
}

export function composerIsGrowing(): boolean {
  return growths > 0;
}

export const onComposerGrowthPlanned = planned.listen;
export const onComposerGrowthSettled = settled.listen;

export function useComposerGrowing(): boolean {
  return useSyncExternalStore(growing.listen, composerIsGrowing);
}
