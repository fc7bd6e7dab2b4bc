import { expect, onTestFinished, test } from "vitest";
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
  row.addEventListener("click", () => log.push("click"));
  onTestFinished(() => outer.remove());

  function play(script: string): string[] {
    for (const step of script.split(", ")) {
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

test.each([
  ["down, move 4, up 4, click", ["click"]],
  ["down, move 9, move 50, up 50, click", ["row ended 50"]],
  ["down, move 20, cancel, down, up, click", ["row cancelled", "click"]],
  ["down, move 2 13, move 60 13, up 60 13", []],
])("%s gives %j", (script, expected) => {
  expect(scene()(script)).toEqual(expected);
});
