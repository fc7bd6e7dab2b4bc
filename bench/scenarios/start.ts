/*
 * Times a navigation until the database's first answer, against a bare start that is given one
 * small query. The app's time is read from `orvelline.openedAt`, which the page holds itself, so
 * the moment at which the benchmark asks for it doesn't matter.
 */
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Scenario } from "../harness.ts";
import { bareStart, visit } from "../visits.ts";

export const scenario: Scenario = async ({ origin, device }) => {
  const page = await whenOpen(await (await device()).open(origin));
  // With a stored preference, as after any earlier visit, a start doesn't wait for the preferences' file.
  await page.evaluate(() => orvelline.Storage.setItemSync("orvelline.preferences.theme", "light"));

  const { app, bare } = await alternate(45, {
    async app() {
      await visit(page, origin);
      return (await whenOpen(page)).evaluate(() => orvelline.openedAt);
    },
    bare: () => bareStart(page, origin, "SELECT value FROM local_state WHERE key = 'local_user_id'"),
  });
  return [
    {
      scenario: "start: navigation to the database's first answer",
      value: app,
      baseline: bare,
      bound: { ratio: 1.5 },
    },
  ];
};
