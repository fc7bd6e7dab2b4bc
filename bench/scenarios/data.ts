/*
 * Times the notebook's database calls against their bare statements at three notebook sizes, then
 * times two bulk jobs and reads the worker's memory. Each scenario only builds a command record in
 * Node; the page looks up the named function on `orvelline.db` and times it there. One page per
 * size is prepared at the start and kept open, so scenarios share the notebooks and meet what
 * earlier ones wrote. The reads run before the writes, and the bulk work comes last, on the
 * largest notebook.
 */
import type { Page } from "playwright-core";
import type { FilledNotebook } from "@/repositories/development/fillNotebook";
import { type CommandRecord, record } from "@/testing/commandRecords";
import { whenOpen } from "../../tools/device.ts";
import { alternate, type Bench, type Figure, type Scenario } from "../harness.ts";
import { openNotebook } from "../notebooks.ts";
import { workerMemory } from "../workerMemory.ts";

/**
 * In ascending order: the growth figure sets the last size against the first, and its label spells
 * out 50,000 and 1,000, so a change here needs one there too.
 */
const SIZES = [1000, 10_000, 50_000];
const DAY_MS = 86_400_000;

interface Notebook extends FilledNotebook {
  size: number;
  page: Page;
  longId: string;
  /**
   * Serves twice: whole, as the cursor of a read, and by its id, as the message that is edited.
   */
  middle: { createdAt: number; id: string };
}

interface DataScenario {
  name: string;
  kind: "read" | "write";
  /** Times the bare statements. */
  bound: number;
  /**
   * Set where a larger notebook also has more hits. It drops the limit on growth and times single
   * calls instead of runs of ten.
   */
  growsWithHits?: boolean;
  call(notebook: Notebook, text: string): CommandRecord;
}

const SCENARIOS: DataScenario[] = [
  {
    name: "newest page",
    kind: "read",
    bound: 3,
    call: ({ longId }) => record.timeline.getLatestItems(longId, 50),
  },
  {
    name: "page before a cursor",
    kind: "read",
    bound: 3,
    call: ({ longId, middle }) => record.timeline.getItemsBefore(longId, middle, 50),
  },
  { name: "home list", kind: "read", bound: 3, call: () => record.conversationList.listConversations() },
  {
    name: "search, 30 hits",
    kind: "read",
    bound: 3,
    call: ({ rareWord }) => record.search.searchGlobal(rareWord),
  },
  {
    name: "search, every third",
    kind: "read",
    bound: 1.5,
    growsWithHits: true,
    call: ({ commonWord }) => record.search.searchGlobal(commonWord),
  },
  {
    name: "send",
    kind: "write",
    bound: 2.5,
    call: ({ longId }, text) => record.sendMessage({ conversationId: longId, text }),
  },
  {
    name: "edit",
    kind: "write",
    bound: 2.5,
    call: ({ middle }, text) => record.editMessage({ messageId: middle.id, text }),
  },
  {
    name: "draft save",
    kind: "write",
    bound: 2.5,
    call: ({ longId }, text) => record.drafts.upsertDraft({ conversationId: longId, text }),
  },
];

/** Milliseconds per call, asked from the page. The page's clock is coarse, so quick calls are timed in a run. */
function time(page: Page, call: CommandRecord, times = 1): Promise<number> {
  return page.evaluate(
    async ({ name, args, times }) => {
      // Walks the dotted name down from the database: `timeline.getLatestItems` takes `timeline`,
      // then its function. That function is called without its parent as `this`, so it must not
      // depend on one.
      const member = name.split(".").reduce<object>((parent, key) => Reflect.get(parent, key), orvelline.db);
      const start = performance.now();
      for (let count = 0; count < times; count++) await (member as (...args: unknown[]) => unknown)(...args);
      return (performance.now() - start) / times;
    },
    { ...call, times },
  );
}

async function prepare({ origin, device }: Bench, size: number): Promise<Notebook> {
  const page = await (await device()).context.newPage();
  const filled = await openNotebook(page, origin, { messages: size, conversations: 100 });
  // A screen that listens to nothing, so that no reload of a list stands in line with the calls.
  await page.goto(`${origin}/settings`);
  await whenOpen(page);
  const longId = filled.conversationIds[0] as string;
  // The cursor comes from the first item of a read that reaches back a fifth of the notebook's
  // size: 200 items at 1,000 messages, 10,000 at 50,000.
  const middle = await page.evaluate(
    async ({ longId, depth }) => {
      const items = await orvelline.db.timeline.getLatestItems(longId, depth);
      return items[0]?.cursor;
    },
    { longId, depth: size / 5 },
  );
  await page.reload();
  await whenOpen(page);
  return { ...filled, size, page, longId, middle: middle as Notebook["middle"] };
}

