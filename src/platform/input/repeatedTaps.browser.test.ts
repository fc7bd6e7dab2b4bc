import { expect, onTestFinished, test } from "vitest";
import { holdRepeatedTaps } from "./repeatedTaps";

interface Act {
  at?: number;
  /** Milliseconds since the act before. */
  after: number;
  count?: number;
  by?: string;
}

/** "Open" is 100 px wide. A press puts "Delete" over it and "Close" beside it, "More" and "Next" change or keep their label. */
function startPage(name: string) {
  const pressed: string[] = [];
  const add = (label: string, left: number, onPress = () => {}) => {
    const button = document.createElement("button");
    button.textContent = label;
    button.style.cssText = `position: fixed; top: 0; left: ${left}px; width: 100px; height: 50px`;
    button.addEventListener("click", () => {
      pressed.push(button.textContent);
      onPress();
    });
    document.body.append(button);
    onTestFinished(() => button.remove());
    return button;
  };
  const button = add(name, 0, () => {
    if (name === "More") button.textContent = "Erase";
    if (name !== "Open" || pressed.length > 1) return;
    add("Delete", 0);
    add("Close", 100);
  });
  onTestFinished(holdRepeatedTaps());
  return { button, pressed };
}

test.each<[string, string, Act[], string[]]>([
  [
    "the same control goes on acting",
    "Next",
    [{ after: 0 }, { after: 90 }, { after: 90 }],
    ["Next", "Next", "Next"],
  ],
  [
    "what has come under the finger is spared",
    "Open",
    [{ after: 0 }, { after: 700 }, { at: 70, after: 90 }],
    ["Open"],
  ],
  [
    "so is a control that has changed its meaning",
    "More",
    [{ after: 0 }, { after: 600 }, { after: 600 }],
    ["More"],
  ],
  ["after a pause it acts", "Open", [{ after: 0 }, { after: 900 }], ["Open", "Delete"]],
  [
    "so it does for one who goes on tapping",
    "Open",
    [{ after: 0 }, { after: 700 }, { after: 700 }, { after: 700 }],
    ["Open", "Delete"],
  ],
  [
    "a control that the first tap missed acts at once",
    "Open",
    [{ at: 104, after: 0 }, { after: 90 }],
    ["Open"],
  ],
  ["a tap elsewhere acts at once", "Open", [{ after: 0 }, { at: 110, after: 90 }], ["Open", "Close"]],
  [
    "a screen reader's click acts at once",
    "Open",
    [{ after: 0 }, { after: 90, count: 0 }],
    ["Open", "Delete"],
  ],
  [
    "a mouse's click acts at once",
    "Open",
    [
      { after: 0, by: "mouse" },
      { after: 90, by: "mouse" },
    ],
    ["Open", "Delete"],
  ],
  [
    "its double click doesn't",
    "Open",
    [
      { after: 0, by: "mouse" },
      { after: 90, by: "mouse", count: 2 },
    ],
    ["Open"],
  ],
])("%s", (_, name, acts, expected) => {
  const { pressed } = startPage(name);
  let time = 0;
  for (const { at = 95, after, count = 1, by = "touch" } of acts) {
    time += after;
    const target = document.elementFromPoint(at, 25);
    for (const type of count ? ["pointerdown", "pointerup", "mousedown", "click"] : ["click"]) {
      const init = {
        bubbles: true,
        cancelable: true,
        isPrimary: true,
        pointerType: by,
        clientX: at,
        clientY: 25,
      };
      const event = new PointerEvent(type, { ...init, detail: type.startsWith("pointer") ? 0 : count });
      Object.defineProperty(event, "timeStamp", { value: time });
      target?.dispatchEvent(event);
    }
  }
  expect(pressed).toEqual(expected);
});

test("a control that toggles also gets the taps on what covers it", () => {
  const { button, pressed } = startPage("Open");
  button.toggleAttribute("data-every-tap", true);
  const tap = () => {
    const target = document.elementFromPoint(50, 25);
    const init = { bubbles: true, isPrimary: true, pointerType: "touch", clientX: 50, clientY: 25 };
    target?.dispatchEvent(new PointerEvent("pointerdown", init));
    target?.dispatchEvent(new PointerEvent("click", { ...init, detail: 1 }));
  };
  tap();
  tap();
  expect(pressed).toEqual(["Open", "Open"]);
});
