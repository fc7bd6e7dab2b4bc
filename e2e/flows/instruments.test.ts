/*
 * Checks the hidden diagnostics and benchmark addresses in two builds. The release has to refuse
 * them even with the link unlocked and the development settings stored, while the instrumented
 * site has to run them and report results. Settings travel through localStorage and count from the
 * next load, so a visit by address follows each change. The second test also counts stored
 * messages, to see that a reload repeats nothing and that the benchmark's rows are gone once it is
 * switched off.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { whenOpen } from "../../tools/device.ts";
import { startSite, startWriting } from "../support/app.ts";
import { goHome } from "../support/screens.ts";
import { chooseAction, message, write } from "../support/writing.ts";

const UNAVAILABLE = "Development diagnostics are unavailable.";

/** What each hidden address shows in a release; null leads home. */
const REFUSALS = {
  "/__diagnostics/native-surfaces": null,
  "/__diagnostics/scroll-edge": null,
  "/__diagnostics/spatial-navigator": null,
  "/__diagnostics/thought-focus-composer": null,
  "/__diagnostics/design": null,
  "/__diagnostics/menu-geometry": UNAVAILABLE,
  "/__diagnostics/composer-native": UNAVAILABLE,
  "/__diagnostics/stress": "Stress lab is unavailable in this build.",
  "/__benchmark/timeline": "Benchmark tooling is disabled in this build.",
};

const LABS_ON = { channel: "development", runtimeVersion: "1.0.0-native-baseline-20" };

/** They hold from the next load on. */
const setSettings = (page: Page, settings: Record<string, string>) =>
  page.evaluate((entries) => {
    // The entries come in as an argument because this function runs in the page and can't reach
    // the test's variables.
    for (const [name, value] of entries) localStorage.setItem(`orvelline.development.${name}`, value);
  }, Object.entries(settings));

it("refuses every hidden address in the release, unlocked or not, whatever settings are stored", async () => {
  const { page, server } = await startWriting();
  await write(page, "Book the night train");
  await goHome(page);
  await page.getByTestId("open-profile-sidebar").click();
  const diagnostics = page.getByTestId("profile-diagnostics-link");
  // Five presses within ten seconds, which a busy machine may not manage with the first five.
  while (!(await diagnostics.isVisible())) await page.getByTestId("build-stamp").click({ button: "right" });
  await diagnostics.click();
  await page.getByText(UNAVAILABLE).waitFor();

  // Stored after the unlocking, so that each load in the loop below meets both at once.
  await setSettings(page, { ...LABS_ON, timelineBenchmark: "1" });
  for (const [address, refusal] of Object.entries(REFUSALS)) {
    await page.goto(server.origin + address);
    // For null the note's own text is awaited, which the home lists: "/__diagnostics/design" has
    // to end at "/" with "Book the night train", while "/__benchmark/timeline" keeps its path and
    // shows its refusal.
    await page.getByText(refusal ?? "Book the night train").waitFor();
    await expect.poll(() => new URL(page.url()).pathname).toBe(refusal ? address : "/");
  }
});

it("passes a menu's geometry, runs the stress once, and keeps the benchmark out of the notebook", async () => {
  const { page, server, path } = await startWriting(startSite("instrumented"));
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await write(page, "Book the night train");
  await setSettings(page, LABS_ON);
  await page.evaluate(() => localStorage.setItem("orvelline.diagnostics.unlocked", "1"));

  await page.goto(`${server.origin}/__diagnostics/menu-geometry`);
  // The switch has to be on before the menu is opened, since the opening and closing below is the
  // one case that "1/1 PASS" counts.
  await page.getByRole("switch").click();
  await button("Back").click();
  await page.getByText("Book the night train").click();
  await chooseAction(page, "Book the night train");
  await page.getByRole("menu").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("menu").waitFor({ state: "detached" });
  await goHome(page);
  await page.getByTestId("open-profile-sidebar").click();
  await page.getByTestId("profile-diagnostics-link").click();
  await page.getByText("1/1 PASS").waitFor();

  await page.goto(`${server.origin}/__diagnostics/stress`);
  await page.getByText("STRESS DONE sends=302").waitFor();
  // The last part of the path is the id, so "/conversation/abc" would give "abc". It is read after
  // the report is done, when the address has settled on the conversation.
  const stressId = new URL(page.url()).pathname.split("/").at(-1) as string;
  const rowsOf = (id: string) =>
    page.evaluate(async (id) => (await orvelline.db.messages.getLatestMessages(id, 1000)).length, id);
  // Loads the same address again. No report and still 302 rows show that the stress was not run a
  // second time; a second run would have added to them.
  await page.reload();
  await message(page, "wall two").waitFor();
  expect([await page.getByTestId("stress-report").count(), await rowsOf(stressId)]).toEqual([0, 302]);

  await setSettings(page, { timelineBenchmark: "1" });
  await page.goto(`${server.origin}/__benchmark/timeline`);
  await button("Prepare / verify 10,000 messages").click();
  await button("Open middle message window").click();
  await message(page, "A short thought.").first().waitFor();
  expect(await page.getByTestId(/^(composer-input|conversation-info-button)$/).count()).toBe(0);
  await page.goBack();
  await button("Refresh observations").click();
  // The text of label and value is joined without a blank, hence "Initial rows" and 51 in one
  // word.
  expect(await page.getByTestId("metric Initial rows").textContent()).toBe("Initial rows51");

  // Switching off takes hold with the next load, and whenOpen waits for that one before counting.
  // The benchmark's conversation has to be empty by then, while the 302 rows of the stress stay.
  await setSettings(page, { timelineBenchmark: "0" });
  await page.goto(server.origin + path);
  await whenOpen(page);
  expect([await rowsOf("timeline-benchmark-10k-v1"), await rowsOf(stressId)]).toEqual([0, 302]);
});
