import { DAY_MS } from "@/domain";
import { createSignal } from "@/lib/listen";
import { createStore, type Store } from "@/lib/store";
import type { BannerContent } from "./BannerCard";

export interface Banner extends Omit<BannerContent, "undo"> {
  /** A banner takes the place of the one with its topic, and lies above the others. */
  topic: string;
  /** How long it stays once nothing holds it. A busy banner stays until it is updated. */
  lifetimeMs: number;
  /** It belongs to no screen: it stays when another one comes on top, and lies below the banners that don't. */
  outlivesScreen?: boolean;
  undo?: { label: string; hint: string; title?: string; onPress(): void };
}

/** Both do nothing once the banner has gone, so a late outcome never touches a newer one. */
export interface ShownBanner {
  /** Changes the banner where it stands, for instance to the outcome of its undo. */
  update(banner: Omit<Banner, "topic">): void;
  close(): void;
}

export interface BannerEntry {
  id: number;
  banner: Banner;
  close(): void;
}

const entries = createStore<readonly BannerEntry[]>([]);
let lastId = 0;

/** The banners to draw, the lowest first. */
export const currentBanners: Store<readonly BannerEntry[]> = entries;

/** Tells the banners that stayed that another header can be reached below them, or none: measure it anew. */
export const screenAtRest = createSignal();

/** A banner that stays all day is still there after any other, and makes way for it meanwhile. */
export const isDayLong = (lifetimeMs: number): boolean => lifetimeMs >= DAY_MS;

const depthOf = ({ banner: { lifetimeMs, outlivesScreen = false } }: BannerEntry) =>
  isDayLong(lifetimeMs) ? lifetimeMs : Number(outlivesScreen);
const lowestFirst = (a: BannerEntry, b: BannerEntry) => depthOf(b) - depthOf(a);

/** Shows an outcome at the top of the screen. It goes by itself, and when another screen comes on top. */
export function showBanner(banner: Banner): ShownBanner {
  const id = ++lastId;
  const { topic } = banner;
  const close = () => entries.set(entries.getSnapshot().filter((entry) => entry.id !== id));
  const others = entries.getSnapshot().filter((entry) => entry.banner.topic !== topic);
  entries.set([...others, { id, banner, close }].sort(lowestFirst));
  return {
    close,
    update(next) {
      const updated = { id, banner: { ...next, topic }, close };
      entries.set(entries.getSnapshot().map((entry) => (entry.id === id ? updated : entry)));
    },
  };
}

export function closeBanners(): void {
  if (entries.getSnapshot().length > 0) entries.set([]);
}

/** For a change of the screen: a banner belongs to the one that it was shown over, unless it says otherwise. */
export function closeScreenBanners(): void {
  for (const { banner, close } of entries.getSnapshot()) if (!banner.outlivesScreen) close();
}
