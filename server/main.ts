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

const { port, host } = readOptions();
const server = createAppServer(fileURLToPath(new URL("../dist", import.meta.url)));

server.on("error", (error: NodeJS.ErrnoException) =>
  stop(
    error.code === "EADDRINUSE"
      ? `Port ${port} is taken: stop the program that uses it, or choose another with "npm start -- --port ${port + 1}" (each port has a notebook of its own).`
      : `Orvelline can't listen on ${host}, port ${port}: ${error.message}`,
  ),
);
server.listen(port, host, () => {
  const address = server.address() as { port: number };
  console.log(`Orvelline is at http://${host.includes(":") ? `[${host}]` : host}:${address.port}/`);
});
