/*
 * Plays pointer and touch sequences against real elements to check when a pan starts, which of two
 * nested pans wins, and when it gives way to a click or to scrolling. The handlers write to a log,
 * and each case compares the whole log, so an extra report fails it as well.
 */
import { expect, onTestFinished, test } from "vitest";
import { touch } from "@/testing/finger";
import { attachPan } from "./gestures";

/** A row that can be swiped, inside a box that can be swiped too. */
function scene() {
  const outer = document.body.appendChild(document.createElement("div"));
  const row = outer.appendChild(document.createElement("div"));
  const log: string[] = [];
  const pan = (element: HTMLElement, name: string) =>
    attachPan(element, {
      axis: "x",
      startDistance: 8,
      failDistance: 12,
      onEnd: ({ dx }) => log.push(`${name} ended ${dx}`),
      onCancel: () => log.push(`${name} cancelled`),
    });
  pan(outer, "outer");
  pan(row, "row");
  // A click right after a pan must not get here, while one after a plain tap must.
  row.addEventListener("click", () => log.push("click"));
  onTestFinished(() => outer.remove());

  function play(script: string): string[] {
    for (const step of script.split(", ")) {
      // A step is a type with x and y, each 0 when left out: "move 2 13" becomes `pointermove` at
      // (2, 13).
      const [type = "", clientX = "0", clientY = "0"] = step.split(" ");
      const init = {
        clientX: +clientX,
        clientY: +clientY,
        isPrimary: true,
        bubbles: true,
        cancelable: true,
        detail: 1,
      };
      row.dispatchEvent(new PointerEvent(type === "click" ? type : `pointer${type}`, init));
    }
    return log;
  }
  return play;
}

// With a start distance of 8, a move of 4 stays a tap and 9 starts the row's pan, not the outer
// one's. In the last case 13 across passes the fail distance of 12 first, so the 60 along comes
// too late.
test.each([
  ["down, move 4, up 4, click", ["click"]],
  ["down, move 9, move 50, up 50, click", ["row ended 50"]],
  ["down, move 20, cancel, down, up, click", ["row cancelled", "click"]],
  ["down, move 2 13, move 60 13, up 60 13", []],
])("%s gives %j", (script, expected) => {
  expect(scene()(script)).toEqual(expected);
});

// The columns are both scroll positions, the finger's way and the log. At -50 the finger moves up
// and asks for what is below: with the inner box at its end, the outer one still has 50 to show,
// so nothing pans. `pan-x` on the inner box ends the search there, before the outer box is asked.
test.each<[string, { outer: number; inner: number; style?: string }, number, string[]]>([
  ["what has more to show", { outer: 0, inner: 0 }, -50, []],
  ["what has come to its end inside a box that has not", { outer: 0, inner: 999 }, -50, []],
  ["what has come to its end", { outer: 999, inner: 999 }, -50, ["panned -50"]],
  ["what is at its start", { outer: 0, inner: 0 }, 50, ["panned 50"]],
  [
    "what leaves the axis to the pan",
    { outer: 0, inner: 0, style: "touch-action: pan-x" },
    -50,
    ["panned -50"],
  ],
])("a finger on %s scrolls it, or else pans", (_, { outer, inner, style = "" }, dy, expected) => {
  const element = document.body.appendChild(document.createElement("div"));
  onTestFinished(() => element.remove());
  element.innerHTML = `
    <div style="height: 100px; overflow: auto">
      <div style="height: 150px; overflow: auto; ${style}"><p style="height: 300px"></p></div>
    </div>`;
  const [outerBox, innerBox, text] = element.querySelectorAll("*") as unknown as [Element, Element, Element];
  // The browser cuts 999 down to the end of the range, here 150 - 100 = 50.
  outerBox.scrollTop = outer;
  innerBox.scrollTop = inner;
  const log: string[] = [];
  attachPan(element, { axis: "y", startDistance: 8, onEnd: (pan) => log.push(`panned ${pan.dy}`) });
  touch(text).move(0, dy).lift();
  expect(log).toEqual(expected);
});
