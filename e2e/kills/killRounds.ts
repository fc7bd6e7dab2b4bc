import assert from "node:assert/strict";
import { setTimeout as sleep } from "node:timers/promises";
import { openMemoryDriver } from "@/database/memory";
import type { CommandRecord } from "@/testing/commandRecords";
import { createRandom } from "@/testing/random";
import { createRandomCommands } from "@/testing/randomCommands";
import type { Device } from "../../tools/device.ts";
import { openReplica } from "./replica.ts";

const COMMANDS_AHEAD = 40;

const isDuplication = ({ name }: CommandRecord) => name === "duplicateConversation";

/** The same commands on a replica in memory that nobody kills; `digests[n]` is its state after n of them. */
async function createReference(seed: number) {
  const replica = await openReplica(await openMemoryDriver());
  const stream = createRandomCommands(seed);
  const commands: CommandRecord[] = [];
  const digests = [await replica.digest()];
  return {
    digests,
    async commandsAfter(done: number): Promise<CommandRecord[]> {
      while (commands.length < done + COMMANDS_AHEAD) {
        const command = await stream.next(replica.db);
        replica.beginCommand(commands.push(command));
        await stream.run(replica.db, command);
        digests.push(await replica.digest());
      }
      return commands.slice(done);
    },
  };
}

/**
 * Kills the worker and the renderer in turn while random commands run on the stored file. After each kill
 * the file must be sound and hold exactly the answered commands, or those and the whole next one.
 * Answers how many commands ran and where the kills fell.
 */
export async function killRounds(
  device: Device,
  origin: string,
  { kills, seed }: { kills: number; seed: number },
) {
  const reference = await createReference(seed);
  const random = createRandom(seed);
  const fell: Record<string, number> = {};
  let answered = 0;
  let onAnswer = () => {};
  await device.context.exposeFunction("noteAnswered", (number: number) => {
    answered = number;
    onAnswer();
  });
  const wayOf = (kill: number) => (kill % 2 ? "renderer" : "worker");

  for (let kill = 0; ; kill++) {
    const page = await device.open(`${origin}/e2e/pages/kills.html`);
    const found = await page.evaluate(() => killable.open());
    const where = `after kill ${kill} of seed ${seed}, with ${answered} commands answered`;
    assert.deepEqual(found.inconsistencies, [], where);
    const done = [answered, answered + 1].find((count) => reference.digests[count] === found.digest);
    assert.ok(done !== undefined, `a command is lost or half done ${where}`);
    if (kill > 0) {
      const place = `${wayOf(kill - 1)} killed ${found.killed}`;
      fell[place] = (fell[place] ?? 0) + 1;
      if (kill % 100 === 0) console.log(`${kill} kills: ${answered} commands were answered.`);
    }
    if (kill === kills) return { commands: done, fell };

    answered = done;
    const commands = await reference.commandsAfter(done);
    // A duplication takes several transactions but is rare, so every third kill looks for one.
    const duplication = kill % 3 === 2 ? commands.findIndex(isDuplication) : -1;
    const fatal = done + (duplication > 0 ? duplication : 1 + random.below(20));
    const reached = new Promise<void>((resolve) => {
      onAnswer = () => answered >= fatal && resolve();
    });
    const run = {
      commands,
      first: done + 1,
      pauses: wayOf(kill) === "worker",
    };
    const running = page.evaluate(
      ({ commands, first, pauses }) => killable.run(commands, first, pauses),
      run,
    );
    await Promise.race([reached, running]);
    running.catch(() => {});
    await sleep(random.below(12));
    if (wayOf(kill) === "renderer") await device.killRenderers();
    else {
      await page.evaluate(() => killable.terminate());
      await running;
      await page.close();
    }
  }
}