async function measure(scenario: DataScenario, notebooks: Notebook[]): Promise<Figure[]> {
  // A run repeats one and the same record, so a write stays at a single call: each timed write
  // then carries a text of its own.
  const times = scenario.kind === "read" && !scenario.growsWithHits ? 10 : 1;
  const recorder = `development.baseline.${scenario.kind === "read" ? "recordRead" : "recordWrite"}`;
  let count = 0;
  const callOn = (notebook: Notebook) =>
    scenario.call(notebook, `A thought on the way home, the ${++count}th today.`);
  const pairs = notebooks.flatMap((notebook) => [
    [`scenario ${notebook.size}`, () => time(notebook.page, callOn(notebook), times)],
    [
      `bare ${notebook.size}`,
      async () => {
        // The baseline gets the record first, untimed, and only the `run` after it counts. Without
        // this step, `run` would have nothing of this call to go by.
        await time(notebook.page, { name: recorder, args: [callOn(notebook)] });
        return time(notebook.page, { name: "development.baseline.run", args: [] }, times);
      },
    ],
  ]);
  const medians = await alternate(scenario.kind === "read" ? 15 : 41, Object.fromEntries(pairs));
  const at = (which: string, size?: number) => medians[`${which} ${size}`] as number;
  const growth: Figure = {
    scenario: `data: ${scenario.name}, 50,000 against 1,000`,
    value: at("scenario", SIZES.at(-1)),
    baseline: at("scenario", SIZES[0]),
    bound: scenario.growsWithHits ? undefined : { ratio: 2 },
  };
  const bySize = SIZES.map((size) => ({
    scenario: `data: ${scenario.name}, ${size.toLocaleString("en")}`,
    value: at("scenario", size),
    baseline: at("bare", size),
    bound: { ratio: scenario.bound },
  }));
  return [...bySize, growth];
}

async function bulkWork({ page, longId }: Notebook): Promise<Figure[]> {
  const lastReply = await page.evaluate(async () => {
    const { db } = orvelline;
    const { id: conversationId } = await db.conversations.createConversation({ title: "A group" });
    // Each step answers the one before, so the hundred messages form one chain, and the last id
    // leads back through all of them. The first has nothing to answer.
    let lastReply: string | undefined;
    for (let count = 0; count < 100; count++) {
      lastReply = (
        await db.sendMessage({ conversationId, text: `Step ${count}`, replyToMessageId: lastReply })
      ).id;
    }
    const doomed = await db.development?.fillNotebook({
      messages: 2700,
      conversations: 450,
      showcase: false,
    });
    for (const id of doomed?.conversationIds ?? []) await db.conversations.softDeleteConversation(id);
    return lastReply as string;
  });
  // Both jobs use up what they work on, so each is timed once. The purge gets a time 31 days
  // ahead, so that conversations deleted a moment ago can already count as expired.
  const calls = {
    "moving a group of 100": record.moveMessage({ messageId: lastReply, destinationConversationId: longId }),
    "erasing 450 expired conversations": record.purgeExpiredConversations(Date.now() + 31 * DAY_MS),
  };
  const figures: Figure[] = [];
  for (const [name, call] of Object.entries(calls))
    figures.push({ scenario: `data: ${name} (one run)`, value: await time(page, call) });
  const { heap, webAssembly } = await workerMemory(page);
  return [
    ...figures,
    { scenario: "data: the worker's memory after all of it", value: (heap + webAssembly) / 1e6, unit: "MB" },
  ];
}

export const scenario: Scenario = async (bench) => {
  const notebooks: Notebook[] = [];
  for (const size of SIZES) notebooks.push(await prepare(bench, size));
  const figures: Figure[] = [];
  for (const scenario of SCENARIOS) figures.push(...(await measure(scenario, notebooks)));
  return [...figures, ...(await bulkWork(notebooks.at(-1) as Notebook))];
};
