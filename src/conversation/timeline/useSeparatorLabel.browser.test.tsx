/*
 * Renders the label in a real browser and moves the time zone under the mounted component. The
 * line must be worked out anew when the app returns to the foreground.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { cdp, page } from "vitest/browser";
import { fakeAppState } from "@/platform/fakes/appState";
import { renderThemed } from "@/testing/render";
import { useSeparatorLabel } from "./useSeparatorLabel";

vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));

const moveTo = (timezoneId: string) => cdp().send("Emulation.setTimezoneOverride", { timezoneId });

function Separator() {
  // Both times fall on December 31 in UTC. At UTC+5 they are 21:00 and 1:00 of the next day, hence
  // the date with its year.
  return <p>{useSeparatorLabel(Date.UTC(2026, 11, 31, 20), Date.UTC(2026, 11, 31, 16))}</p>;
}

test("the line above a message follows the time zone, also to another day", async () => {
  onTestFinished(() => void moveTo(""));
  await moveTo("UTC");
  await renderThemed(<Separator />);
  const line = page.getByRole("paragraph");
  await expect.element(line).toHaveTextContent(/^8:00\sPM$/);
  fakeAppState.set("background");
  await moveTo("Asia/Karachi");
  fakeAppState.set("active");
  await expect.element(line).toHaveTextContent(/^Jan 1, 2027 · 1:00\sAM$/);
});
