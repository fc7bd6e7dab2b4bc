/*
 * Runs the route stack in a real browser, where scroll, focus and animations behave as they do for
 * a person. `show` joins two routes to a router and renders the stack, then each test moves by
 * clicks or router calls and reads the outcome from the page or the router's state. Modules load
 * and screens settle asynchronously, so many checks poll.
 */
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { render } from "vitest-browser-react";
import { Layer } from "@/design/layers/Layer";
import { createRouter } from "@/platform/routing/router";
import { createNavigation, NavigationContext, useIsFocused, useRouteParams, useRouter } from "./navigation";
import { RouteStack } from "./RouteStack";
import type { RouteModule } from "./routeModules";

/**
 * The margins make the content taller than the 600 pixel app, so the button can only be clicked
 * after scrolling.
 */
function Home() {
  const router = useRouter();
  return (
    <div data-testid="home" data-focused={useIsFocused()} style={{ overflow: "auto" }}>
      <button type="button" style={{ marginBlock: 900 }} onClick={() => router.push("/note/a")}>
        Open
      </button>
    </div>
  );
}

function Note() {
  return <h1>Note {useRouteParams().id}</h1>;
}

/**
 * A test passes its own `loadNote` to hold a screen back or to swap it. The returned router is the
 * app's, without the top-screen guard that `useRouter` gives a screen.
 */
async function show(start: string, loadNote = async (): Promise<RouteModule> => ({ default: Note })) {
  const loadHome = vi.fn(async () => ({ default: Home }));
  const navigation = createNavigation({ index: loadHome, "note/[id]": loadNote }, (c) =>
    createRouter(c, start),
  );
  await render(
    <div id="app" style={{ height: 600 }}>
      <NavigationContext value={navigation}>
        <RouteStack />
      </NavigationContext>
    </div>,
  );
  return { router: navigation.router, loadHome };
}

/**
 * In document order, so the lowest screen comes first.
 */
const places = () => [...document.querySelectorAll<HTMLElement>("[data-place]")].map((s) => s.dataset.place);

test("a screen arrives once loaded; the covered one keeps its place and gets the focus back", async () => {
  const note = Promise.withResolvers<RouteModule>();
  const { router } = await show("/", () => note.promise);
  const open = page.getByText("Open");
  await userEvent.click(open);
  const home = page.getByTestId("home").element();
  const scrolled = home.scrollTop;
  expect(scrolled).toBeGreaterThan(0);
  expect(places()).toEqual(["top"]);

  // Until this resolves, the router is at the note already but the stack still shows the home.
  note.resolve({ default: Note });
  await expect.poll(places).toEqual(["covered", "top"]);
  await expect.element(open).not.toBeVisible();
  expect(home.getAttribute("data-focused")).toBe("false");
  expect(document.activeElement?.textContent).toBe("Note a");
  await expect.element(page.getByTestId("announcements")).toHaveTextContent("Note a");

  router.back();
  await expect.poll(places).toEqual(["top"]);
  await expect.element(open).toHaveFocus();
  expect(home.scrollTop).toBe(scrolled);
});

/**
 * Shared by the slow notes, so one resolve releases the clicks that wait on it.
 */
const answer = Promise.withResolvers<void>();

function SlowNote() {
  const router = useRouter();
  const { id } = useRouteParams();
  return (
    <button type="button" onClick={() => answer.promise.then(() => router.replace("/note/copy"))}>
      Copy {id}
    </button>
  );
}

test("a late answer leads on only from the screen that asked", async () => {
  const { router } = await show("/note/a", async () => ({ default: SlowNote }));
  const ids = () => router.state.getSnapshot().entries.map(({ params }) => params.id);
  await userEvent.click(page.getByText("Copy a"));
  router.replace("/note/b");
  await userEvent.click(page.getByText("Copy b"));
  router.push("/note/c");
  // The stack is now home, b, c. The answers for a and b find c on top and do nothing; the click
  // on c then replaces c alone. The home has no id, hence the undefined.
  answer.resolve();
  await userEvent.click(page.getByText("Copy c"));
  await expect.poll(ids).toEqual([undefined, "b", "copy"]);
});

function NoteUnderSheet() {
  const [open, setOpen] = useState(true);
  return open ? (
    <Layer modal onBack={() => setOpen(false)}>
      Sheet
    </Layer>
  ) : (
    <p>Note</p>
  );
}

test("a screen that arrives under a sheet has the focus once that has closed", async () => {
  await show("/", async () => ({ default: NoteUnderSheet }));
  await userEvent.click(page.getByText("Open"));
  await expect.element(page.getByRole("dialog")).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  // The paragraph can't take the focus, so this is the screen's own element, matched by its text.
  await expect.poll(() => document.activeElement?.textContent).toBe("Note");
});

test("the home beneath a deep start is built only when one goes back to it", async () => {
  const { router, loadHome } = await show("/note/a");
  await expect.element(page.getByRole("heading", { name: "Note a" })).toBeVisible();
  router.replace("/note/b");
  router.push("/note/c");
  // These are b and c. The home is in the router's entries too, but has never been on top.
  await expect.poll(places).toEqual(["covered", "top"]);
  expect(loadHome).not.toHaveBeenCalled();
  router.close(2);
  await expect.element(page.getByText("Open")).toBeVisible();
  await expect.poll(places).toEqual(["top"]);
});
