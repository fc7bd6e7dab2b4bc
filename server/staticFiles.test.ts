/*
 * Serves a small app from a temporary folder and checks types, caching, compression, shared
 * reading and refusals over HTTP. The folder is prepared once, when the file loads, and the order
 * matters: the files and the link, then `compressBuild`, then `serve`. The last two tests start
 * `server/main.ts` as a process of its own; the others ask the one `app`.
 */
import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { afterAll, expect, it, onTestFinished, vi } from "vitest";
import { compressBuild } from "../tools/compress.ts";
import { serve } from "../tools/serve.ts";

// Keeps the real functions and only records their calls, for the count of reads below.
vi.mock("node:fs/promises", { spy: true });

const folder = mkdtempSync(join(tmpdir(), "orvelline-server-"));
const root = join(folder, "dist");
mkdirSync(join(root, "assets"), { recursive: true });
mkdirSync(join(folder, "private"));
// Each file holds its own name, so an answer shows which file it came from.
for (const name of ["index.html", "sw.js", "assets/engine-a1.wasm", "../private/secret.txt"])
  writeFileSync(join(root, name), name);
// The only type of link that Windows lets everybody make.
symlinkSync(join(folder, "private"), join(root, "link"), "junction");
const SCRIPT = "run();".repeat(200);
writeFileSync(join(root, "assets/long.js"), SCRIPT);
await compressBuild(root);
const app = await serve(root);

afterAll(async () => {
  await app.stop();
  rmSync(folder, { recursive: true });
});

it.each([
  ["/conversation/42", "index.html", "text/html; charset=utf-8", "no-cache, no-transform"],
  ["/sw.js", "sw.js", "text/javascript; charset=utf-8", "no-cache, no-transform"],
  [
    "/assets/engine-a1.wasm",
    "assets/engine-a1.wasm",
    "application/wasm",
    "public, max-age=31536000, immutable, no-transform",
  ],
])("serves %s", async (path, body, type, caching) => {
  const response = await fetch(app.origin + path);
  expect(await response.text()).toBe(body);
  expect(Object.fromEntries(response.headers)).toMatchObject({
    "content-type": type,
    "cache-control": caching,
    "x-content-type-options": "nosniff",
    "content-security-policy": expect.stringContaining("frame-ancestors 'none'"),
  });
});

it.each([
  ["gzip, deflate, br", "br"],
  ["br;q=0, gzip;q=0.5", "gzip"],
  ["identity", null],
])("answers a browser that accepts %s with %s", async (accepted, encoding) => {
  const response = await fetch(`${app.origin}/assets/long.js`, { headers: { "Accept-Encoding": accepted } });
  expect(response.headers.get("content-encoding")).toBe(encoding);
  expect(response.headers.get("content-type")).toContain("javascript");
  expect(await response.text()).toBe(SCRIPT);
});

it("reads a file once for many requests that come together", async () => {
  // Earlier tests have read files too.
  vi.mocked(readFile).mockClear();
  const connection = connect(app.port, "127.0.0.1");
  const request = "GET /assets/engine-a1.wasm HTTP/1.1\r\nHost: localhost\r\n";
  // All 100 requests go out in one write, so they overlap. The last one asks to close the
  // connection; otherwise `text` would wait on for its end.
  connection.write(`${`${request}\r\n`.repeat(99)}${request}Connection: close\r\n\r\n`);
  expect((await text(connection)).match(/assets\/engine-a1.wasm/g)).toHaveLength(100);
  expect(readFile).toHaveBeenCalledTimes(1);
});

// The secret file exists, so its 404s come from the check on the real path. `%2F` survives the
// parsing of the address and becomes a slash only when decoded. `%E0%A4%A` can't be decoded, hence
// 400.
it.each([
  ["GET", "/assets/gone.js", 404],
  ["GET", "/..%2Fprivate%2Fsecret.txt", 404],
  ["GET", "/link/secret.txt", 404],
  ["GET", "/sw.js%00.js", 404],
  ["GET", "/%E0%A4%A", 400],
  ["POST", "/", 405],
])("refuses %s %s", async (method, path, status) => {
  expect((await fetch(app.origin + path, { method })).status).toBe(status);
});

it.each(["localhost", "0.0.0.0"])("started on %s, names localhost and answers on 127.0.0.1", async (host) => {
  const args = ["--import", "tsx", "server/main.ts", "--port", "0", "--host", host];
  const server = spawn(process.execPath, args);
  onTestFinished(() => void server.kill());
  const [line] = await once(server.stdout, "data");
  // Port 0 takes any free port, so the test has to learn it from the printed line.
  const port = /^Orvelline is at http:\/\/localhost:(\d+)\/\n$/.exec(line)?.[1];
  // A POST is refused before any file is read, so no built app is needed.
  expect((await fetch(`http://127.0.0.1:${port}/`, { method: "POST" })).status).toBe(405);
});

it("says so when the port is taken", () => {
  // `app` is still listening on this port.
  const args = ["--import", "tsx", "server/main.ts", "--host", "127.0.0.1", "--port", String(app.port)];
  const { status, stderr } = spawnSync(process.execPath, args, { encoding: "utf8" });
  expect(status).toBe(1);
  expect(stderr).toContain(`Port ${app.port} is taken`);
});
