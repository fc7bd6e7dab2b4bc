/*
 * Times word searches in notebooks of 50,000 messages. Both notebooks are filled first and their
 * pages left on the settings screen; then pairs of calls go to the harness and are timed inside
 * those pages. One pair sets the full search for a frequent word against its ranking, and three
 * more set Japanese against English. The results become figures with bounds.
 */
import type { Page } from "playwright-core";
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Bench, type Figure, type Scenario } from "../harness.ts";
import { JAPANESE_WORDS } from "../japaneseNotes.ts";
import { type NotebookSize, openNotebook } from "../notebooks.ts";

async function prepare({ origin, device }: Bench, size: NotebookSize) {
  const page = await (await device()).context.newPage();
  const filled = await openNotebook(page, origin, size);
  // A screen that listens to nothing, so that no reload of a list stands in line with the calls.
  await page.goto(`${origin}/settings`);
  return { ...filled, page: await whenOpen(page) };
}

/**
 * The clock is read in the page on both sides of the awaited call, so the trip between this
 * process and the browser isn't counted.
 */
function time(page: Page, word: string, call: "search" | "rank" = "search"): Promise<number> {
  return page.evaluate(
    async ({ word, call }) => {
      const { search, development } = orvelline.db;
      const start = performance.now();
      await (call === "search" ? search.searchGlobal(word) : development?.rankAlone(word));
      return performance.now() - start;
    },
    { word, call },
  );
}

export const scenario: Scenario = async (bench) => {
  const size = { messages: 50_000, conversations: 100 };
  const english = await prepare(bench, size);
  const japanese = await prepare(bench, { ...size, language: "ja" });

  const { search, rank } = await alternate(21, {
    search: () => time(english.page, english.commonWord),
    rank: () => time(english.page, english.commonWord, "rank"),
  });
  // With a ranking of 20 ms, a search of 30 ms still meets the bound, as 30 / 20 is 1.5.
  const figures: Figure[] = [
    {
      scenario: "words: a frequent word against its ranking alone",
      value: search,
      baseline: rank,
      bound: { ratio: 1.5 },
    },
  ];

  const englishWords = { frequent: english.commonWord, rare: english.rareWord, absent: "zymurgy" };
  for (const kind of ["frequent", "rare", "absent"] as const) {
    const { ja, en } = await alternate(15, {
      ja: () => time(japanese.page, JAPANESE_WORDS[kind]),
      en: () => time(english.page, englishWords[kind]),
    });
    // An allowance in milliseconds, not a ratio: with English at 8 ms, Japanese may take up to
    // 108.
    figures.push({
      scenario: `words: Japanese against English, ${kind}`,
      value: ja,
      baseline: en,
      bound: { extra: 100 },
    });
  }
  return figures;
};
