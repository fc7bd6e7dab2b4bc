/*
 * Drives the context menu in a real browser, from its trigger to its close. Every test renders
 * `Menu`, whose callbacks write into the shared `calls` list, so one comparison checks both which
 * of them ran and in what order. That list and the fake keyboard outlive a single test and are
 * therefore reset before each.
 */
import { createRef } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { offerBack } from "@/platform/routing/back";
import { renderThemed, renderWithHosts } from "@/testing/render";
import { Layer } from "../layers/Layer";
import { Pressable } from "../Pressable";
import { MenuView, type MenuViewHandle, type MenuViewProps } from "./MenuView";
import { MessageMenuTrigger } from "./MessageMenuTrigger";
import type { MenuAction } from "./menuAction";
import { MessageMenuTriggerContext } from "./menuSession";

// Vitest hoists this above the imports, so the components under test get the fake that
// `fakeKeyboard` controls.
vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

/**
 * Holds an action with an id, some known by their titles alone, a list that unfolds and an inline
 * group. "Delete" has nothing but a hidden subaction, so it must come out as a row that can be
 * chosen.
 */
const ACTIONS: MenuAction[] = [
  { id: "reply", title: "Reply" },
  { title: "Share", attributes: { disabled: true } },
  { title: "Order", subactions: [{ id: "newest", title: "Newest", state: "on" }] },
  {
    title: "",
    displayInline: true,
    subactions: [{ title: "Delete", subactions: [{ title: "x", attributes: { hidden: true } }] }],
  },
];

let calls: string[];
beforeEach(() => {
  calls = [];
  fakeKeyboard.reset();
});

/**
 * `name` labels the trigger and its calls alike, which tells two menus apart. The spread stands
 * after the callbacks, so a test can replace them.
 */
function Menu({ name = "More", children, ...menu }: Partial<MenuViewProps> & { name?: string }) {
  return (
    <MenuView
      actions={ACTIONS}
      onOpenMenu={() => calls.push(`${name} opened`)}
      onPressAction={(chosenId) => calls.push(chosenId)}
      onCloseMenu={() => calls.push(`${name} closed`)}
      {...menu}
    >
      {children ?? <Pressable>{name}</Pressable>}
    </MenuView>
  );
}

const menu = page.getByRole("menu");
const row = (id: string) => page.getByTestId(`context-menu-item-${id}`);
const open = () => page.getByRole("button", { name: "More" }).click();

test("a nested choice is reported before the close; disabled and disclosure rows choose nothing", async () => {
  await renderWithHosts(<Menu />);
  await open();
  // `force` skips the wait for the element to become enabled, which this row never does.
  await row("Share").click({ force: true });
  await row("Order").click();
  await expect.element(page.getByRole("menuitemcheckbox", { name: "Newest" })).toBeChecked();
  await row("newest").click();
  // Neither "Share" nor "Order" is in the list: a disabled row does nothing, and unfolding is no
  // choice.
  expect(calls).toEqual(["More opened", "newest", "More closed"]);
  await expect.element(menu).not.toBeInTheDocument();
});

// Each case is handed `leave`, but only the last calls it: rendering null takes the trigger away
// while its menu is open. The scrim is pressed near its edge because the card may cover its
// middle.
test.each([
  ["the scrim", () => page.getByTestId("context-menu-scrim").click({ position: { x: 5, y: 700 } })],
  ["Back, which it consumes", () => expect(offerBack()).toBe(true)],
  ["its trigger leaving", (leave: () => Promise<void>) => leave()],
])("the menu is closed once by %s", async (_, close) => {
  const screen = await renderWithHosts(<Menu />);
  await open();
  await close(() => screen.rerender(null));
  await expect.element(menu).not.toBeInTheDocument();
  // Back is offered once more after the close. False shows that the layer has taken its handler
  // away, so the press is left for others.
  expect([calls, offerBack()]).toEqual([["More opened", "More closed"], false]);
});

