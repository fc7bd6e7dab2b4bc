import assert from "node:assert/strict";
import { rmSync } from "node:fs";
import { setTimeout as sleep } from "node:timers/promises";
import { createRandom } from "@/testing/random";
import type { Device } from "../../tools/device.ts";
import { filesIn, makeDirectory, willPick } from "../support/folders.ts";
import { type FoundNote, NOTES_KEPT, type Step } from "./notes.ts";

type Found = Awaited<ReturnType<typeof killableFiles.look>>;
type Answered = Record<Step, number>;

const FATAL_STEPS: Step[] = ["importing", "erasing", "saving"];
const MORE_THAN_ENOUGH_NOTES = 10_000;

/** The notes must be those of one moment: without a gap, and as many as are kept or one more. */
function spanOf(notes: FoundNote[], where: string): { oldest: number; newest: number } {
  const numbers = notes.map(({ number }) => number);
  const [oldest = 0, newest = 0] = [numbers[0], numbers.at(-1)];
  const isWhole = newest - oldest + 1 === notes.length && [NOTES_KEPT, NOTES_KEPT + 1].includes(notes.length);
  assert.ok(isWhole, `the notes ${numbers} are of no one moment ${where}`);
  return { oldest, newest };
}

/** Answers the newest note on the device. */
function check({ device, folder, source }: Found, answered: Answered, where: string): number {
  const { oldest, newest } = spanOf(device, `on the device ${where}`);
  assert.ok(newest >= answered.sent, `note ${answered.sent} is lost ${where}`);
  assert.ok(oldest > answered.erased, `note ${oldest} has come back ${where}`);

  assert.equal(source, "state", `the folder loads only as ${source} ${where}`);
  const saved = spanOf(folder, `in the folder ${where}`).newest;
  assert.ok(saved >= answered.saved && saved <= newest, `the folder ends at note ${saved} ${where}`);

  for (const [place, notes] of Object.entries({ device, folder })) {
    for (const { number, files } of notes) {
      // A note that is erased during a save takes its files away before they are copied.
      const left = files.map((file) => (file === "missing" && number < oldest ? "whole" : file));
      assert.deepEqual(left, ["whole", "whole"], `note ${number} of the ${place} has ${files} ${where}`);
    }
  }
  return newest;
}

/**
 * Kills the renderer while files are imported, sent and erased, and the copy is saved to a real folder. After each
 * kill every answered note has its files, and the folder holds one whole generation, no older than the last answered
 * save. The device must allow folders. Answers how many notes were sent and where the kills fell.
 */
export async function fileKillRounds(
  device: Device,
  origin: string,
  { kills, seed }: { kills: number; seed: number },
) {
  const random = createRandom(seed);
  const directory = makeDirectory();
  const fell: Record<string, number> = {};
  const answered: Answered = {
    importing: 0,
    sending: 0,
    sent: 0,
    erasing: 0,
    erased: 0,
    saving: 0,
    saved: 0,
  };
  let doing: Step = "importing";
  let onStep = (_: Step) => {};
  await device.context.exposeFunction("noteStep", (step: Step, number: number) => {
    answered[step] = number;
    if (step.endsWith("ing") && step !== "saving") doing = step;
    onStep(step);
  });
  const open = () => device.open(`${origin}/e2e/pages/fileKills.html`);

  try {
    let page = await open();
    const look = () => page.evaluate(() => killableFiles.look());
    const run = (after: number, count: number) =>
      page.evaluate(({ after, count }) => killableFiles.run(after + 1, after + count), { after, count });
    await willPick(page, directory);
    await page.evaluate(() => killableFiles.connect());
    await run(0, NOTES_KEPT);

    let newest = NOTES_KEPT;
    for (let kill = 1; kill <= kills; kill++) {
      const fatal = FATAL_STEPS[kill % FATAL_STEPS.length];
      let stepsLeft = 1 + random.below(2);
      const reached = new Promise<void>((resolve) => {
        onStep = (step) => step === fatal && --stepsLeft === 0 && resolve();
      });
      const running = run(newest, MORE_THAN_ENOUGH_NOTES);
      await Promise.race([reached, running]);
      running.catch(() => {});
      // Mostly within the step, sometimes well beyond it.
      await sleep(random.below(2 ** (3 + random.below(7))));
      await device.killRenderers();

      page = await open();
      const found = await look();
      newest = check(found, answered, `after kill ${kill} of seed ${seed}`);
      const place = `killed while ${doing}`;
      fell[place] = (fell[place] ?? 0) + 1;
      if (kill % 100 === 0) console.log(`${kill} kills: ${newest} messages with files were sent.`);
    }

    // Left in peace, it imports again, and its save clears away all that the kills have left in the folder.
    await run(newest, NOTES_KEPT);
    const found = await look();
    newest = check(found, answered, `at the end of seed ${seed}`);
    assert.deepEqual(found.folder, found.device);
    assert.deepEqual(
      filesIn(directory).filter((path) => path.endsWith(".crswap")),
      [],
    );
    return { notes: newest, fell };
  } finally {
    try {
      rmSync(directory, { recursive: true, force: true, maxRetries: 5 });
    } catch {
      // After a failure, which is the one to report, the browser may still write there.
    }
  }
}
