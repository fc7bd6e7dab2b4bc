// Draws the installable app's icons from the mark. After a change to the mark: npx tsx tools/renderIcons.ts
import { mkdir, readFile, writeFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import { chromium } from "playwright-core";
import { palette } from "../src/design/theme/tokens.ts";
import { launchOptions } from "./chromium.ts";

const FOLDER = new URL("../public/icons/", import.meta.url);

// `share` is the mark's part of the side, `corner` the tile's radius in per cent. Phones cut the square
// ones to a shape of their own, and of a maskable icon only a circle of 80 % is sure to stay.
const ICONS = [
  { name: "icon-192.png", side: 192, share: 0.7, corner: 22 },
  { name: "icon-512.png", side: 512, share: 0.7, corner: 22 },
  { name: "icon-maskable-512.png", side: 512, share: 0.56, corner: 0 },
  { name: "apple-touch-icon.png", side: 180, share: 0.68, corner: 0 },
  // The bare mark, for the head of an exported PDF.
  { name: "../../src/design/orvelline-mark.png", side: 96, share: 1, corner: 0, ground: "transparent" },
];

const mark = await readFile(new URL("../src/design/orvelline-mark.svg", import.meta.url), "utf8");
await mkdir(FOLDER, { recursive: true });
await writeFile(new URL("icon.svg", FOLDER), mark);

const browser = await chromium.launch(launchOptions());
try {
  for (const { name, side, share, corner, ground = palette.paper } of ICONS) {
    const page = await browser.newPage({ viewport: { width: side, height: side } });
    await page.setContent(`
      <style>
        div { position: fixed; inset: 0; display: flex; border-radius: ${corner}%; background: ${ground} }
        svg { width: ${share * 100}%; margin: auto }
      </style>
      <div>${mark}</div>`);
    await page.screenshot({ path: fileURLToPath(new URL(name, FOLDER)), omitBackground: true });
  }
} finally {
  await browser.close();
}
