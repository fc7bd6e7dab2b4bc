/*
 * Tests the press lock on its own, then the transition log that the lock holds back. The first
 * test builds a lock over a fake store for each row. The second uses the shared lock and log, so
 * its steps build on one another: a locked line, five presses, a batch, then a full file.
 */
import { afterEach, expect, test, vi } from "vitest";
import { files } from "@/platform/storage/files";
import { createDiagnosticsAccess, diagnosticsBlocked, registerDiagnosticsPress } from "./access";
import { diagnostics } from "./diagnostics";

afterEach(() => vi.useRealTimers());

// The window includes its edge: at 10,000 the press at 0 still counts, at 10,001 it drops out and
// four remain. A toggle empties the run, so nine presses toggle once and ten toggle twice.
test.each([
  { times: [0, 1, 2, 3, 10_000], written: [true] },
  { times: [0, 1, 2, 3, 10_001], written: [] },
  { times: [0, 1, 2, 3, 4, 5, 6, 7, 8], written: [true] },
  { times: [0, 1, 2, 3, 4, 5, 6, 7, 8, 9], written: [true, false] },
])("presses at $times store $written", ({ times, written }) => {
  const write = vi.fn();
  const access = createDiagnosticsAccess({ read: () => false, write });
  const answers = times.flatMap((at) => access.press(at) ?? []);
  expect(write.mock.calls.flat()).toEqual(written);
  expect(answers).toEqual(written.map((unlocked) => (unlocked ? "unlocked" : "locked")));
});

test("the transition log is written once unlocked, in batches, and starts over when it is full", () => {
  vi.useFakeTimers();
  vi.spyOn(console, "info").mockImplementation(() => {});
  // One below the size at which the log starts over, so the first batch is still appended.
  const size = vi.spyOn(files.documents, "size").mockReturnValue(262_143);
  const append = vi.spyOn(files.documents, "append").mockResolvedValue();
  const replace = vi.spyOn(files.documents, "replace").mockRejectedValue(new Error("disk full"));
  const line = (ms: number) => `orvelline perf tx_a_ms ms=${ms}\n`;

  diagnostics.duration("tx_a_ms", 0);
  vi.advanceTimersByTime(300);
  expect(diagnosticsBlocked()).toBe(true);
  // The store can't be written here, and the lock opens all the same.
  for (let press = 0; press < 5; press++) registerDiagnosticsPress();
  expect(diagnosticsBlocked()).toBe(false);

  // These are 301 lines, of which the batch keeps the newest 300, so ms=0 is missing below. The
  // message_send_ms record lacks the tx_ prefix and never reaches the log.
  for (let ms = 0; ms <= 300; ms++) diagnostics.duration("tx_a_ms", ms);
  diagnostics.duration("message_send_ms", 1);
  vi.advanceTimersByTime(300);
  const newest = Array.from({ length: 300 }, (_, index) => line(index + 1)).join("");
  expect(append.mock.calls).toEqual([["perf-tx.log", newest]]);

  size.mockReturnValue(262_144);
  diagnostics.duration("tx_a_ms", 7);
  vi.advanceTimersByTime(300);
  expect(replace.mock.calls).toEqual([["perf-tx.log", line(7)]]);
});
