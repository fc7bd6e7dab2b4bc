/*
 * Drives a deck of three cards through its public methods and checks where it comes to rest and
 * which host callbacks ran. Time moves only when a test waits, so a call can be placed in the
 * middle of a motion. Each test builds its own deck and host.
 */
import { expect, test, vi } from "vitest";
import { conversationRow } from "@/testing/conversationRows";
import { createHeldClock } from "@/testing/database";
import { createHeldTimers } from "@/testing/heldTimers";
import { createDeck } from "./deck";

function openDeck() {
  const clock = createHeldClock();
  const { timers, wait } = createHeldTimers(clock);
  const host = {
    rows: ["a", "b", "c"].map((id) => conversationRow(id)),
    ready: true,
    step: 300,
    reducedMotion: false,
    onPaged: vi.fn(),
    onOpen: vi.fn(),
    onOpenFailed: vi.fn(),
    onClose: vi.fn(),
  };
  const deck = createDeck(() => host, {
    ...timers,
    now: clock.now,
    // A frame comes 50 ms after it is asked for, so a motion advances in coarse steps and the
    // waits leave room beyond its duration.
    nextFrame: (task) => timers.after(50, task),
  });
  // The selection starts as null; this falls back to index 0 and selects "a".
  deck.snapBack();
  return {
    deck,
    host,
    wait,
    at: () => [deck.selectedId.getSnapshot(), deck.position.get(), deck.progress.get()],
  };
}

test("a swipe selects when it has settled, and not when it is cancelled after its end", async () => {
  const { deck, host, wait, at } = openDeck();
  deck.startPan();
  // 2000 / 300 is more than six cards, but the position is held to the selected card's neighbours,
  // so it stops at 1.
  deck.movePan(-2000);
  deck.endPan(-2000, 0);
  // The pan still counts as current after its end, so this sends the position back to card 0
  // before the settling could select "b".
  deck.cancelPan();
  await wait(400);
  expect(at()).toEqual(["a", 0, 0]);

  deck.startPan();
  deck.endPan(0, -600);
  await wait(400);
  expect(at()).toEqual(["b", 1, 0]);
  expect(host.onPaged).toHaveBeenCalledOnce();
});

test("a held key keeps turning", async () => {
  const { deck, wait, at } = openDeck();
  // Ten repeats span 500 ms and one turn takes 190 ms. Repeats towards a card already being
  // approached are ignored, and past "c" there is no row to turn to.
  for (let repeat = 0; repeat < 10; repeat++) {
    deck.turn(1);
    await wait(50);
  }
  expect(at()).toEqual(["c", 2, 0]);
});

test("each notch of a wheel turns a card, however quickly they follow each other", async () => {
  const { deck, host, wait, at } = openDeck();
  deck.turnAgain(1);
  await wait(50);
  deck.turnAgain(1);
  await wait(400);
  expect(at()).toEqual(["c", 2, 0]);
  // The second notch selects "b" directly and starts a new motion, so only the arrival at "c" is
  // reported.
  expect(host.onPaged).toHaveBeenCalledOnce();
});

test("Back or a drag down cancels an opening, and only the next Back closes", async () => {
  const { deck, host, wait, at } = openDeck();
  deck.beginOpen(1);
  await wait(100);
  // The answer belongs to the motion that the drag has just cancelled, so the end of this same
  // drag may not close the deck.
  expect(deck.startDismissal()()).toBe(false);
  deck.beginOpen(1);
  await wait(100);
  deck.cancelOrClose();
  await wait(400);
  expect(at()).toEqual(["b", 1, 0]);
  expect([host.onOpen.mock.calls, host.onClose.mock.calls]).toEqual([[], []]);
  deck.cancelOrClose();
  expect(host.onClose).toHaveBeenCalledOnce();
});

test("a card opens once, and one that can't be opened returns to the deck", async () => {
  const { deck, host, wait, at } = openDeck();
  host.onOpen.mockImplementation(() => {
    throw new Error("no route");
  });
  deck.beginOpen(0);
  // Ignored, because the first opening is still under way.
  deck.beginOpen(1);
  await wait(800);
  expect(host.onOpen.mock.calls).toEqual([[host.rows[0]]]);
  expect(host.onOpenFailed).toHaveBeenCalledOnce();
  expect(at()).toEqual(["a", 0, 0]);
});
