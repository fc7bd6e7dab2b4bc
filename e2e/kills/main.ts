// `npm run stress -- [kills] [seed]`: the long version of e2e/kills.test.ts. Each of its two parts has so many kills.
import { ensureBuilt } from "../../tools/builds.ts";
import { type Device, startDevice } from "../../tools/device.ts";
import { serve } from "../../tools/serve.ts";
import { NAMED_FUNCTIONS } from "../support/copies.ts";
import { FOLDERS_ALLOWED } from "../support/folders.ts";
import { fileKillRounds } from "./fileKillRounds.ts";
import { killRounds } from "./killRounds.ts";

const [kills = 1000, seed = Date.now() % 100_000] = process.argv.slice(2).map(Number);
const server = await serve(await ensureBuilt("instrumented"));

async function killCommands(device: Device): Promise<void> {
  console.log(`${kills} kills during commands, with seed ${seed}…`);
  const { commands, fell } = await killRounds(device, server.origin, { kills, seed });
  console.table(fell);
  console.log(`${commands} commands ran. None that was answered is missing, and none is half done.`);
}

async function killFileWork(device: Device): Promise<void> {
  console.log(`${kills} kills during imports, deletions and saves of the copy, with seed ${seed}…`);
  await device.context.addInitScript(NAMED_FUNCTIONS);
  const { notes, fell } = await fileKillRounds(device, server.origin, { kills, seed });
  console.table(fell);
  console.log(`${notes} messages were sent. Each kept its files, and the folder always loaded whole.`);
}

/** Side by side, each in a browser of its own: a kill is mostly waiting. */
const parts = [killCommands, killFileWork].map(async (part) => {
  const device = await startDevice(FOLDERS_ALLOWED);
  await part(device).finally(device.close);
});
await Promise.all(parts).finally(server.stop);
