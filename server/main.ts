import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { fileURLToPath } from "node:url";
import { parseArgs } from "node:util";
import { createAppServer } from "./staticFiles.ts";

const USAGE = "Usage: npm start -- [--port 4173] [--host localhost]";

function stop(sentence: string): never {
  console.error(sentence);
  process.exit(1);
}

function readOptions() {
  try {
    const { values } = parseArgs({
      options: { port: { type: "string", default: "4173" }, host: { type: "string", default: "localhost" } },
    });
    if (/^\d+$/.test(values.port) && Number(values.port) <= 65_535)
      return { port: Number(values.port), host: values.host };
  } catch {
    // The usage line says more than the parser's message.
  }
  return stop(USAGE);
}

/**
 * The addresses behind each host that a browser on this machine reaches as "localhost". It tries ::1 first, and
 * would open another program there; many tunnels and proxies know only 127.0.0.1.
 */
const LOCALHOST = new Map([
  ["localhost", ["127.0.0.1", "::1"]],
  ["0.0.0.0", ["0.0.0.0", "::1"]],
  ["::", ["::"]],
]);

async function listen(port: number, address: string): Promise<number> {
  const server = createAppServer(fileURLToPath(new URL("../dist", import.meta.url))).listen(port, address);
  await once(server, "listening");
  return (server.address() as AddressInfo).port;
}

const { port: wantedPort, host } = readOptions();
const addresses = LOCALHOST.get(host) ?? [host];
let port = wantedPort;
for (const address of addresses) {
  try {
    port = await listen(port, address);
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    if (code === "EADDRINUSE")
      stop(
        `Port ${port} is taken: stop the program that uses it, or choose another with "npm start -- --port ${port + 1}" (each port has a notebook of its own).`,
      );
    // A machine without IPv6 has only the first.
    if (address === addresses[0]) stop(`Orvelline can't listen on ${host}, port ${port}: ${message}`);
  }
}
const name = LOCALHOST.has(host) ? "localhost" : host.includes(":") ? `[${host}]` : host;
console.log(`Orvelline is at http://${name}:${port}/`);
