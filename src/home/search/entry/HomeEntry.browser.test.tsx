/*
 * Runs the whole bar in a real browser with a fake keyboard and a fake repository. The tests cover
 * the way from typing to a chosen hit, rows held under a finger, retry, the limits of a swipe and
 * the card's place above the keyboard. openBar renders the bar and returns its mocks, which a test
 * may then give other answers.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { createDomainEventBus } from "@/domain";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { pressBack } from "@/platform/routing/back";
import type { SearchOptions } from "@/repositories/client";
import { touch } from "@/testing/finger";
import { frames } from "@/testing/frames";
import { renderThemed } from "@/testing/render";
import { searchHit } from "@/testing/searchHits";
import { HomeEntry, type HomeEntryProps } from "./HomeEntry";

// Vitest lifts this above the imports, so the bar and the tests share one fake keyboard. It is
// reset before each test because its state lives in the module.
vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));
beforeEach(() => fakeKeyboard.reset());

const field = page.getByTestId("home-search-input");
const button = (name: string) => page.getByRole("button", { name, exact: true });
const card = () => page.getByTestId("home-entry").element().getBoundingClientRect();

async function openBar(more: Partial<HomeEntryProps> = {}) {
  const events = createDomainEventBus();
  // Only the search for messages answers, with seven hits, so that the cut to five shows.
  const searchGlobal = vi.fn(async (_: string, options?: SearchOptions) =>
    options?.entityTypes?.[0] === "message_text" ? [..."abcdefg"].map((id) => searchHit(id)) : [],
  );
  const callbacks = { onCreate: vi.fn(), onOpenResult: vi.fn(), onExpandedChange: vi.fn() };
  await renderThemed(<HomeEntry repository={{ searchGlobal }} events={events} {...callbacks} {...more} />);
  return { searchGlobal, events, ...callbacks };
}

test("typing shows five hits; the arrow keys reach them, and one that is chosen closes the bar", async () => {
  const { onOpenResult, onExpandedChange } = await openBar();
  await field.click();
  // The flags are open and onlyFocused. Focus alone gives true, true; the first letter turns the
  // second to false.
  await expect.poll(() => onExpandedChange.mock.lastCall).toEqual([true, true]);
  await userEvent.keyboard("x");
  await expect.poll(() => page.getByTestId("search-result").elements().length).toBe(5);
  expect(onExpandedChange.mock.lastCall).toEqual([true, false]);
  // The first arrow leaves the field for hit "a", the second reaches "b".
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{Enter}");
  expect(onOpenResult.mock.calls).toEqual([[searchHit("b")]]);
  await expect.element(field).toHaveValue("");
  await expect.poll(() => onExpandedChange.mock.lastCall).toEqual([false, false]);
});

test("the hits follow the data, but none moves away under a finger", async () => {
  const { searchGlobal, events } = await openBar();
  searchGlobal.mockResolvedValue([]);
  await field.fill("x");
  await expect.element(page.getByText("No results")).toBeVisible();
  // Changes the answers and then reports a change of the data, so the same query is searched again
  // without typing.
  const restore = (...ids: string[]) => {
    searchGlobal.mockImplementation(async (_, options) =>
      options?.entityTypes?.[0] === "message_text" ? ids.map((id) => searchHit(id)) : [],
    );
    events.emit({ type: "conversation.restored", conversationId: "restored" });
  };
  const hits = page.getByTestId("search-result");
  restore("a");
  await expect.element(hits).toBeVisible();

  const finger = touch(hits.element());
  restore("b", "a");
  // The new hits get three frames in which they could wrongly appear; the list must still hold one
  // row.
  await frames(3);
  expect(hits.elements()).toHaveLength(1);
  finger.lift();
  await expect.poll(() => hits.elements().length).toBe(2);
});

test("a failed search offers to try again", async () => {
  const { searchGlobal } = await openBar();
  // Only one call fails, so the retry meets the usual seven hits.
  searchGlobal.mockRejectedValueOnce(new Error("unreadable"));
  await field.fill("x");
  await button("Try again").click();
  await expect.element(page.getByTestId("search-result").first()).toBeVisible();
});

test("the grabber opens the tray and closes the bar, but not by a short or a sideways swipe", async () => {
  const onOpenFullSearch = vi.fn();
  await openBar({ onOpenFullSearch });
  const grabber = button("More creation options");
  const swipe = (dx: number, dy: number) => {
    touch(grabber.element()).move(dx, dy).lift();
    return grabber.element().ariaExpanded;
  };
  // Each swipe starts from the state the one before it left. 18 up and the sideways one fall
  // short, 19 up opens, 24 down falls short and 25 down closes.
  expect([swipe(0, -18), swipe(60, -5), swipe(0, -19), swipe(0, 24), swipe(0, 25)]).toEqual([
    "false",
    "false",
    "true",
    "true",
    "false",
  ]);
  await grabber.click();
  await expect.element(button("Checklist, Soon")).toBeDisabled();
  await button("Wide search").click();
  expect(onOpenFullSearch).toHaveBeenCalledOnce();
});

test("the card stands on the keyboard, also when that returns to a field which kept the focus", async () => {
  await openBar({ renderWideSearch: () => <input aria-label="Wide" /> });
  const gap = () => innerHeight - card().bottom;
  await field.click();
  // The keyboard hides and returns while the field keeps the focus, so the third height must be
  // followed without a new focus event.
  const gaps = [300, 0, 300].map((height) => {
    fakeKeyboard.show(height);
    return gap();
  });
  expect(gaps).toEqual([308, 28, 308]);

  await button("More creation options").click();
  await button("Wide search").click();
  // With the keyboard down, the share of the window is the limit. Once it is up, the room above it
  // is, and the card's top stands at 12.
  expect(card().height).toBeCloseTo(0.88 * innerHeight, 0);
  await page.getByLabelText("Wide").click();
  fakeKeyboard.show(300);
  expect([card().top, gap()]).toEqual([12, 308]);
  pressBack();
  await expect.element(field).toBeVisible();
});
