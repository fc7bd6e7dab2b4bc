/*
 * Drives the merge preview in a real browser to see when a tap outside its buttons closes it. Both
 * tests begin with `selectTwo`, which leaves two messages selected behind the "Combine 2" button.
 * The first taps once the preview is ready and expects everything to close; the second taps too
 * early and expects everything to stay.
 */
import { expect, onTestFinished, test } from "vitest";
import { cdp, page } from "vitest/browser";
import { button, chooseAction, openScene } from "@/testing/conversationScreen";

async function selectTwo() {
  const { send, show } = await openScene();
  await send("One");
  await send("Two");
  await show();
  // Starting the merge from "One" selects it already, so only "Two" is left to tick.
  await chooseAction("One", "Organize", "Merge");
  await page.getByRole("checkbox", { name: /Two/ }).click();
}

test("without motion, a tap on the lifted card closes the preview and ends the selection", async () => {
  const setMotion = async (value: string) => {
    await cdp().send("Emulation.setEmulatedMedia", { features: [{ name: "prefers-reduced-motion", value }] });
  };
  await setMotion("reduce");
  // The emulated setting belongs to the browser page and would otherwise last into the next test.
  onTestFinished(() => setMotion(""));
  // A fixed size gives the tap below a known target: 195 is the middle of 390.
  await page.viewport(390, 844);

  await selectTwo();
  await button("Combine 2").click();
  await expect.element(button("Combine messages")).toBeEnabled();
  await page.getByTestId("merge-preview-host").click({ position: { x: 195, y: 200 } });
  await expect.element(page.getByTestId("merge-reveal-top-edge")).not.toBeInTheDocument();
  await expect.element(page.getByTestId("merge-selection-bar")).not.toBeInTheDocument();
});

test("a second tap before the card has begun to rise keeps the preview and its selection", async () => {
  await selectTwo();
  // Watches the document itself, to click in the moment the scrim is inserted; a polling locator
  // could come too late.
  const tapped = new Promise<void>((resolve) => {
    const observer = new MutationObserver(() => {
      const scrim = page.getByTestId("reveal-close-scrim").query() as HTMLElement | null;
      if (!scrim) return;
      // Before the click, so that changes it causes don't lead to another one.
      observer.disconnect();
      scrim.click();
      resolve();
    });
    observer.observe(document.body, { childList: true, subtree: true });
  });
  // The observer is already in place by now, or it could miss the scrim's insertion.
  await button("Combine 2").click();
  await tapped;
  await expect.element(button("Combine messages")).toBeEnabled();
  await expect.element(page.getByTestId("merge-selection-bar")).toBeInTheDocument();
});
