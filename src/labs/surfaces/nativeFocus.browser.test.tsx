/*
 * Runs a conversation in a real browser with the lab's module registered, to check two ways out of
 * a native focus. The first half nests one focus in another and drags the grip twice, expecting
 * one step back per drag. The second half makes the host report an error while text is in the
 * field, and expects the in-app focus to take over with that text. The steps share one scene, so
 * their order matters.
 */
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { registerOptionalModule } from "@/platform/modules";
import { type NativeHostProps, setFocusSurfaceQaMode } from "@/surfaces/host/nativeViews";
import { chooseAction, field, openScene, write } from "@/testing/conversationScreen";
import { touch } from "@/testing/finger";
import { OrvellineNativeSurfaces } from "./module/OrvellineNativeSurfaces";

const { views } = OrvellineNativeSurfaces;
/**
 * Counts the focus views in the whole document, so it tells a step back inside a focus, which
 * leaves one, from leaving it, which leaves none.
 */
const focusViews = () => document.querySelectorAll("[data-focus-view]").length;

/** The module's host, with a way to make it report an error. */
function FailingHost(props: NativeHostProps) {
  // The event carries this host's own contextId and surface, so it reads as coming from the host
  // on screen.
  const { contextId, surface } = props;
  const fail = () => props.onNativeAction({ contextId, surface, seq: 1e6, action: "error" });
  return (
    <>
      <views.NativeSurfaceHost {...props} />
      <button type="button" hidden data-testid={`fail ${surface}`} onClick={fail} />
    </>
  );
}

test("a drag from the grip goes back once, and an error hands the focus and its text to the in-app way", async () => {
  // Replaces the host alone. The slot stays the module's, so grip and dimming are the real ones.
  registerOptionalModule("OrvellineNativeSurfaces", {
    ...OrvellineNativeSurfaces,
    views: { ...views, NativeSurfaceHost: FailingHost },
  });
  // Set before the scene opens, because the mode applies to the next chat that is opened.
  setFocusSurfaceQaMode("candidate");
  const { send, show } = await openScene();
  await send("Night train");
  await show();
  const content = page.getByTestId("native-focus-content");
  // Polls until the content is fully opaque, and looks the element up anew each time in case it
  // has been replaced.
  const isShown = () => expect.poll(() => content.element().style.opacity).toBe("1");
  const dragGrip = () => touch(content.getByTestId("surface-grip").element()).move(0, 300).lift();

  await chooseAction("Night train", "Write", "Reply");
  await write("Which day?");
  await expect.element(content.getByText("Which day?", { exact: true })).toBeVisible();
  // A reply from within the focus opens a second level, which the back button gives away.
  await chooseAction("Which day?", "Write", "Reply");
  await expect.element(content.getByTestId("thought-focus-back")).toBeInTheDocument();
  await isShown();
  // Undoes the second level only: the back button goes, but the one focus view remains.
  dragGrip();
  await expect.element(content.getByTestId("thought-focus-back")).not.toBeInTheDocument();
  await isShown();
  expect(focusViews()).toBe(1);
  dragGrip();
  await expect.poll(focusViews).toBe(0);

  await chooseAction("Night train", "Write", "Reply");
  await userEvent.type(field, "Friday");
  // Uses the element's own click, since the button is hidden and a simulated pointer could not
  // reach it.
  (page.getByTestId("fail focus-surface").element() as HTMLElement).click();
  await expect.element(page.getByTestId("thought-focus-backdrop")).toBeInTheDocument();
  await expect.element(page.getByTestId("native-thought-focus")).not.toBeInTheDocument();
  expect(focusViews()).toBe(1);
  await expect.element(field).toHaveTextContent("Friday");
});
