import type { Locator, Page } from "playwright-core";

/** The composer's text field, not that of a screen that is moving away. */
export const field = (page: Page): Locator =>
  page.locator('[data-testid="composer-input"]:not([data-place="departing"] *)');

/** The cells of the messages that hold this text and can be reached now: not those under a focus. */
export function message(page: Page, text: string): Locator {
  return page.locator('[data-testid="message-canvas"]:not([inert] *)').filter({ hasText: text });
}

/** From the first scene to the empty first conversation. */
export async function goThroughIntro(page: Page): Promise<void> {
  const [next, start] = [page.getByTestId(/^intro-(next|later)$/), page.getByTestId("intro-start")];
  await next.waitFor();
  while (!(await start.isVisible())) await next.or(start).first().click();
  await start.click();
  await field(page).waitFor();
}

/** Types at the end of whatever the field holds. */
export async function type(page: Page, text: string): Promise<void> {
  await field(page).press("ControlOrMeta+End");
  await page.keyboard.type(text);
}

/** Presses "Send" and waits until the text has left the field. */
export async function send(page: Page): Promise<void> {
  await page.getByTestId("composer-send").click();
  await page.getByTestId("composer-placeholder").waitFor();
}

export async function write(page: Page, text: string): Promise<void> {
  await type(page, text);
  await send(page);
}

/** Opens a message's menu with a right click and goes down these entries. */
export async function chooseAction(page: Page, text: string, ...entries: string[]): Promise<void> {
  await message(page, text).getByText(text).first().click({ button: "right" });
  for (const name of entries) await page.getByRole("menuitem", { name, exact: true }).click();
}

async function writeInFocus(page: Page, view: string, text: string): Promise<void> {
  await page.getByTestId(`${view}-list`).waitFor();
  await write(page, text);
  await message(page, text).waitFor();
  await page.getByTestId("thought-focus-close").click();
  await page.getByTestId(view).waitFor({ state: "detached" });
}

/** Answers a message in its focus, and returns to the timeline. */
export async function reply(page: Page, to: string, text: string): Promise<void> {
  await chooseAction(page, to, "Write", "Reply");
  await writeInFocus(page, "relation-focus", text);
}

/** Continues a thought in its focus, and returns to the timeline. */
export async function carryOn(page: Page, from: string, text: string): Promise<void> {
  await chooseAction(page, from, "Write", "Continue");
  await writeInFocus(page, "continue-focus", text);
}

/** Adds to the end of a message and saves it. */
export async function edit(page: Page, text: string, addition: string): Promise<void> {
  await chooseAction(page, text, "Write", "Edit");
  await page.getByTestId("edit-message-bubble").waitFor();
  await write(page, addition);
}
