/*
 * Covers what a newcomer meets: the intro, the wait for the app on a slow line, and the first
 * personal choices. Each test starts with an empty browser profile and reloads or holds back files
 * to see what is shown next. The intro is followed by the number of its scene, the appearance by
 * the state of its controls and by computed styles.
 */
import { expect, it } from "vitest";
import { startSite, startWriting } from "../support/app.ts";
import { row } from "../support/screens.ts";
import { write } from "../support/writing.ts";

it("leads a first launch through the intro once, from its first scene after a reload half-way", async () => {
  const app = await startSite();
  const page = await app.open();
  const scene = () => page.getByRole("progressbar").getAttribute("aria-valuenow");
  // Two clicks lead from scene 1 to scene 3.
  await page.getByTestId("intro-next").click({ clickCount: 2 });
  await expect.poll(scene).toBe("3");
  await page.reload();
  // The scene isn't stored, so a reload begins again at 1.
  expect(await scene()).toBe("1");

  await page.getByTestId("intro-next").click({ clickCount: 4 });
  await page.getByTestId("intro-later").click();
  await page.getByTestId("intro-start").click();
  await page.getByTestId("composer-input").waitFor();
  // Now that the intro is finished, the reload has to lead to the composer instead.
  await page.reload();
  await page.getByTestId("composer-input").waitFor();

  await page.goto(app.server.origin);
  await row(page, "No messages yet").waitFor();
});

it("shows a sign of life until a slow line has brought the app", async () => {
  const { device, server } = await startSite();
  const page = await device.context.newPage();
  // The promise's executor runs at once, so arrive is the real resolve before anything can call
  // it.
  let arrive = () => {};
  const held = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  // The request for the home's script is held until arrive is called. Until then the page has only
  // what its HTML and styles show.
  await page.route(/\/home-.*\.js$/, (route) => held.then(() => route.continue()));
  await page.goto(server.origin, { waitUntil: "commit" });
  const picture = () => page.locator("#app").evaluate((app) => getComputedStyle(app).backgroundImage);
  await expect.poll(picture).toContain("/icons/icon.svg");
  arrive();
  await page.getByTestId("intro-next").waitFor();
});

it("keeps a conversation's name and colour, and the chosen appearance, over a reload", async () => {
  const { page } = await startWriting();
  const press = (testID: string) => page.getByTestId(testID).click();
  await write(page, "Book the night train");
  await page.getByTestId("conversation-header-actions").getByRole("button").last().click();
  await page.getByRole("menuitem", { name: "Customize" }).click();
  await press("customize-color-custom");
  await press("customize-color-custom-e52e2e");
  await page.getByTestId("customize-title").fill("Lisbon");
  await press("customize-save");
  await page.getByTestId("customize-sheet").waitFor({ state: "detached" });
  // Nothing lies beneath the first conversation, and still it doesn't lead out of the app.
  await page.goBack();

  await press("open-profile-sidebar");
  await press("profile-section-settings");
  // One choice from each of four groups. The interface changes its language here, so the later
  // steps go by test IDs, roles and the conversation's own name.
  const choices = ["theme-option-dark", "control-style-tinted", "language-option-ja", "font-option-lora"];
  for (const choice of choices) await press(choice);
  // End moves the slider to its highest step, which is the 2 expected after the reload.
  await page.getByRole("slider").press("End");
  await press("settings-apply");
  // A full load of the address, so the controls show what was stored and not what the page still
  // remembers.
  await page.goto(new URL("/settings", page.url()).href);

  for (const choice of choices)
    expect(await page.getByTestId(choice).getAttribute("aria-checked")).toBe("true");
  expect(await page.getByRole("slider").getAttribute("aria-valuenow")).toBe("2");
  expect(await page.locator("html").getAttribute("lang")).toMatch(/^ja/);
  await press("settings-back");
  await row(page, "Lisbon").waitFor();
  const avatar = page.getByTestId(/^row-avatar-/);
  // The chosen e52e2e in decimal: e5 is 229 and 2e is 46.
  expect(await avatar.evaluate((tile) => getComputedStyle(tile).backgroundColor)).toBe("rgb(229, 46, 46)");
});
