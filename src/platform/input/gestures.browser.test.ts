import { expect, onTestFinished, test } from "vitest";
import { attachLongPress, attachPan } from "./gestures";

/** A row that can be swiped and long-pressed, inside a box that can be swiped too. */
function scene() {
  const outer = document.body.appendChild(document.createElement("div"));
  const row = outer.appendChild(document.createElement("div"));
  const heard: string[] = [];
  const waiting = new Set<() => void>();
  const pan = (element: HTMLElement, name: string) =>
    attachPan(element, {
      axis: "x",
      startDistance: 8,
      failDistance: 12,
      onEnd: ({ dx }) => heard.push(`${name} ended ${dx}`),
      onCancel: () => heard.push(`${name} cancelled`),
    });
  const after = (_delayMs: number, task: () => void) => {
    waiting.add(task);
    return () => void waiting.delete(task);
  };
  pan(outer, "outer");
  pan(row, "row");
  attachLongPress(row, { onLongPress: () => heard.push("long press"), timers: { after } });
  row.addEventListener("click", () => heard.push("click"));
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
      if (type === "rest") for (const task of waiting) task();
      else row.dispatchEvent(new PointerEvent(/click|menu/.test(type) ? type : `pointer${type}`, init));
    }
    return heard;
  }
  return play;
}

test.each([
  ["down, move 4, up 4, click", ["click"]],
  ["down, move 9, rest, move 50, up 50, click", ["row ended 50"]],
  ["down, move 20, cancel, down, up, click", ["row cancelled", "click"]],
  ["down, move 2 13, move 60 13, rest, up 60 13", []],
  ["down, rest, contextmenu, move 50, up 50, click", ["long press"]],
  ["down, contextmenu, rest, up", ["long press"]],
  ["contextmenu", ["long press"]],
])("%s gives %j", (script, heard) => {
  expect(scene()(script)).toEqual(heard);
});
