import type { Page } from "playwright-core";

export const LIST = '[data-testid="timeline-list"]';
/** Long enough for a transition to end and for the home to read ahead. */
export const REST_MS = 900;

/** Milliseconds from the press on the conversation's row until the frame with its messages has been painted. */
export async function open(page: Page, conversationId: string): Promise<number> {
  const timing = await page.evaluateHandle(
    (list) => ({
      done: new Promise<number>((resolve) => {
        addEventListener(
          "pointerdown",
          async ({ timeStamp }) => {
            while (
              !document.querySelector(`${list} [data-key]`)?.checkVisibility({ opacityProperty: true })
            ) {
              await new Promise(requestAnimationFrame);
            }
            setTimeout(() => resolve(performance.now() - timeStamp));
          },
          { once: true, capture: true },
        );
      }),
    }),
    LIST,
  );
  await page.getByTestId(`row-avatar-${conversationId}`).click({ force: true });
  return timing.evaluate(({ done }) => done);
}

/** Goes back to the home. */
export async function leave(page: Page): Promise<void> {
  await page.goBack();
  await page.locator(LIST).waitFor({ state: "detached" });
  await page.waitForTimeout(REST_MS);
}
