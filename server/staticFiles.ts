import { readFile, realpath } from "node:fs/promises";
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import { extname, join, sep } from "node:path";
import { CONTENT_POLICY } from "./contentPolicy.ts";
import { createOutsideRoutes } from "./outsideRoutes.ts";
import type { Network } from "./publicFetch.ts";

const TYPES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".mjs": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".txt": "text/plain; charset=utf-8",
  ".json": "application/json",
  ".webmanifest": "application/manifest+json",
  ".wasm": "application/wasm",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".bcmap": "application/octet-stream",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
};

const SAFETY_HEADERS = {
  // A page can't say the last for itself.
  "Content-Security-Policy": `${CONTENT_POLICY}; frame-ancestors 'none'`,
  "X-Content-Type-Options": "nosniff",
  "Referrer-Policy": "no-referrer",
};

/**
 * A video with transparent parts is decoded in workers that the library makes from its own code. A worker goes by
 * the policy of its own file, so the page's stays as it is.
 */
function policyOf(path: string): string {
  const policy = SAFETY_HEADERS["Content-Security-Policy"];
  return path.startsWith(`${HASHED_FOLDER}videoWorker-`) ? `${policy}; worker-src blob:` : policy;
}

/** The build names everything in this folder after its content. */
const HASHED_FOLDER = "/assets/";

async function read(root: string, file: string): Promise<Buffer | null> {
  try {
    const [realRoot, realFile] = await Promise.all([realpath(root), realpath(file)]);
    return realFile.startsWith(realRoot + sep) ? await readFile(realFile) : null;
  } catch {
    return null;
  }
}

const readings = new Map<string, Promise<Buffer | null>>();

/**
 * The file's bytes; null when there is none or when the path, or a link on it, leads out of the root. Requests at the
 * same time get the same bytes: hundreds fit into a moment, and a copy for each would fill the memory.
 */
function readInside(root: string, path: string): Promise<Buffer | null> {
  const file = join(root, path);
  const reading = readings.get(file) ?? read(root, file).finally(() => readings.delete(file));
  readings.set(file, reading);
  return reading;
}

/** The compressed forms that the build leaves beside a file, the smaller first. */
const ENCODINGS = [
  { name: "br", ending: ".br" },
  { name: "gzip", ending: ".gz" },
];

function acceptedEncodings(request: IncomingMessage): string[] {
  return (request.headers["accept-encoding"] ?? "")
    .toLowerCase()
    .split(",")
    .filter((entry) => !/;\s*q=0(\.0*)?\s*$/.test(entry))
    .map((entry) => entry.replace(/;.*/, "").trim());
}

async function readSmallest(root: string, path: string, accepted: string[]) {
  for (const { name, ending } of ENCODINGS) {
    const body = accepted.includes(name) ? await readInside(root, path + ending) : null;
    if (body) return { body, headers: { "Content-Encoding": name } };
  }
  return { body: await readInside(root, path), headers: {} };
}

function pathOf(request: IncomingMessage): string | null {
  try {
    return decodeURIComponent(new URL(`http://host${request.url}`).pathname);
  } catch {
    return null;
  }
}

function refuse(response: ServerResponse, status: number, text: string, headers = {}): void {
  response.writeHead(status, { ...SAFETY_HEADERS, "Content-Type": TYPES[".txt"], ...headers }).end(text);
}

/** An address without a file ending is one of the app's screens. */
async function serveFile(root: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
  if (request.method !== "GET" && request.method !== "HEAD") {
    return refuse(response, 405, "Method not allowed", { Allow: "GET, HEAD" });
  }
  const asked = pathOf(request);
  if (asked === null) return refuse(response, 400, "Bad request");
  const path = extname(asked) ? asked : "/index.html";
  const { body, headers } = await readSmallest(root, path, acceptedEncodings(request));
  if (!body) return refuse(response, 404, "Not found");
  response.writeHead(200, {
    ...SAFETY_HEADERS,
    "Content-Security-Policy": policyOf(path),
    "Content-Type": TYPES[extname(path)] ?? "application/octet-stream",
    ...headers,
    Vary: "Accept-Encoding",
    "Content-Length": body.length,
    // A proxy that shrank a picture or a script would have the service worker refuse it.
    "Cache-Control": path.startsWith(HASHED_FOLDER)
      ? "public, max-age=31536000, immutable, no-transform"
      : "no-cache, no-transform",
  });
  response.end(body);
}

/** A server for the built app in `root`. It fetches pages for link previews from `network`. */
export function createAppServer(root: string, network?: Network): Server {
  const outside = createOutsideRoutes(network);
  return createServer((request, response) =>
    outside(request, response, () => serveFile(root, request, response)),
  );
}
