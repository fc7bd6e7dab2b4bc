/*
 * Drives the text tools in a browser through a mounted composer input: the selection toolbar, the
 * pill with its panel, and the clipboard commands. Tests act by clicks, keys or direct store
 * calls, then read back text, marks, selection and focus. The clipboard is a shared fake, reset
 * before each test. In expected texts | stands for the caret, and square brackets enclose what is
 * bold.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { currentBanners } from "@/design/banner/banners";
import { MAX_MESSAGE_LENGTH } from "@/domain";
import { fakeClipboard } from "@/platform/fakes/clipboard";
import { addBackHandler, pressBack } from "@/platform/routing/back";
import { giveWay } from "@/platform/timers";
import { expectText, mountInput } from "@/testing/composerInput";

// Vitest hoists this call above the imports, so the fake is loaded inside the factory.
vi.mock("@/platform/input/clipboard", () => import("@/platform/fakes/clipboard"));
beforeEach(() => void Object.assign(fakeClipboard, { text: "", denied: false }));

const control = (id: string) => page.getByTestId(id);
const expectShown = (id: string) => expect.element(control(id)).toBeVisible();
const expectGone = (id: string) => expect.element(control(id)).not.toBeInTheDocument();

describe("the selection toolbar", () => {
  it("formats a selection without taking the focus, and Back leaves page by page", async () => {
    const input = await mountInput("rich", { text: "one two", marks: "bold 0-2" });
    await expectGone("selection-tools");
    await input.select(0, 3);
    await control("selection-format").click();
    // Bold covers 0-2 but the selection is 0-3, and a partly covered selection counts as not
    // applied. The press therefore extends the mark to "one" instead of removing it.
    await expect.element(control("selection-style-bold")).toHaveAccessibleDescription("Not applied");
    await control("selection-style-bold").click();
    await expect.element(control("selection-style-bold")).toHaveAccessibleDescription("Applied");
    expect([input.boldParts(), input.selection(), input.reported.focus]).toEqual([
      "[one] two",
      [0, 3],
      [true],
    ]);

    pressBack();
    await expectShown("selection-page-main");
    pressBack();
    await expectGone("selection-tools");
    expectText(input, "one| two");
  });

  it("comes at a second tap on the caret, and goes with the next change", async () => {
    const input = await mountInput("rich", { text: "abc" });
    await control("composer-input").click();
    await expect.element(control("selection-cut")).toBeDisabled();
    await control("selection-lines").click();
    await control("selection-divider-dotted").click();
    // The divider gets a line of its own with the caret on the line after it, and this change of
    // the text closes the toolbar.
    expectText(input, "abc\n...\n|");
    await expectGone("selection-tools");
  });

  it("doesn't come at the first tap after a send", async () => {
    const input = await mountInput("rich", { text: "abc" });
    await input.session.send(async () => ({ id: "sent" }));
    await control("composer-input").click();
    expect(input.tools.getSnapshot().menuRequested).toBe(false);
    await control("composer-input").click();
    expect(input.tools.getSnapshot().menuRequested).toBe(true);
  });

  it("is reached and left by keys alone", async () => {
    const input = await mountInput("rich", { text: "one two" });
    await input.select(4, 7);
    await userEvent.keyboard("{ContextMenu}");
    await expect.element(control("selection-format")).toHaveFocus();
    await userEvent.keyboard("{Enter}");
    await expect.element(control("selection-back")).toHaveFocus();
    // Uses the arrows in both directions before Enter presses the strike tool, which also hands
    // the focus back to the field.
    await userEvent.keyboard("{Tab}{Tab}{ArrowRight}{ArrowRight}{ArrowRight}{ArrowLeft}{Enter}");
    await expect.element(control("composer-input")).toHaveFocus();
    expect([input.marks(), input.selection(), input.reported.focus]).toEqual(["strike 4-7", [4, 7], [true]]);
  });

  it.each([false, true])("is where Shift+Tab goes from the field (in an edit: %s)", async (editBubble) => {
    const input = await mountInput("rich", { text: "one two", editBubble });
    await input.select(4, 7);
    await userEvent.keyboard("{Shift>}{Tab}{/Shift}");
    await expect.element(control("selection-format")).toHaveFocus();
  });

  // 54 is the gap of 6 plus BROWSER_MENU_ROOM of 48. A mouse gets no lift, and in a window 260
  // high the toolbar lacks the room for one, so only the 6 remain.
  it.each([
    { pointer: "touch", windowHeight: 700, distance: 54 },
    { pointer: "mouse", windowHeight: 700, distance: 6 },
    { pointer: "touch", windowHeight: 260, distance: 6 },
  ])(
    "leaves room for the browser's own menu over text that a finger selects: $distance px for $pointer in $windowHeight",
    async ({ pointer, windowHeight, distance }) => {
      await page.viewport(390, windowHeight);
      const { dataset } = document.documentElement;
      // Set before mounting, because SelectionTools asks fingerLeads once as it mounts and doesn't
      // follow later changes.
      dataset.pointer = pointer;
      onTestFinished(() => void delete dataset.pointer);
      const input = await mountInput("rich", { text: "one two" });
      const expectRoom = async () => {
        await expectShown("selection-tools");
        const { bottom } = control("selection-tools").element().getBoundingClientRect();
        expect(input.element.getBoundingClientRect().top - bottom).toBe(distance);
      };
      await input.select(0, 3);
      await expectRoom();

      // Between two elements the focus is nowhere, and the tools come back already then.
      input.element.blur();
      await expectGone("selection-tools");
      // Names the field as the place where the focus is heading. The toolbar mounts anew, so its
      // distance is measured a second time.
      document.body.dispatchEvent(
        new FocusEvent("focusout", { bubbles: true, relatedTarget: input.element }),
      );
      await expectRoom();
    },
  );

  it("lets Back through where it can't be dismissed", async ({ onTestFinished }) => {
    const beneath = vi.fn(() => true);
    onTestFinished(addBackHandler(beneath));
    await mountInput("rich", { text: "abc", expanded: true });
    await expectShown("selection-tools");
    // Dismissing leaves an expanded composer's snapshot unchanged, so goBack returns false and the
    // handler registered earlier gets the press.
    pressBack();
    expect(beneath).toHaveBeenCalledOnce();
  });
});

describe("the pill and its panel", () => {
  it("formats in the keyboard's place, and gives the keyboard back at Back", async () => {
    const input = await mountInput("plain", { text: "one two" });
    await control("text-tools-format").click();
    await expect.element(control("format-bold")).toBeDisabled();
    expect(input.element.inputMode).toBe("none");
    // No keyboard shows here, so the height comes from LEAST_PANEL_HEIGHT: the slot is the band
    // plus 300, and the panel starts below the band.
    expect(control("text-tools-panel").element().clientHeight).toBe(300);
    await input.select(0, 3);
    await control("format-italic").click();
    await expect.element(control("format-italic")).toHaveAttribute("aria-pressed", "true");

    pressBack();
    await expectGone("text-tools-panel");
    expect(input.element.inputMode).toBe("");
    expect([input.marks(), input.selection(), input.reported.focus]).toEqual(["italic 0-3", [0, 3], [true]]);
  });

  it("stands above the keyboard for an edit bubble", async () => {
    await mountInput("plain", { editBubble: true });
    await expectShown("text-tools-pill");
    // The pill's 36 plus the gap of 6. The spacer gets the same band as its extra height.
    expect(control("text-tools-band").element().clientHeight).toBe(42);
    expect(control("keyboard-spacer").element().clientHeight).toBe(42);
  });
});

describe("the clipboard commands", () => {
  it("cut and paste, but cut nothing that the clipboard refused, and say when it lets nothing be read", async () => {
    const input = await mountInput("rich", { text: "one two" });
    await input.select(0, 4);
    fakeClipboard.denied = true;
    input.tools.cut();
    // Cutting waits for the clipboard, so without this pause the text would look untouched even if
    // the refusal were ignored.
    await giveWay();
    expect(input.shown()).toBe("one two");
    input.tools.paste();
    await expect.poll(() => currentBanners.getSnapshot()[0]?.banner.text).toMatch(/^Couldn’t paste/);
    fakeClipboard.denied = false;
    input.tools.cut();
    await giveWay();
    await input.select(3);
    input.tools.paste();
    await giveWay();
    // The cut took "one " from 0-4 and left "two"; the paste then went in at caret 3.
    expectText(input, "twoone |");
  });

  it("cut a paste to the room left, and drop one that the caret has left behind", async () => {
    // Leaves four UTF-16 units free. The pasted "abc😀" has five, and since the emoji takes two, a
    // cut at four would split it; the whole emoji is dropped and "abc" stays.
    const rest = "x ".repeat(MAX_MESSAGE_LENGTH / 2 - 2);
    const input = await mountInput("rich", { text: rest });
    fakeClipboard.text = "abc😀";
    // Deliberately not awaited: the caret moves before the clipboard answers, so this paste must
    // leave no trace.
    input.tools.paste();
    await input.select(0);
    expectText(input, `|${rest}`);
    input.tools.paste();
    await giveWay();
    expectText(input, `abc|${rest}`);
    expect(input.reported.cut).toBe(true);
  });
});
