/*
 * Plays timed presses on real buttons and compares the labels that were logged with those
 * expected. Each row of the table builds its page with `startPage`, which also starts
 * `holdRepeatedTaps`, and then sends made-up events. Their time stamps are set by hand, so no test
 * has to wait. They count from `performance.now()`, because `awaitReading` sets its deadline by a
 * running clock. Keys have a test of their own at the end.
 */
import { expect, onTestFinished, test } from "vitest";
import { awaitReading, holdRepeatedTaps } from "./repeatedTaps";

interface Act {
  /** Milliseconds from the end of the act before. */
  after: number;
  /**
   * Pixels from the left edge; 50, the middle of the first button, when absent.
   */
  at?: number;
  by?: string;
  /** As the browser counts quick clicks at one place. A screen reader's have none. */
  count?: number;
  /** A long press, which a phone ends without a click. */
  long?: boolean;
}

/**
 * "Open" is 100 px wide. A press puts "Delete" over it and "Close" beside it, and "Bin" does so to ask something; "More" and
 * "Next" change or keep their label.
 */
function startPage(name: string, mark?: string) {
  const pressed: string[] = [];
  const add = (label: string, left: number, onPress = () => {}) => {
    const button = document.createElement("button");
    button.textContent = label;
    button.style.cssText = `position: fixed; top: 0; left: ${left}px; width: 100px; height: 50px`;
    // A long press sends no click, so the menu event counts as a press too.
    for (const type of ["click", "contextmenu"]) {
      button.addEventListener(type, () => {
        // Logged before `onPress` runs, so "More" appears under the label it had when pressed.
        pressed.push(button.textContent);
        onPress();
      });
    }
    document.body.append(button);
    onTestFinished(() => button.remove());
    return button;
  };
  const button = add(name, 0, () => {
    if (name === "More") button.textContent += "!";
    // The first press is in the log already and makes its length 1. A control pressed again under
    // `data-keeps-taps` makes it 2 and adds no second pair.
    if (!["Open", "Bin"].includes(name) || pressed.length > 1) return;
    if (name === "Bin") awaitReading();
    add("Delete", 0);
    add("Close", 100);
  });
  if (mark) button.toggleAttribute(mark, true);
  onTestFinished(holdRepeatedTaps());
  return pressed;
}

const twice = (after: number, second?: Partial<Act>): Act[] => [
  { after: 0, by: second?.by },
  { after, ...second },
];

