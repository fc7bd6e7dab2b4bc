/*
 * Checks the list's state and the timing of its reloads without a database or a real clock.
 * `heldList` keeps each read open until the test answers it, so loads can overlap or fail in a
 * chosen order, and held timers move time by exact steps. Where identity matters the tests use
 * `toBe`, since an unchanged state must be the same object and not just an equal one.
 */
import { expect, test, vi } from "vitest";
import { createDomainEventBus, type DomainEvent } from "@/domain";
import type { ConversationRowVM } from "@/repositories/client";
import { conversationRow as row } from "@/testing/conversationRows";
import { createHeldTimers } from "@/testing/heldTimers";
import { createConversationList, readListAhead } from "./conversationList";
import { createListReloads } from "./listReloads";

/** A list whose reads the test answers; null fails one. */
function heldList() {
  // One entry for each read that is still open, the newest last.
  const answers: ((rows: ConversationRowVM[] | null) => void)[] = [];
  const repository = {
    listConversations: () =>
      new Promise<ConversationRowVM[]>((resolve, reject) => {
        answers.push((rows) => (rows ? resolve(rows) : reject(new Error("unreadable"))));
      }),
  };
  const list = createConversationList(repository);
  const shown = list.state.getSnapshot;
  // The default for `loading` runs before the body, so the new read is already in `answers` when
  // `pop` takes the newest one. To answer an older read, pass its promise: nothing new starts, and
  // `pop` finds that read once the later ones are answered.
  async function load(rows: ConversationRowVM[] | null, loading = list.reload()) {
    answers.pop()?.(rows);
    await loading;
    return shown();
  }
  return { list, repository, shown, load };
}

test("a reload keeps every record that looks the same, and the whole state when all do", async () => {
  const { load } = heldList();
  // A function, so that each load gets its own `avatar` object and only a comparison by content
  // can find the rows equal.
  const blue = () => ({ avatar: { kind: "color", color: "#0000ff" } }) as const;
  const first = await load([row("a", blue()), row("b"), row("c")]);
  expect(await load([row("a", blue()), row("b"), row("c")])).toBe(first);

  // Only "b" looks as before, and it is found at its old place, 1. "a" has lost its colour and "c"
  // has a new preview, so both are new records and give -1.
  const { rows } = await load([row("b"), row("a"), row("c", { preview: "new" })]);
  expect(rows.map((shown) => first.rows.indexOf(shown))).toEqual([1, -1, -1]);
  // The first empty load replaces three rows; the second finds none on either side and must leave
  // the state alone, though its array is a new one.
  expect(await load([])).toBe(await load([]));
});

test.each([
  ["serve the first load only", false, ["read 1", "read 2"]],
  ["are dropped after a change", true, ["read 2", "read 3"]],
])("rows that were read ahead %s", async (_, changes, expected) => {
  let reads = 0;
  const conversationList = { listConversations: async () => [row(`read ${++reads}`)] };
  const events = createDomainEventBus(() => {});
  // Starts read 1 at once, before any list exists. An event then discards that answer, so the
  // loads below begin with read 2.
  readListAhead({ conversationList, events });
  if (changes) events.emit({ type: "conversation.deleted", conversationId: "a" });
  // `true` is needed here: only a list that includes the archived rows takes what was read ahead.
  const list = createConversationList(conversationList, true);
  for (const id of expected) {
    await list.reload();
    expect(list.state.getSnapshot().rows).toEqual([row(id)]);
  }
});

test("the load started last wins, also for the list that comes next", async () => {
  const { list, repository, load } = heldList();
  const earlier = list.reload();
  await load([row("new")]);
  // The older read is answered last, and its rows must not replace the newer ones.
  expect((await load([row("old")], earlier)).rows).toEqual([row("new")]);

  // A cancelled load must not be remembered either: its empty answer would otherwise be what the
  // next list starts with.
  const abandoned = list.reload();
  list.cancel();
  await load([], abandoned);
  expect(createConversationList(repository).state.getSnapshot().rows).toEqual([row("new")]);
  // Rows are remembered separately with and without the archived ones, so this list has nothing to
  // start from.
  expect(createConversationList(repository, true).state.getSnapshot().status).toBe("loading");
});

test("a failure shows only while nothing else does", async () => {
  const { list, shown, load } = heldList();
  expect((await load(null)).status).toBe("error");
  const retry = list.refresh();
  expect(shown().status).toBe("loading");
  const content = await load([row("a")], retry);

  const refresh = list.refresh();
  expect(shown().refreshing).toBe(true);
  // The failed refresh keeps the rows and also ends `refreshing`; `content` has it false.
  expect(await load(null, refresh)).toEqual(content);
});

test("a pin shows ahead of the database", async () => {
  const { list, shown, load } = heldList();
  const before = await load([row("a", { pinned: true }), row("b")]);
  list.pinOptimistically("a");
  list.pinOptimistically("unknown");
  // Pinning a row that is pinned already, or an id that isn't in the list, sets no state at all.
  expect(shown()).toBe(before);
  list.pinOptimistically("b");
  expect(shown().rows).toEqual([row("b", { pinned: true }), before.rows[0]]);
});

test("a covered home reloads once, 300 ms after the last change or when it shows again", async () => {
  const { timers, wait } = createHeldTimers();
  const reload = vi.fn();
  const reloads = createListReloads(reload, timers);
  const emit = (type: DomainEvent["type"], active = false) =>
    reloads.onEvent({ type } as DomainEvent, active);

  // Each event starts the delay again: 3 × 299 = 897 ms pass without a reload, and 1 ms more
  // completes the 300 after the last event.
  for (const type of ["draft.updated", "message.created", "merge.removed"] as const) {
    emit(type);
    await wait(299);
  }
  expect(reload).toHaveBeenCalledTimes(0);
  await wait(1);
  expect(reload).toHaveBeenCalledTimes(1);

  emit("conversation.updated");
  reloads.flush();
  expect(reload).toHaveBeenCalledTimes(2);
  // Nothing waits any more, so this adds no reload. Nor does the next event, as its type doesn't
  // concern the list even while the home shows.
  reloads.flush();
  emit("relation.removed", true);
  await wait(1000);
  expect(reload).toHaveBeenCalledTimes(2);
  emit("draft.updated", true);
  expect(reload).toHaveBeenCalledTimes(3);
});

test("a command on 200 conversations costs a shown home one read at once and one after", async () => {
  const { timers, wait } = createHeldTimers();
  // Each read takes 20 ms, so the whole loop below runs while the first is still open.
  const reload = vi.fn(() => new Promise<void>((resolve) => timers.after(20, resolve)));
  const reloads = createListReloads(reload, timers);
  for (let index = 0; index < 200; index++)
    reloads.onEvent({ type: "conversation.deleted", conversationId: `c${index}` }, true);
  expect(reload).toHaveBeenCalledTimes(1);
  // Two waits end the two reads; the third would let a surplus one show up.
  for (let read = 0; read < 3; read++) await wait(20);
  expect(reload).toHaveBeenCalledTimes(2);
});
