import { once } from "node:events";
import { existsSync, readFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { extname, join } from "node:path";
import { onTestFinished } from "vitest";

const TYPES: Record<string, string> = {
  ".html": "text/html",
  ".js": "text/javascript",
  ".css": "text/css",
  ".svg": "image/svg+xml",
  ".wasm": "application/wasm",
};

/** A web host that knows nothing of the app. It answers other addresses than its files' with `fallback`. */
export async function serveFiles(folder: string, fallback: { file: string; status: number }) {
  const server = createServer(({ url = "/" }, response) => {
    const { pathname } = new URL(url, "http://host");
    const asked = pathname === "/" ? "/index.html" : pathname;
    // One of the best-known hosts drops such files.
    const exists = !asked.includes("/_") && existsSync(join(folder, asked));
    const file = exists ? asked : fallback.file;
    response.writeHead(exists ? 200 : fallback.status, {
      "Content-Type": TYPES[extname(file)] ?? "application/octet-stream",
    });
    response.end(readFileSync(join(folder, file)));
  }).listen(0, "127.0.0.1");
  const stop = () => void server.close().closeAllConnections();
  onTestFinished(stop);
  await once(server, "listening");
  return { origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, stop };
}
