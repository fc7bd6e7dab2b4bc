import { TYPED_MARKERS } from "./markTypes";
import type { TextRange } from "./text";

/** Says whether the marker at an offset was typed just now, and so may count as syntax. */
export type IsNewMarker = (offset: number) => boolean;

const MARKER = new RegExp(`[#>${TYPED_MARKERS}-]`, "g");
/** Stands for the start and the end of a text, which identify a marker as well as a character beside it does. */
const EDGE = "\0";
/** The longest matches are paired first, so that a marker isn't matched to a place that is alike by chance. */
const WIDTHS = [32, 16, 8, 4, 3, 2];

function sideOf(text: string) {
  const units = EDGE + text + EDGE;
  const markers = Array.from(units.matchAll(MARKER), ({ index }) => index);
  return { units, markers, paired: new Uint8Array(units.length) };
}

/** The stretches that end and that begin with a marker. White space alone tells nothing about it. */
function surroundings(units: string, at: number, width: number): string[] {
  const before = units.slice(Math.max(at + 1 - width, 0), at + 1);
  const after = units.slice(at, at + width);
  return [`<${before}`, `>${after}`].filter((key) => key.length > width && key.slice(1).trim().length > 1);
}

/** Where the same marker stands once more before the word ends. */
function nextInWord(units: string, from: number, step: 1 | -1): number | null {
  for (let at = from + step; /\S/.test(units.charAt(at)); at += step) {
    if (units[at] === units[from]) return at;
  }
  return null;
}

/**
 * Tells the markers that were typed into a stored text from those that it already held, by the two texts
 * alone. A marker is known by what stands beside it, so it stays old through any number of changes
 * elsewhere, and when its passage is moved.
 */
export function findNewMarkers(text: string, storedText: string): IsNewMarker {
  const stored = sideOf(storedText);
  if (stored.markers.length === 0) return () => true;
  const edited = sideOf(text);

  function pairAlong(from: number, shift: number, step: 1 | -1) {
    const fits = (at: number) =>
      edited.paired[at] === 0 &&
      stored.paired[at + shift] === 0 &&
      edited.units[at] === stored.units[at + shift];
    for (let at = from; fits(at); at += step) {
      edited.paired[at] = 1;
      stored.paired[at + shift] = 1;
    }
  }

  /**
   * Pairs the next marker of the same word as well. When `_init_.py` becomes `see _main_.py`, nothing beside the
   * first marker is as it was, so only the second marker tells that the first one was there before.
   */
  function pairWithinWord(at: number, place: number, step: 1 | -1) {
    const [next, nextPlace] = [nextInWord(edited.units, at, step), nextInWord(stored.units, place, step)];
    if (next !== null && nextPlace !== null) pairAlong(next, nextPlace - next, step);
  }

  const anchors: [at: number, place: number][] = [];
  for (const width of WIDTHS) {
    const places = new Map<string, number[]>();
    for (const at of stored.markers.filter((marker) => !stored.paired[marker]).reverse()) {
      for (const key of surroundings(stored.units, at, width))
        places.get(key)?.push(at) ?? places.set(key, [at]);
    }
    for (const at of edited.markers) {
      for (const key of edited.paired[at] ? [] : surroundings(edited.units, at, width)) {
        const candidates = places.get(key);
        let place = candidates?.pop();
        while (place !== undefined && stored.paired[place]) place = candidates?.pop();
        if (place === undefined) continue;
        pairAlong(at, place - at, 1);
        pairAlong(at - 1, place - at, -1);
        anchors.push([at, place]);
        break;
      }
    }
  }
  for (const [at, place] of anchors) {
    pairWithinWord(at, place, 1);
    pairWithinWord(at, place, -1);
  }
  return (offset) => !edited.paired[offset + EDGE.length];
}

export const hasNewMarker = (isNew: IsNewMarker, text: string, { start, end }: TextRange): boolean =>
  Array.from(text.slice(start, end).matchAll(MARKER)).some(({ index }) => isNew(start + index));