test("a second menu replaces the first, and a trigger that is open doesn't open again", async () => {
  const second = createRef<MenuViewHandle>();
  await renderWithHosts(
    <>
      <Menu />
      <Menu name="Tools" ref={second} />
    </>,
  );
  await open();
  second.current?.show();
  second.current?.show();
  // The slot makes the new session current before it ends the old one, hence "Tools opened" before
  // "More closed". The second `show` adds nothing.
  expect(calls).toEqual(["More opened", "Tools opened", "More closed"]);
  await row("Delete").click();
  // The first three calls were checked above, so only what the choice adds is compared.
  expect(calls.slice(3)).toEqual(["Delete", "Tools closed"]);
});

test("without a host nothing opens", async () => {
  // Themed only: with no `ContextMenuHost` around it, the trigger must not even report an opening.
  await renderThemed(<Menu />);
  await open();
  expect(calls).toEqual([]);
});

test.each([
  ["stays there under a finger, or the keyboard would go", "touch", true],
  ["goes into the menu with a mouse", "mouse", false],
  ["goes into the menu with a screen reader, which sends no pointer", null, false],
])("from a text field the focus %s, and is there afterwards", async (_, pointer, keeps) => {
  await renderWithHosts(
    <Layer modal>
      <input />
      <Menu />
    </Layer>,
  );
  const field = page.getByRole("textbox");
  (field.element() as HTMLElement).focus();
  if (pointer)
    document.body.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true, pointerType: pointer }));
  // A `detail` of 0 marks a click that no pointer made, as keys and screen readers send it.
  const click = new MouseEvent("click", { bubbles: true, detail: pointer ? 1 : 0 });
  // Dispatched by hand, because a real click starts with a mouse press that could move the focus
  // out of the field before the menu opens.
  page.getByRole("button", { name: "More" }).element().dispatchEvent(click);
  await expect.element(menu).toBeInTheDocument();
  expect(document.activeElement === field.element()).toBe(keeps);
  await row("reply").click();
  expect(calls).toContain("reply");
  // Holds in all three cases. Where the focus went into the menu, the closing layer returns it to
  // its opener; under a finger it never left, and `keepTextFocus` holds it there while the row is
  // pressed.
  await expect.element(field).toHaveFocus();
});

test("the keyboard alone opens, skips a disabled row, chooses, and returns to the trigger", async () => {
  await renderWithHosts(<Menu />);
  await userEvent.keyboard("{Tab}{Enter}");
  await expect.element(row("reply")).toHaveFocus();
  // From "Reply" the first arrow passes over "Share" to "Order", and the second reaches "Delete",
  // since the inline group has no row of its own.
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{Enter}");
  expect(calls).toContain("Delete");
  await expect.element(page.getByRole("button", { name: "More" })).toHaveFocus();
});

test("a soft keyboard moves the card above its anchor", async () => {
  await renderWithHosts(<Menu style={{ marginTop: 480, height: 44 }} />);
  await open();
  // The trigger ends at 480 + 44 = 524, and the card begins 4 pixels below it.
  await expect.element(menu).toHaveStyle({ top: "528px" });
  fakeKeyboard.show(300);
  // With 300 covered the card stands above instead, and its bottom is 4 pixels over the trigger's
  // top: 480 - 4 = 476. It is polled because the move follows a new render.
  await expect.poll(() => Math.round(menu.element().getBoundingClientRect().bottom)).toBe(476);
});

test("a right click on a tile spotlights the bubble around it", async () => {
  const handle = createRef<MenuViewHandle>();
  await renderWithHosts(
    <MessageMenuTriggerContext value={() => handle.current?.show()}>
      <Menu ref={handle} shouldOpenOnLongPress>
        <MessageMenuTrigger disabled style={{ width: 200, height: 200 }}>
          <MessageMenuTrigger>Tile</MessageMenuTrigger>
        </MessageMenuTrigger>
      </Menu>
    </MessageMenuTriggerContext>,
  );
  await page.getByText("Tile").click();
  // With `shouldOpenOnLongPress` a plain left click must not open the menu.
  expect(calls).toEqual([]);
  await page.getByText("Tile").click({ button: "right" });
  // The hole is 7 pixels larger than the outer trigger of 200 each way, so it surrounds the bubble
  // and not the tile that was clicked, although the outer trigger is disabled.
  await expect
    .element(page.getByTestId("context-menu-spotlight"))
    .toHaveStyle({ width: "207px", height: "207px" });
});