// A row holds the test's name, the first button's label, the presses, the expected log and an
// attribute for that button. A press lasts 50 ms, so the first ends at 50 and its 350 ms run until
// 400. After waits of 200 and 110 the second comes at 250 and is held back, the third at 410 and
// acts: being held back didn't prolong the time. A question from the first press counts as unread
// until about 900. A wait of 800 presses at 850, too early; waits of 700 and 400 press at 750 and
// 1200.
test.each<[string, string, Act[], string[], string?]>([
  ["the same control acts each time", "Next", [...twice(90), { after: 90 }], ["Next", "Next", "Next"]],
  ["a double tap spares what has come under the finger", "Open", twice(300), ["Open"]],
  ["and a control that has changed its meaning", "More", twice(300), ["More"]],
  ["a later tap acts", "Open", twice(360), ["Open", "Delete"]],
  ["also after one that was held back", "Open", [...twice(200), { after: 110 }], ["Open", "Delete"]],
  ["so does a tap elsewhere", "Open", twice(90, { at: 110 }), ["Open", "Close"]],
  ["and a screen reader's", "Open", twice(90, { count: 0 }), ["Open", "Delete"]],
  ["and a mouse's", "Open", twice(90, { by: "mouse" }), ["Open", "Delete"]],
  ["but for its double click", "Open", twice(90, { by: "mouse", count: 2 }), ["Open"]],
  ["a control of several values gets every tap", "More", twice(90), ["More", "More!"], "data-every-tap"],
  [
    "one that makes something new gets one",
    "Next",
    [...twice(90), { after: 360 }],
    ["Next", "Next"],
    "data-one-tap",
  ],
  ["one that keeps its taps is pressed again", "Open", twice(850), ["Open", "Open"], "data-keeps-taps"],
  ["unless it has changed", "More", [...twice(850), { after: 850 }], ["More"], "data-keeps-taps"],
  ["and until a pause", "Open", twice(950), ["Open", "Delete"], "data-keeps-taps"],
  ["a question isn't answered before it can be read", "Bin", twice(800), ["Bin"]],
  [
    "but then, also after a press that came too early",
    "Bin",
    [...twice(700), { after: 400 }],
    ["Bin", "Delete"],
  ],
  ["and at once elsewhere", "Bin", twice(400, { at: 110 }), ["Bin", "Close"]],
  [
    "from then on each press counts",
    "Bin",
    [...twice(300, { at: 110 }), { after: 360, at: 90 }],
    ["Bin", "Close", "Delete"],
  ],
  [
    "nor by a tap where a long press has raised it",
    "Bin",
    [{ after: 0, long: true }, { after: 600 }],
    ["Bin"],
  ],
  [
    "while one where the last tap was answers it",
    "Bin",
    [
      { after: 0, at: 110 },
      { after: 100, long: true },
      { after: 500, at: 110 },
    ],
    ["Bin", "Close"],
  ],
  ["a mouse that rests doesn't answer it either", "Bin", twice(800, { by: "mouse" }), ["Bin"]],
  ["one that has moved does", "Bin", twice(500, { by: "mouse", at: 65 }), ["Bin", "Delete"]],
  [
    "and whoever goes on clicking",
    "Bin",
    [1, 2, 3, 4].map((count) => ({ after: 250, by: "mouse", count })),
    ["Bin", "Delete"],
  ],
  ["so does a screen reader", "Bin", twice(500, { count: 0 }), ["Bin", "Delete"]],
])("%s", (_, name, acts, expected, mark) => {
  const pressed = startPage(name, mark);
  let time = performance.now();
  for (const { after, at = 50, by = "touch", count = 1, long } of acts) {
    // Looked up anew for each press, since the one before may have put "Delete" on top.
    const target = document.elementFromPoint(at, 25);
    const send = (type: string, detail: number, timeStamp: number) => {
      const place = { isPrimary: true, pointerType: by, clientX: at, clientY: 25 };
      const event = new PointerEvent(type, { bubbles: true, cancelable: true, detail, ...place });
      // An event's own time stamp can't be written to, so a property on the event itself hides it.
      Object.defineProperty(event, "timeStamp", { value: timeStamp });
      target?.dispatchEvent(event);
    };
    const down = time + after;
    time = down + 50;
    // A screen reader's press is sent as a bare click, with neither pointer nor mouse events
    // before it.
    if (count) {
      send("pointerdown", 0, down);
      if (long) send("contextmenu", 0, down);
      send("pointerup", 0, time);
      if (long) continue;
      send("mousedown", count, time);
    }
    // Some browsers date a click by when the busy page got to it.
    send("click", count, time + 1000);
  }
  expect(pressed).toEqual(expected);
});

test("nor does the key that raised it, pressed again", () => {
  onTestFinished(holdRepeatedTaps());
  const button = document.body.appendChild(document.createElement("button"));
  onTestFinished(() => button.remove());
  const start = performance.now();
  const acts = (key: string, after: number) => {
    const event = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true });
    Object.defineProperty(event, "timeStamp", { value: start + after });
    // False when a listener has prevented the key's default, which here means that it was held
    // back.
    return button.dispatchEvent(event);
  };
  expect(acts("Enter", 0)).toBe(true);
  awaitReading();
  expect(acts("Enter", 800)).toBe(false);
  // Tab becomes the last key, so Enter at 820 is no longer a repeat and passes, although the
  // question's time still runs.
  expect([acts("Tab", 810), acts("Enter", 820)]).toEqual([true, true]);
});
