/*
 * Loads the app over a slowed line, three times, and reports medians for the first paint, the
 * intro and the requests made until then. Each visit has a device and a line of its own, so
 * nothing cached by one helps the next.
 */
import { type Bench, median, type Scenario } from "../harness.ts";
import { slowLineTo } from "../slowLine.ts";

const VISITS = 3;

async function firstVisit({ origin, device }: Bench) {
  const line = await slowLineTo(origin);
  const page = await (await device()).open(line.origin);
  await page.getByTestId("intro-next").waitFor();
  // Counted as soon as the intro stands, before later requests can join. Both times below run from
  // the start of the navigation; without a recorded paint the first is NaN.
  const requests = line.requests();
  const [seenMs, introMs] = await page.evaluate(() => [
    performance.getEntriesByName("first-contentful-paint")[0]?.startTime ?? Number.NaN,
    performance.now(),
  ]);
  await page.close();
  line.stop();
  return { seenMs, introMs, requests };
}

export const scenario: Scenario = async (bench) => {
  const visits: Awaited<ReturnType<typeof firstVisit>>[] = [];
  while (visits.length < VISITS) visits.push(await firstVisit(bench));
  return [
    {
      scenario: "first visit over a slow line: something to see",
      value: median(visits.map(({ seenMs }) => seenMs)),
      bound: { atMost: 5000 },
    },
    {
      scenario: "first visit over a slow line: the intro",
      value: median(visits.map(({ introMs }) => introMs)),
      bound: { atMost: 10_000 },
    },
    {
      scenario: "first visit over a slow line: requests until the intro",
      value: median(visits.map(({ requests }) => requests)),
      unit: "requests",
      bound: { atMost: 40 },
    },
  ];
};
