/*
 * Tests how the intake admits imports, words their outcomes and routes what they stored. `setUp`
 * makes the intake eligible and enters a scope, which starts the recovery; a test has to give way
 * once before `run` admits anything. Stored candidates then end up in `receive` or, when the pick
 * came too late, in `abandon`.
 */
import { expect, it, vi } from "vitest";
import type { ImportCandidate, ImportOutcome } from "@/media/import/importOutcome";
import { whenLoaded } from "@/platform/lazyCode";
import { giveWay } from "@/platform/timers";
import { createIntake, type ImportAdapter } from "./intake";

const READY: ImportOutcome = { status: "ready", candidate: { id: "a" } as ImportCandidate };

function setUp(recover: ImportAdapter["recover"] = async () => ({ interrupted: false })) {
  const receive = vi.fn(async () => {});
  const abandon = vi.fn(async () => {});
  // A new object for each intake matters, because recoveries are remembered by adapter for as long
  // as the module lives. A shared one would let the first case's recovery answer for the others.
  const adapter = { recover };
  const intake = createIntake({
    loadAdapter: async () => adapter,
    // Runs the task at once, so the recovery is already under way when `setUp` returns.
    defer(task) {
      task();
      return () => {};
    },
    receive,
    abandon,
  });
  intake.setEligible(true);
  return { intake, receive, abandon, leaveScope: intake.enterScope(true), state: intake.state.getSnapshot };
}

// The last column is the count of completed operations: a canceled pick counts, a busy one
// doesn't. In the last row `diskFull` takes precedence over the error's own code.
it.each<[ImportOutcome, string | null, number]>([
  [READY, "ready", 1],
  [{ status: "canceled" }, null, 1],
  [{ status: "busy" }, null, 0],
  [{ status: "error", code: "too_large" }, "too_large", 1],
  [{ status: "error", code: "copy_failed", diskFull: true }, "disk_full", 1],
])("words the outcome %j as %s", async (outcome, feedback, completed) => {
  const { intake, receive, state } = setUp();
  await giveWay();
  expect(await intake.run(async () => outcome)).toBe(outcome);
  expect(state()).toEqual({ running: false, recovering: false, feedback, completed });
  expect(receive).toHaveBeenCalledTimes(outcome === READY ? 1 : 0);
});

// The third recovery fails because its code couldn't be loaded, which isn't reported as a failed
// recovery.
it.each([
  ["interrupted", async () => ({ interrupted: true })],
  ["recovery_failed", () => Promise.reject(new Error("unreadable"))],
  [null, () => whenLoaded(Promise.reject(new Error("offline")))],
])("reports a recovery that ends as %s, and only once", async (feedback, recover) => {
  const { intake, leaveScope, state } = setUp(recover);
  await giveWay();
  expect(state()).toMatchObject({ recovering: false, feedback });
  leaveScope();
  // The second scope meets the same adapter, whose remembered recovery answers null, so the first
  // feedback isn't repeated.
  intake.enterScope(true);
  await giveWay();
  expect(state()).toMatchObject({ recovering: false, feedback: null });
});

it("starts an operation inside the call, but none during the recovery or during another", async () => {
  const { intake } = setUp();
  const operation = vi.fn(() => new Promise<ImportOutcome>(() => {}));
  // Refused while the recovery still runs, so this resolves although the operation itself never
  // would.
  await intake.run(operation);
  await giveWay();
  expect(operation).not.toHaveBeenCalled();
  void intake.run(operation);
  // Checked without waiting: the recovery has loaded the adapter, so `run` reaches the operation
  // synchronously, as a picker needs.
  expect(operation).toHaveBeenCalledTimes(1);
  await intake.run(operation);
  expect(operation).toHaveBeenCalledTimes(1);
});

it.each(["scope", "eligibility"])("drops the answer of a pick that outlives its %s", async (what) => {
  const { intake, receive, abandon, leaveScope, state } = setUp();
  await giveWay();
  const answer = await intake.run(async (_adapter, _isCurrent, onCopying) => {
    if (what === "scope") leaveScope();
    else intake.setEligible(false);
    // Comes after the operation has been canceled, so it must not set the feedback to "copying".
    onCopying();
    return READY;
  });
  expect(answer).toBeUndefined();
  expect(receive).not.toHaveBeenCalled();
  // The file is already stored by now, so its candidate is handed over for clearing up instead of
  // being dropped silently.
  expect(abandon).toHaveBeenCalledWith([{ id: "a" }]);
  expect(state()).toMatchObject({ running: false, feedback: null, completed: 0 });
});
