// `npm run stress -- [kills] [seed]`: the long version of e2e/kills.test.ts.
import { ensureBuilt } from "../../tools/builds.ts";
import { startDevice } from "../../tools/device.ts";
import { serve } from "../../tools/serve.ts";
import { killRounds } from "./killRounds.ts";

const [kills = 300, seed = Date.now() % 100_000] = process.argv.slice(2).map(Number);
const server = await serve(await ensureBuilt("instrumented"));
const device = await startDevice();
try {
  console.log(`${kills} kills with seed ${seed}…`);
  const { commands, fell } = await killRounds(device, server.origin, { kills, seed });
  console.table(fell);
  console.log(`${commands} commands ran. None that was answered is missing, and none is half done.`);
} finally {
  await Promise.all([device.close(), server.stop()]);
}
