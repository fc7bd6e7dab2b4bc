/*
 * Compares the time that `parseLinkPreview` takes for an ordinary page head with its time for
 * malformed or repetitive ones, all of about the same length. Each head gets a timer of its own,
 * `alternate` runs them as one comparison, and only the slowest hostile head is reported, with the
 * ordinary one as its baseline.
 */
import { parseLinkPreview } from "@/media/links/parseLinkPreview";
import { alternate, type Scenario } from "../harness.ts";

const LENGTH = 200_000;

/**
 * Whole units only, so the result doesn't exceed LENGTH: `<title>`, 7 characters long, is repeated
 * 28,571 times, which makes 199,997.
 */
const filled = (unit: string, start = "", end = "") =>
  start + unit.repeat(Math.floor((LENGTH - start.length - end.length) / unit.length)) + end;

const ORDINARY = filled(
  `<meta property="og:description" content="Night trains &amp; where they go, with times and fares.">
  <link rel="preload" href="/static/fonts/text-regular.woff2" as="font" crossorigin="anonymous">
  <link rel="icon" type="image/png" sizes="96x96" href="/static/icons/96.png">
  <script src="/static/chunks/timetable-4f9c2d.js" defer></script>`,
);

const HOSTILE: Record<string, string> = {
  "unclosed tags": filled("<meta <link <base <title "),
  "unclosed titles": filled("<title>"),
  "empty tags": filled("<meta>"),
  "an endless name": filled("a", "<meta ", ">"),
  "tiny attributes": filled("a=b ", "<meta ", ">"),
  "names without values": filled("a ", "<meta ", ">"),
  "endless blanks": filled(" ", "<meta a=", ">"),
  "a long size": filled("1", '<link rel=icon href=a sizes="', '">'),
  "many sizes": filled("1x1 ", '<link rel=icon href=a sizes="', '">'),
  entities: filled("&#1;", "<title>", "</title>"),
  "dot segments": filled("../", "<meta name=og:image content=", ">"),
};

const timer = (head: string) => async () => {
  const start = performance.now();
  parseLinkPreview(head, "https://example.org/");
  return performance.now() - start;
};

export const scenario: Scenario = async () => {
  const heads = Object.entries({ ...HOSTILE, ordinary: ORDINARY });
  const times = await alternate(21, Object.fromEntries(heads.map(([name, head]) => [name, timer(head)])));
  // The ordinary head is taken out first, so that it can't be chosen as the worst; on a tie the
  // earlier entry stays.
  const { ordinary, ...hostile } = times;
  const [worst, value] = Object.entries(hostile).reduce((a, b) => (b[1] > a[1] ? b : a));
  return [
    { scenario: `links: the worst hostile head (${worst})`, value, baseline: ordinary, bound: { ratio: 10 } },
  ];
};
