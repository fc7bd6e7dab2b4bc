/*
 * Opens, closes and unmounts a section whose content is 120 px high, and checks the planned
 * changes, the final height and that no growth stays open.
 */
import { expect, it, onTestFinished } from "vitest";
import { page } from "vitest/browser";
import { composerIsGrowing, onComposerGrowthPlanned } from "@/design/motion/composerGrowth";
import { renderThemed } from "@/testing/render";
import { GrowSection } from "./GrowSection";

const section = (open: boolean) => (
  <GrowSection open={open} testID="section">
    {open && <div style={{ height: 120 }}>Rows</div>}
  </GrowSection>
);

it("announces its growth, closes over its last content, and ends every growth that it began", async () => {
  const planned: number[] = [];
  onTestFinished(onComposerGrowthPlanned((change) => planned.push(change)));
  const screen = await renderThemed(section(false));

  await screen.rerender(section(true));
  await expect.poll(composerIsGrowing).toBe(false);
  expect(page.getByTestId("section").element().clientHeight).toBe(120);

  // The closed section is given no children, so the -120 below can come only from the content it
  // kept: (0 - 1) * 120.
  await screen.rerender(section(false));
  await expect.element(page.getByTestId("section")).not.toBeInTheDocument();
  expect(planned).toEqual([120, -120]);

  // Unmounts without waiting for the growth to finish; one left open would keep composerIsGrowing
  // true.
  await screen.rerender(section(true));
  await screen.unmount();
  expect(composerIsGrowing()).toBe(false);
});
