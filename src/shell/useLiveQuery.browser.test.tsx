/*
 * Drives the hook with reads that are settled by hand. Each call of `read` leaves an open promise
 * in `asked`, `request` waits until the one at an index exists, and `shown` polls the hook's
 * latest result. So a test decides in which order events, answers and rerenders meet.
 */
import { expect, test, vi } from "vitest";
import { renderHook } from "vitest-browser-react";
import { createDomainEventBus } from "@/domain";
import { type LiveQueryOptions, useLiveQuery } from "./useLiveQuery";

type Options = Partial<LiveQueryOptions<string[]>>;

async function setUp(initialProps: Options = {}) {
  const events = createDomainEventBus();
  const asked: PromiseWithResolvers<string[]>[] = [];
  const read = () => {
    const answer = Promise.withResolvers<string[]>();
    asked.push(answer);
    return answer.promise;
  };
  const hook = await renderHook(
    (more?: Options) =>
      useLiveQuery({ key: "a", read, events, rereadOn: (event) => event.conversationId === "a", ...more }),
    { initialProps },
  );
  return {
    ...hook,
    asked,
    emit: (conversationId = "a") => events.emit({ type: "draft.updated", conversationId }),
    request: (index: number) => vi.waitUntil(() => asked[index], 30_000),
    shown: () => expect.poll(() => hook.result.current),
  };
}

test("events during a read share one more, whose answer alone is shown", async () => {
  const { asked, emit, request, shown, result } = await setUp();
  // Two of these three events concern key "a", yet both are served by one second read, which
  // starts after the first has been answered.
  for (const conversationId of ["a", "b", "a"]) emit(conversationId);
  (await request(0)).resolve(["old"]);
  const second = await request(1);
  expect(result.current.value).toBeUndefined();
  second.resolve(["new"]);
  await shown().toMatchObject({ value: ["new"] });
  expect(asked).toHaveLength(2);
});

test("the cached value is there at once, and outlives a failure and an equal answer", async () => {
  const cached = ["kept"];
  const { emit, request, shown, result } = await setUp({ peek: () => cached });
  (await request(0)).reject(new Error("disk"));
  await shown().toMatchObject({ value: cached, failed: true });
  // What was missed isn't known, so any event makes up for it.
  emit("b");
  (await request(1)).resolve(["kept"]);
  await shown().toMatchObject({ failed: false });
  // The answer was a new array with equal content, so `toBe` proves that the hook kept the old
  // object.
  expect(result.current.value).toBe(cached);
});

test.each([
  [false, undefined],
  [true, ["of a"]],
])("another key drops the late answer (keeping the previous: %s)", async (keepPrevious, meanwhile) => {
  const { emit, request, shown, rerender, result } = await setUp({ keepPrevious });
  (await request(0)).resolve(["of a"]);
  await shown().toMatchObject({ value: ["of a"] });
  emit();
  // This read belongs to key "a" but is answered only after the change to "b", whose own read is
  // the third.
  const late = await request(1);
  // New props replace the old ones whole, so `keepPrevious` has to be given again.
  await rerender({ keepPrevious, key: "b" });
  late.resolve(["late"]);
  const ofB = await request(2);
  expect(result.current.value).toEqual(meanwhile);
  ofB.resolve(["of b"]);
  await shown().toMatchObject({ value: ["of b"] });
});

test("an inactive query reads only once it is active", async () => {
  const { asked, emit, rerender } = await setUp({ active: false });
  emit();
  await rerender({ active: false });
  expect(asked).toHaveLength(0);
  await rerender({ active: true });
  expect(asked).toHaveLength(1);
});
