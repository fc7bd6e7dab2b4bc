/*
 * Checks behaviour of the basic controls that only a real browser can show: text direction,
 * computed font sizes, hover styles, shadows and key events. Most tests render one element and
 * then read its computed style or position.
 */
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { Storage } from "@/platform/storage/keyValue";
import { renderThemed } from "@/testing/render";
import { NativeGlassButton } from "./controls/NativeGlassButton";
import { Layer } from "./layers/Layer";
import { Pressable } from "./Pressable";
import { Text } from "./Text";

const element = (testID: string) => page.getByTestId(testID).element();

// The control style is kept in storage, so it would otherwise carry over into the tests that
// follow.
afterEach(() => {
  vi.useRealTimers();
  Storage.removeItemSync("orvelline.preferences.controlStyle");
});

test("each paragraph takes its own direction", async () => {
  await renderThemed(
    <Text testID="text" style={{ whiteSpace: "pre-wrap" }}>
      {"سلام!\nok?"}
    </Text>,
  );
  // Measures the left side of a single character through a range over the text node. Offsets count
  // from 0 and include the line break: the first paragraph holds 0 to 4, the break is 5, and "ok?"
  // holds 6 to 8.
  const leftOf = (offset: number) => {
    const range = new Range();
    range.setStart(element("text").firstChild as Node, offset);
    range.setEnd(element("text").firstChild as Node, offset + 1);
    return range.getBoundingClientRect().left;
  };
  // In a right-to-left paragraph the closing "!" stands left of the first letter. In the next one
  // "?" stands right of "o", which would fail if the second paragraph took its direction from the
  // first.
  expect(leftOf(4)).toBeLessThan(leftOf(0));
  expect(leftOf(8)).toBeGreaterThan(leftOf(6));
});

test("where a floor is set, fields and their mirrors keep to it and other text doesn't", async () => {
  await renderThemed(
    <div className="text-footnote" style={{ ["--field-floor" as string]: "16px" }} data-testid="around">
      <input />
      <textarea className="text-footnote" />
      <div className="text-footnote field-text" />
      <div className="text-footnote" />
    </div>,
  );
  // In document order: input, textarea, mirror, plain text. The last is compared with the
  // surrounding element's size and not with a number, so the footnote size may change without
  // touching this test.
  const sizes = [...element("around").children].map((child) => getComputedStyle(child).fontSize);
  expect(sizes).toEqual(["16px", "16px", "16px", getComputedStyle(element("around")).fontSize]);
});

// The hover look is an `::after` box. Its content computes to an empty string in quotes when the
// box exists and to "none" when it doesn't.
test.each([
  [false, '""'],
  [true, "none"],
])("a control that is disabled: %s shows hover: %s", async (disabled, content) => {
  await renderThemed(
    <Pressable disabled={disabled} testID="control">
      Go
    </Pressable>,
  );
  // The page may still be laid out anew under a pointer that has come, and only its next move is noticed.
  const shown = async () => {
    await userEvent.hover(element("control"));
    return getComputedStyle(element("control"), "::after").content;
  };
  await expect.poll(shown).toBe(content);
});

test("a tinted control that floats has a ring", async () => {
  // Stored before rendering, because ThemeProvider reads this preference only once, when it
  // mounts.
  Storage.setItemSync("orvelline.preferences.controlStyle", "tinted");
  await renderThemed(<NativeGlassButton symbol="latest" label="Latest" testID="latest" onPress={() => {}} />);
  // A shadow with no offset, no blur and a spread of 1.5px is drawn as an even ring.
  expect(getComputedStyle(element("latest").firstElementChild as Element).boxShadow).toContain(
    "0px 0px 0px 1.5px",
  );
});

// Browsers report key code 229 for a key that an input method is handling. Such an Escape belongs
// to the text being composed and must not close the layer; 27 is the ordinary Escape.
test.each([
  [229, 0],
  [27, 1],
])("Escape with the key code %i reaches a layer %i times", async (keyCode, times) => {
  const [onKey, onBack] = [vi.fn(), vi.fn()];
  await renderThemed(
    <Layer aria-label="Sheet" onKey={onKey} onBack={onBack}>
      <input data-testid="field" />
    </Layer>,
  );
  // The event starts at the field inside the layer, so it has to bubble to reach the layer's
  // handling.
  element("field").dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", keyCode, bubbles: true }));
  expect([onKey.mock.calls.length, onBack.mock.calls.length]).toEqual([times, times]);
});
