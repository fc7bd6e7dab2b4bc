/*
 * Tests the geometry trace and the two analyses that read its records. The first two tests go
 * through the recorder itself: its switch, its limit, its listeners and its filter for values. The
 * others never record anything: they write a trace as a short text, turn it into records with a
 * helper, and hand these to the pure functions that judge menu cycles and find divergences.
 */
import { expect, test, vi } from "vitest";
import {
  clearGeometryTrace,
  formatGeometryTraceRecord,
  type GeometryTraceRecord,
  geometryTraceRecords,
  sanitizeTraceValues,
  setGeometryTraceEnabled,
  subscribeGeometryTrace,
  traceGeometry,
} from "./geometryTrace";
import { findKeyboardDivergences, findSpacerDivergences } from "./keyboardDivergences";
import { summarizeMenuCycles } from "./menuCycles";

/** Records from "event name=value name=value, event …". */
function trace(text: string): GeometryTraceRecord[] {
  // The position in the text serves as the time. Values go through JSON.parse, so 300 becomes a
  // number and true a boolean, as the analyses expect.
  return text.split(", ").map((line, t) => {
    const [event = "", ...pairs] = line.split(" ");
    const entries = pairs
      .map((pair) => pair.split("="))
      .map(([name, value = ""]) => [name, JSON.parse(value)]);
    return { t, event, values: Object.fromEntries(entries) };
  });
}

test("the trace records only while it is on, and keeps the last 600", () => {
  const printed = vi.spyOn(console, "info").mockImplementation(() => {});
  const listener = vi.fn();
  const stop = subscribeGeometryTrace(listener);
  traceGeometry("ignored");
  expect([geometryTraceRecords(), printed.mock.calls, listener.mock.calls]).toEqual([[], [], []]);

  setGeometryTraceEnabled(true);
  // That makes 601 records for 600 places, so the one with n=0 falls out.
  for (let n = 0; n <= 600; n++) traceGeometry("step", { n });
  setGeometryTraceEnabled(false);
  const records = geometryTraceRecords();
  expect([records.length, records[0]?.values]).toEqual([600, { n: 1 }]);
  expect(printed.mock.lastCall?.[0]).toMatch(/^\[geometry\] \d+ step n=600$/);

  clearGeometryTrace();
  stop();
  // The listener ran 604 times: once for each use of the switch, 601 times for the steps and once
  // for the clearing. The list taken earlier still has its 600 records, because clearing puts a
  // new list in place.
  expect([geometryTraceRecords(), records.length, listener.mock.calls.length]).toEqual([[], 600, 604]);
  printed.mockRestore();
});

test("only booleans and finite numbers under plain names are kept", () => {
  // Math.round takes halves upwards, so 2.25 gives 2.3 but -2.25 gives -2.2. The -0.01 becomes a
  // negative zero, which prints as 0. The name of 33 letters is one too long.
  const values = sanitizeTraceValues({
    ...{ up: 2.25, down: -2.25, zero: -0.01, on: false },
    ...{ text: "12", nan: Number.NaN, none: null, _hidden: 1, "1st": 1, ["x".repeat(33)]: 1 },
  });
  expect(formatGeometryTraceRecord({ t: 7, event: "e", values })).toBe(
    "[geometry] 7 e up=2.3 down=-2.2 zero=0 on=false",
  );
});

/**
 * The menu opens over a keyboard of 300 and a viewport of 700, the values that later events are
 * compared with. The bubble settles 0.5 away, which is just within the tolerance.
 */
const OPEN = "viewport_layout height=700, menu_open viewport=1 keyboard=300, bubble_open windowY=100";
const CLOSE = "menu_close, bubble_close windowY=100, bubble_settled windowY=100.5";

// Only the named fields are compared. A viewport that shrinks and comes back still fails, with two
// resizes. A keyboard that hides counts before menu_close and not after it. A new opening ends the
// cycle before it.
test.each([
  [`${OPEN}, viewport_layout height=700.5, ${CLOSE}`, [{ pass: true, maxDeltaY: 0.5, viewportBefore: 700 }]],
  [`${OPEN}, bubble_sample windowY=88, ${CLOSE}`, [{ pass: false, maxDeltaY: 12 }]],
  [
    `${OPEN}, viewport_layout height=400, viewport_layout height=700, ${CLOSE}`,
    [{ pass: false, viewportResizes: 2, viewportAfter: 700 }],
  ],
  [`${OPEN}, keyboard_will_hide height=0, ${CLOSE}`, [{ pass: false, keyboardChanges: 1 }]],
  [`${OPEN}, menu_close, keyboard_will_hide height=0, bubble_settled windowY=100`, [{ pass: true }]],
  [`${OPEN}, bubble_settled windowY=100`, [{ pass: false, maxDeltaY: 0 }]],
  [`menu_open viewport=600, bubble_open, ${CLOSE}`, [{ pass: false, maxDeltaY: null, viewportBefore: 600 }]],
  [
    `${OPEN}, menu_close, ${OPEN}, ${CLOSE}, ${OPEN}`,
    [
      { cycle: 1, pass: false, settledY: null },
      { cycle: 2, pass: true },
      { cycle: 3, pass: false },
    ],
  ],
])("menu cycles of %s", (text, cycles) => {
  expect(summarizeMenuCycles(trace(text))).toMatchObject(cycles);
});

const settled = (height: number, visible: boolean) =>
  `keyboard_metrics settled=true height=${height} visible=${visible}`;

// A frame change leaves the last lifecycle event standing, so the third row is still hidden at a
// height of 300. Unsettled samples are passed over, and so is a spacer's fallback at willHide (3).
test.each([
  [`keyboard_did_hide, ${settled(300, false)}`, ["stale_height"]],
  [`keyboard_did_show, ${settled(0, true)}`, ["missing_height"]],
  [`keyboard_will_hide, keyboard_will_change_frame, ${settled(300, true)}`, ["lifecycle_mismatch"]],
  [`${settled(0, false)}, keyboard_did_show, ${settled(300, true)}`, []],
  ["keyboard_metrics settled=false height=300 visible=false", []],
  ["spacer_state reason=4 visible=false fallback=300", ["fallback_after_hide"]],
  ["spacer_state reason=5 visible=false fallback=0 phase=0 steady=300", ["steady_without_keyboard"]],
  ["spacer_state reason=5 visible=true fallback=300, spacer_state reason=3 visible=false fallback=300", []],
])("divergences of %s", (text, kinds) => {
  // Both finders read every trace, so each row also shows that the other one stays silent.
  const found = [...findKeyboardDivergences(trace(text)), ...findSpacerDivergences(trace(text))];
  expect(found.map(({ kind }) => kind)).toEqual(kinds);
});
