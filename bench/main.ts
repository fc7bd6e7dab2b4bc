// `npm run bench` runs every file in scenarios/; `npm run bench -- start data` only those named.
import { readdirSync } from "node:fs";
import { ensureBuilt } from "../tools/builds.ts";
import { type Device, startDevice } from "../tools/device.ts";
import { serve } from "../tools/serve.ts";
import type { Figure, Scenario } from "./harness.ts";
import { formatTable } from "./table.ts";

const known = readdirSync(new URL("scenarios", import.meta.url)).map((file) => file.replace(/\.ts$/, ""));
const asked = process.argv.slice(2);
// A misspelt name ends the run here, before anything is built or served.
if (asked.some((name) => !known.includes(name))) {
  console.error(`The scenarios are: ${known.join(", ")}.`);
  process.exit(1);
}

const server = await serve(await ensureBuilt("instrumented"));
const figures: Figure[] = [];

// One scenario at a time, so that none is measured while another loads the machine.
for (const name of asked.length > 0 ? asked : known) {
  console.log(`Measuring ${name}…`);
  const { scenario } = (await import(`./scenarios/${name}.ts`)) as { scenario: Scenario };
  const devices: Device[] = [];
  try {
    const measured = await scenario({
      origin: server.origin,
      async device(options) {
        // The scenario's own options come last and so win over the default.
        const device = await startDevice({ serviceWorkers: "block", ...options });
        devices.push(device);
        return device;
      },
    });
    figures.push(...measured);
  } finally {
    // Runs after a failure too, so that the browsers of a failed scenario don't stay open.
    await Promise.all(devices.map((device) => device.close()));
  }
}

await server.stop();
console.log(`\n${formatTable(figures)}`);
