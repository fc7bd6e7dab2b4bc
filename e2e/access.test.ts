import { expect, it } from "vitest";
import { whenOpen } from "../tools/device.ts";
import { walkComposer, walkMessageActions, walkOrganizing, walkTimeline } from "./access/conversation.ts";
import { walkFirstLaunch } from "./access/firstLaunch.ts";
import { walkEntryBar, walkList, walkRecycleBin, walkSearch, walkSettings } from "./access/home.ts";
import { walkInfo } from "./access/info.ts";
import { walkFailures, walkNotices } from "./access/notices.ts";
import { type Appearance, startWalk } from "./access/walker.ts";

/** Each is walked once, and every stop is examined in the light and in the dark. */
const APPEARANCES: Appearance[] = [
  { name: "as it comes", fontPx: 16, preferences: {}, reducedMotion: "no-preference" },
  {
    name: "with large text, the browser's font at 200 %, tinted controls and reduced motion",
    fontPx: 32,
    preferences: { textSize: "large", controlStyle: "tinted" },
    reducedMotion: "reduce",
  },
];

/** Each begins on the home of a filled notebook. */
const WALKS = [
  walkEntryBar,
  walkSearch,
  walkRecycleBin,
  walkSettings,
  walkList,
  walkTimeline,
  walkInfo,
  walkMessageActions,
  walkOrganizing,
  walkComposer,
  walkFailures,
  walkNotices,
];

/** They show that the watcher sees motion. Theirs is the browser's own, so it is seen however few frames are drawn. */
const MOVING_STOPS = ["drawer", "filter menu"];

/** The home's rows glide to their new places whatever the setting. */
const GLIDING_STOP = "after undo";

it.for(APPEARANCES)(
  "every screen, sheet and menu is accessible and keeps the focus, $name",
  { timeout: 1_800_000 },
  async (appearance) => {
    const walker = await startWalk(appearance);
    const { app, page, motions } = walker;
    await walkFirstLaunch(walker);
    await page.evaluate(() =>
      orvelline.db.development?.fillNotebook({ messages: 12, conversations: 2, showcase: true }),
    );
    for (const walk of WALKS) {
      await page.goto(app.server.origin);
      await (await whenOpen(page)).getByText("Lisbon in April").waitFor();
      await walk(walker);
    }

    const moved = [...motions].filter(([stop, elements]) => elements.length > 0 && stop !== GLIDING_STOP);
    if (appearance.reducedMotion === "reduce") expect(moved).toEqual([]);
    else expect(moved.map(([stop]) => stop)).toEqual(expect.arrayContaining(MOVING_STOPS));
  },
);
