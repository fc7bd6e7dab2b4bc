import type { Page } from "playwright-core";

/** Milliseconds from the press on "Send" to the end of the frame that draws the message. */
export function pressSend(page: Page, text: string): Promise<number> {
  return page.evaluate(async (sent) => {
    const list = document.querySelector('[data-testid="timeline-list"]');
    const start = performance.now();
    document.querySelector<HTMLElement>('[data-testid="composer-send"]')?.click();
    do await new Promise(requestAnimationFrame);
    while (!list?.textContent.includes(sent));
    await new Promise((painted) => setTimeout(painted));
    return performance.now() - start;
  }, text);
}
