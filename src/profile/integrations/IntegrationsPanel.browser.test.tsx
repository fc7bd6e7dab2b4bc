/*
 * Follows the camera's row in a real browser page through one chain of states: not asked, denied,
 * failed to check, granted, and turned off in the app. The permission is a plain object that the
 * fakes read, so each step sets it and then waits for the row to catch up. The steps build on each
 * other and can't be reordered.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { readIntegrationEnabled } from "@/message/integrations";
import { fakeAppState } from "@/platform/fakes/appState";
import { renderWithHosts } from "@/testing/render";
import { IntegrationsPanel } from "./IntegrationsPanel";

/**
 * Hoisted because `vi.mock` is moved to the top of the module, ahead of ordinary constants.
 * `camera` is the present permission, and `answer` is what a request turns it into.
 */
const browser = vi.hoisted(() => ({ camera: "undetermined", answer: "denied" }));

vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/capture/cameraPermission", () => ({
  cameraPermission: async () => {
    if (browser.camera === "broken") throw new Error("broken");
    return { granted: browser.camera === "granted", status: browser.camera };
  },
  // Returns no answer, so the row can learn of the change only by reading the permission again.
  requestCameraPermission: async () => {
    browser.camera = browser.answer;
  },
}));

test("the camera's row asks once, then says where the permission is, and follows what the browser says", async () => {
  await renderWithHosts(<IntegrationsPanel topContentInset={0} active />);
  const says = (state: string) =>
    expect.element(page.getByTestId("integration-camera")).toHaveAccessibleName(`Camera, ${state}`);
  const camera = page.getByRole("switch", { name: "Camera" });
  // Changes the permission outside the app, as site settings would. The window's focus is what
  // makes the panel read it.
  const comeBackWith = (state: string) => {
    browser.camera = state;
    fakeAppState.focusWindow();
  };

  await says("Not asked yet");
  await camera.click();
  await says("Denied");
  // The app's choice is on by now, but the switch also needs the browser's permission.
  await expect.element(camera).not.toBeChecked();
  await expect.element(page.getByRole("button", { name: "Camera, Open Settings" })).toBeVisible();
  await camera.click();
  await expect.element(page.getByRole("alertdialog")).toHaveTextContent("Only your browser can change this.");
  await page.getByRole("alertdialog").getByRole("button").click();

  comeBackWith("broken");
  await says("Couldn’t check");
  await expect.element(camera).toBeDisabled();
  comeBackWith("granted");
  await expect.element(camera).toBeChecked();
  // The permission stays granted; only the app's own choice goes off.
  await camera.click();
  await says("Off in Orvelline");
  expect(readIntegrationEnabled("camera")).toBe(false);
});
