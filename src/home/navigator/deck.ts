import { createAnimatedValue, pageClock } from "@/design/animation/animatedValue";
import { clamp } from "@/lib/clamp";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import { createStore } from "@/lib/store";
import type { ConversationRowVM } from "@/repositories/client";
import { spatialPage, spatialSelection } from "./spatialModel";

const PAGE_MS = 190;
const CENTRE_MS = 160;
const ZOOM_MS = 260;

/** What the deck's owner knows at this moment. */
export interface DeckHost {
  rows: readonly ConversationRowVM[];
  /** Cards may be turned and opened. */
  ready: boolean;
  step: number;
  reducedMotion: boolean;
  onPaged(row: ConversationRowVM, index: number): void;
  /** The card fills the screen. */
  onOpen(row: ConversationRowVM): void;
  onOpenFailed(): void;
  onClose(): void;
}

export type Deck = ReturnType<typeof createDeck>;

/** Which card is in the middle and how far it is zoomed. Whatever follows a motion runs only if nothing came between. */
export function createDeck(host: () => DeckHost, clock = pageClock) {
  const position = createAnimatedValue(0, clock);
  const progress = createAnimatedValue(0, clock);
  const selectedId = createStore<string | null>(null);
  const opening = createStore(false);
  const generation = createGeneration();
  let pan: { isCurrent: IsCurrent; origin: number } | null = null;
  let paging: { isCurrent: IsCurrent; index: number } | null = null;

  const selectedIndex = () => spatialSelection(host().rows, selectedId.getSnapshot());
  const lasting = (ms: number) => ({ duration: host().reducedMotion ? 0 : ms });
  const takesInput = () => host().ready && !opening.getSnapshot();

  function reset(zoomOutMs: number): void {
    generation.cancel();
    const index = selectedIndex();
    selectedId.set(host().rows[index]?.id ?? selectedId.getSnapshot());
    position.set(index);
    opening.set(false);
    progress.timing(0, lasting(progress.get() === 0 ? 0 : zoomOutMs));
  }

  function settleOn(index: number, isCurrent: IsCurrent): void {
    paging = { isCurrent, index };
    position.timing(index, lasting(PAGE_MS), (finished) => {
      const row = host().rows[index];
      if (!finished || !isCurrent() || !row) return;
      paging = null;
      selectedId.set(row.id);
      host().onPaged(row, index);
    });
  }

  function turn(cards: number): void {
    const index = selectedIndex() + cards;
    // A held key must not start the same motion over and over.
    const underWay = paging?.index === index && paging.isCurrent();
    if (underWay || !takesInput() || !host().rows[index]) return;
    settleOn(index, generation.next());
  }

  function commitOpen(id: string): void {
    const row = host().rows.find((candidate) => candidate.id === id);
    try {
      if (row) host().onOpen(row);
      else reset(ZOOM_MS);
    } catch {
      reset(ZOOM_MS);
      host().onOpenFailed();
    }
  }

  function close(): void {
    reset(ZOOM_MS);
    host().onClose();
  }

  return {
    position,
    progress,
    selectedId,
    opening,
    takesInput,
    close,
    /** Back to the overview of the selected card, with a zoom. */
    resetDeck: () => reset(ZOOM_MS),
    /** The same at once, for when the cards or the frame have changed. */
    snapBack: () => reset(0),
    cancelOrClose: () => (opening.getSnapshot() ? reset(ZOOM_MS) : close()),

    /** Does nothing while the same turn is under way. */
    turn,

    /** Counts each call: a turn that is under way is taken as done. */
    turnAgain(cards: number): void {
      const reached = paging?.isCurrent() && host().rows[paging.index];
      if (reached) selectedId.set(reached.id);
      turn(cards);
    },

    /** Selects a conversation that was just made, and moves to it. */
    focusOn(id: string): void {
      generation.cancel();
      selectedId.set(id);
      position.timing(selectedIndex(), lasting(ZOOM_MS));
    },

    beginOpen(index: number): void {
      const row = host().rows[index];
      if (!row || !takesInput()) return;
      const isCurrent = generation.next();
      opening.set(true);
      selectedId.set(row.id);
      position.timing(index, lasting(CENTRE_MS));
      progress.timing(1, lasting(ZOOM_MS), (finished) => finished && isCurrent() && commitOpen(row.id));
    },

    startPan(): void {
      position.stop();
      pan = { isCurrent: generation.next(), origin: position.get() };
    },

    movePan(travel: number): void {
      const { rows, step, reducedMotion } = host();
      if (!pan?.isCurrent() || reducedMotion) return;
      const index = selectedIndex();
      position.set(
        clamp(pan.origin - travel / step, Math.max(0, index - 1), Math.min(rows.length - 1, index + 1)),
      );
    },

    endPan(travel: number, velocity: number): void {
      const { rows, step, reducedMotion } = host();
      if (!pan?.isCurrent()) return;
      const index = selectedIndex();
      const shown = reducedMotion ? travel : (index - position.get()) * step;
      settleOn(spatialPage(index, shown, velocity, step, rows.length), pan.isCurrent);
    },

    cancelPan(): void {
      if (pan?.isCurrent()) position.timing(selectedIndex(), lasting(PAGE_MS));
    },

    /** A drag downwards begins: during an opening it only cancels that. Answers whether its end may still close the deck. */
    startDismissal(): IsCurrent {
      const isCurrent = generation.current();
      if (opening.getSnapshot()) reset(ZOOM_MS);
      return isCurrent;
    },

    dispose(): void {
      generation.cancel();
      position.stop();
      progress.stop();
    },
  };
}
