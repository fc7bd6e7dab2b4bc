/*
 * Drives the diagnostics factory with a memory sink and compares the held records, mostly as
 * formatted lines. Error messages and text facts carry words that may not appear in any line. The
 * last test turns to capacity and to sinks failing beside each other.
 */
import { expect, test } from "vitest";
import {
  combineDiagnosticsSinks,
  createDiagnostics,
  createMemoryDiagnosticsSink,
  type Diagnostics,
  formatDiagnosticRecord,
} from "./diagnostics";

const named = (name: string) => Object.assign(new Error("a private thought"), { name });

test.each<[(diagnostics: Diagnostics) => void, string[]]>([
  [(d) => d.report("x"), ["event x"]],
  [(d) => d.report("x", new RangeError("a private thought")), ["event x error=RangeError"]],
  [(d) => d.report("x", named("Not-Safe")), ["event x error=Error"]],
  [(d) => d.report("x", named("A".repeat(65))), ["event x error=Error"]],
  [(d) => d.report("x", null), ["event x error=NonError"]],
  [
    (d) => d.report("x", undefined, { rows: 3, label: "text", ok: true, "1a": 1, "a-b": 1, n: NaN }),
    ["event x rows=3 ok=true"],
  ],
  [(d) => d.duration("m", 12.34, { worst: 16.75 }), ["perf m ms=12.3 worst=16.75"]],
  [(d) => d.duration("m", 12), ["perf m ms=12"]],
  [(d) => d.duration("m", 0), ["perf m ms=0"]],
  [(d) => [-1, NaN, Infinity].map((ms) => d.duration("m", ms)), []],
  [(d) => d.startTimer("m")({ rows: 1 }), ["perf m ms=5 rows=1"]],
])("%s writes %j", (act, lines) => {
  const sink = createMemoryDiagnosticsSink();
  // The timer row uses both readings: startTimer takes 5, the function it returns takes 10, hence
  // ms=5.
  const readings = [5, 10];
  act(createDiagnostics(sink, () => readings.shift() ?? 0));
  expect(sink.records().map(formatDiagnosticRecord)).toEqual(lines.map((line) => `orvelline ${line}`));
});

test("the memory keeps the newest 200 records, whatever the sink before it does", () => {
  const memory = createMemoryDiagnosticsSink();
  const failing = {
    record() {
      throw new Error("broken");
    },
  };
  const diagnostics = createDiagnostics(combineDiagnosticsSinks(failing, memory), () => 0);
  // This makes 201 records for 200 places, so ms 0 drops out and ms 1 is the oldest. The text
  // label leaves no facts, and the strict comparison demands that the meta key is then absent.
  for (let ms = 0; ms <= 200; ms++) diagnostics.duration("m", ms, { label: "dropped" });
  expect(memory.records()).toHaveLength(200);
  expect(memory.records()[0]).toStrictEqual({ kind: "duration", metric: "m", ms: 1 });
});
