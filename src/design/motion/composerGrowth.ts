import { useSyncExternalStore } from "react";
import { createSignal } from "@/lib/listen";
import { durations } from "../timing";

/** How long one section of the composer takes to open or close. */
export const COMPOSER_GROWTH_MS = durations.standard + 40;

let growths = 0;
const growing = createSignal();
const planned = createSignal<number>();
const settled = createSignal();

/** Starts one growth. Each needs its `endComposerGrowth`, also when it is interrupted or its section unmounts. */
export function beginComposerGrowth(change = 0): void {
  growths += 1;
  if (growths === 1) growing.emit();
  planComposerGrowth(change);
}

/** Announces a change of the composer's height without starting a growth. */
export function planComposerGrowth(change: number): void {
  if (change !== 0) planned.emit(change);
}

export function endComposerGrowth(): void {
  growths = Math.max(0, growths - 1);
  if (growths > 0) return;
  growing.emit();
  settled.emit();
}

export function composerIsGrowing(): boolean {
  return growths > 0;
}

export const onComposerGrowthPlanned = planned.subscribe;
export const onComposerGrowthSettled = settled.subscribe;

export function useComposerGrowing(): boolean {
  return useSyncExternalStore(growing.subscribe, composerIsGrowing);
}
