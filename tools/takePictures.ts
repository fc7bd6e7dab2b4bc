// Takes the README's pictures from the running app, on the sample notebook.
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { button, goHome } from "../e2e/support/screens.ts";
import { type } from "../e2e/support/writing.ts";
import { ensureBuilt, PROJECT } from "./builds.ts";
import { startDevice, whenOpen } from "./device.ts";
import { sendAttachment, type TestFile } from "./sendAttachment.ts";
import { serve } from "./serve.ts";

const FOLDER = join(PROJECT, "docs/pictures");
// One fixed evening, so that a picture changes only when the app does.
const NOW = new Date("2027-03-18T19:40:00Z");
const REST_MS = 1200;

async function take(page: Page, name: string): Promise<void> {
  await page.waitForTimeout(REST_MS);
  await page.screenshot({ path: join(FOLDER, `${name}.png`) });
}

/** An evening over a river, drawn by the page. */
async function eveningPhoto(page: Page): Promise<TestFile> {
  // Runs in the page, so it can use nothing from this module; only the finished picture comes
  // back, as a string.
  const address = await page.evaluate(() => {
    const [width, height, horizon] = [1200, 900, 560];
    const canvas = Object.assign(document.createElement("canvas"), { width, height });
    const context = canvas.getContext("2d") as CanvasRenderingContext2D;
    const [sky, water] = [
      [0, horizon, "#3d4a7a", "#b9688a", "#f3a66b", "#fbd58d"],
      [horizon, height, "#e79a6c", "#7a5a80", "#2f3358"],
    ] as const;
    // The colours are spread evenly: the sky's four stand at 0, 1/3, 2/3 and 1, the water's three
    // at 0, 0.5 and 1.
    for (const [top, bottom, ...colours] of [sky, water]) {
      const gradient = context.createLinearGradient(0, top, 0, bottom);
      for (const [index, colour] of colours.entries())
        gradient.addColorStop(index / (colours.length - 1), colour);
      context.fillStyle = gradient;
      context.fillRect(0, top, width, bottom - top);
    }
    // The sun reaches from y = 412 to 528, above the horizon at 560. The ridges are painted after
    // it, so they cover its lower part.
    context.fillStyle = "#fff0c4";
    context.beginPath();
    context.arc(780, 470, 58, 0, 2 * Math.PI);
    context.fill();
    for (const [top, swing, colour] of [
      [450, 46, "#8a5578"],
      [505, 28, "#5a3d63"],
    ] as const) {
      context.fillStyle = colour;
      context.beginPath();
      // Starts and ends on the horizon, so the fill closes along it. Steps of 8 land exactly on
      // the right edge at 1200.
      context.moveTo(0, horizon);
      for (let x = 0; x <= width; x += 8)
        context.lineTo(x, top + swing * Math.sin(x / 150 + top) + (swing / 2) * Math.sin(x / 61));
      context.lineTo(width, horizon);
      context.fill();
    }
    context.fillStyle = "#ffe3a8";
    // The glints fade from an alpha of about 0.73 at y = 570 to 0.02 at y = 890, while they widen
    // towards the viewer; the sine makes their edge uneven.
    for (let y = horizon + 10; y < height; y += 16) {
      context.globalAlpha = 0.75 * (1 - (y - horizon) / (height - horizon));
      const half = 46 + 24 * Math.sin(y) + (y - horizon) / 5;
      context.fillRect(780 - half, y, 2 * half, 5);
    }
    return canvas.toDataURL("image/jpeg", 0.9);
  });
  // What follows the first comma of a data address is the base64 content.
  const content = Buffer.from(address.slice(address.indexOf(",") + 1), "base64");
  return { name: "Evening.jpg", content, mediaType: "image/jpeg" };
}

/**
 * Has no mediaType, so pickFile goes through the files tool and gives an empty MIME type.
 */
const PACKING: TestFile = {
  name: "Packing.md",
  content: `# Packing

Four days, one bag, **no checked luggage**.

## Clothes

- Two shirts, a grey jumper
- Shoes for *steep* streets
- A rain jacket that folds small

## Papers

- Tickets for the night train
- The address of the flat

> Leave room for the tiles.

## The last evening

1. Empty the fridge
2. Water the beans
3. Write down the meter
`,
};

mkdirSync(FOLDER, { recursive: true });
const server = await serve(await ensureBuilt("instrumented"));
const device = await startDevice({
  deviceScaleFactor: 2,
  locale: "en-GB",
  timezoneId: "UTC",
  serviceWorkers: "block",
});
try {
  // Set before the page opens, so that the app already starts at this time.
  await device.context.clock.setFixedTime(NOW);
  const page = await whenOpen(await device.open(server.origin));
  await page.evaluate((now) => orvelline.db.development?.fillNotebook({ now }), NOW.getTime());
  // This machine's own font is wider than any phone's.
  await page.evaluate(() => orvelline.Storage.setItemSync("orvelline.preferences.font", "inter"));
  // Loads the app afresh, now that the notebook and the font are stored.
  await page.goto(server.origin);
  // A locator looks its element up at each use, so this one still works after the later page
  // loads.
  const trip = page.getByText("Lisbon in April");
  await trip.waitFor();
  await take(page, "home");

  // The fixed time holds on the page only, and the worker dates the messages.
  for (const worker of page.workers()) await worker.evaluate(`void (Date.now = () => ${NOW.getTime()})`);
  await trip.click();
  await sendAttachment(page, await eveningPhoto(page), "The river from the ferry");
  // The click on send left the pointer on that button, where it could show a hover style.
  await page.mouse.move(20, 400);
  await take(page, "conversation");
  await type(page, "Belém _early_, then *the ferry* across for lunch");
  await take(page, "writing");
  // Clears the draft. sendAttachment only inserts into what the composer holds, so the text would
  // go out with the packing list.
  await page.keyboard.press("ControlOrMeta+A");
  await page.keyboard.press("Delete");

  await page.getByTestId("media-tile").click();
  await take(page, "photo");
  await page.keyboard.press("Escape");
  await sendAttachment(page, PACKING);
  await page.getByTestId("file-row").click();
  await take(page, "document");
  await page.keyboard.press("Escape");

  await goHome(page);
  await page.getByTestId("open-profile-sidebar").click();
  await take(page, "drawer");

  // Holds for the rest of the run, so the last two pictures are both dark.
  await page.emulateMedia({ colorScheme: "dark" });
  // This load brings new workers, without the fixed Date.now. Nothing is sent after it, so they
  // need none.
  await page.goto(server.origin);
  await trip.waitFor();
  await button(page, "More creation options").press("Enter");
  await button(page, "Timeline").click();
  await take(page, "deck");
  await page.goto(`${server.origin}/search`);
  await page.getByRole("searchbox").or(page.getByRole("textbox")).fill("train");
  await take(page, "search");
} finally {
  // Runs after a failed step too; a server left listening would keep the process alive.
  await device.close();
  await server.stop();
}
