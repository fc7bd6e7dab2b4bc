import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from "node:http";
import { decodeBuffer } from "encoding-sniffer";
import {
  CALLER_HEADER,
  PAGE_PATH,
  type PageAnswer,
  PICTURE_PATH,
  SHARE_PATH,
} from "../src/platform/serverPaths.ts";
import { type Fetched, fetchPublic, type Network, systemNetwork, type Wanted } from "./publicFetch.ts";
import { BusyError, createTurns } from "./turns.ts";

const DEADLINE_MS = 6000;
const FETCHES_AT_ONCE = 4;
const MAX_WAITING = 32;
const MAX_QUESTION_BYTES = 65_536;
const MAX_PAGE_CHARACTERS = 400_000;
const MAX_PICTURE_BYTES = 5_000_000;

/** No SVG: it can hold script, and pictures whose pixels nobody has counted. */
const PICTURE_TYPE = /^image\/(jpe?g|png|gif|webp|avif|bmp|x-icon|vnd\.microsoft\.icon)(?=\s*(;|$))/i;
/** These say that this machine is off the network, and nothing about the page. */
const OFFLINE_CODES = ["EAI_AGAIN", "ENETUNREACH", "ENETDOWN"];

const PAGE: Wanted = {
  accept: "text/html,application/xhtml+xml",
  reads: (type, length) => /^$|html|xml/i.test(type) && length <= 2_000_000,
  maxBytes: 1_200_000,
};

const PICTURE: Wanted = {
  accept: "image/webp,image/png,image/jpeg,image/gif",
  reads: (type, length) => PICTURE_TYPE.test(type) && length <= MAX_PICTURE_BYTES,
  maxBytes: MAX_PICTURE_BYTES + 1,
};

const HEADERS = {
  "Content-Security-Policy": "default-src 'none'; sandbox",
  "X-Content-Type-Options": "nosniff",
  "Cross-Origin-Resource-Policy": "same-origin",
  "Cache-Control": "no-store",
};

interface Reply {
  status: number;
  headers?: OutgoingHttpHeaders;
  body?: string | Buffer;
}

/** "failed": refused, unreachable, broken or too slow. */
type Fetcher = (address: string, wanted: Wanted) => Promise<Fetched | "failed" | "offline">;

async function askedAddress(request: IncomingMessage): Promise<string | null> {
  if (!(Number(request.headers["content-length"]) <= MAX_QUESTION_BYTES)) return null;
  const { url } = JSON.parse(Buffer.concat(await request.toArray()).toString());
  return typeof url === "string" ? url : null;
}

/** Not by `TextDecoder`, which garbles windows-1252 in Node 20. */
function textOf({ body, type }: Fetched): string | null {
  if (!body) return null;
  const transportLayerEncodingLabel = /charset\s*=\s*["']?([\w.:-]+)/i.exec(type)?.[1];
  const sniffing = { transportLayerEncodingLabel, defaultEncoding: "UTF-8", maxBytes: 65_536 };
  try {
    return decodeBuffer(body, sniffing).slice(0, MAX_PAGE_CHARACTERS);
  } catch {
    // An encoding that browsers refuse too. That is the page's failing, not this server's.
    return null;
  }
}

/**
 * Browsers send this header only to secure addresses. So another site doesn't have it, even where it has turned its own
 * name to this server's address.
 */
const comesFromApp = ({ headers }: IncomingMessage) => headers["sec-fetch-site"] === "same-origin";

async function answerPage(request: IncomingMessage, fetch: Fetcher): Promise<Reply> {
  if (request.method !== "POST") return { status: 405, headers: { Allow: "POST" } };
  // A page of another site can send neither without a preflight request, which is never allowed.
  const { "content-type": type, [CALLER_HEADER]: caller } = request.headers;
  if (type !== "application/json" || !caller || !comesFromApp(request)) return { status: 403 };
  const address = await askedAddress(request);
  if (address === null) return { status: 400 };
  const page = await fetch(address, PAGE);
  const answer: PageAnswer =
    typeof page === "string"
      ? { failure: page }
      : { status: page.status, type: page.type, url: page.url, text: textOf(page) };
  return { status: 200, headers: { "Content-Type": "application/json" }, body: JSON.stringify(answer) };
}

const keptFor = (hours: number) => ({ "Cache-Control": `private, max-age=${hours * 3600}` });

async function answerPicture(request: IncomingMessage, fetch: Fetcher): Promise<Reply> {
  if (request.method !== "GET") return { status: 405, headers: { Allow: "GET" } };
  if (!comesFromApp(request)) return { status: 403 };
  const address = new URL(`http://host${request.url}`).searchParams.get("url");
  if (!address) return { status: 400 };
  const picture = await fetch(address, PICTURE);
  if (typeof picture === "string") return { status: 204 };
  const { body, type } = picture;
  if (!body || body.length > MAX_PICTURE_BYTES) return { status: 204, headers: keptFor(6) };
  const headers = { "Content-Type": PICTURE_TYPE.exec(type)?.[0].toLowerCase(), ...keptFor(14 * 24) };
  return { status: 200, headers, body };
}

/**
 * The routes by which the outside reaches the app, as a middleware: pages and pictures for link previews,
 * and a share that no service worker caught. Nothing here is logged.
 */
export function createOutsideRoutes(network: Network = systemNetwork, deadlineMs = DEADLINE_MS) {
  const inTurn = createTurns(FETCHES_AT_ONCE, MAX_WAITING);

  function fetcherFor(response: ServerResponse): Fetcher {
    const ending = new AbortController();
    response.on("close", () => ending.abort());
    return (address, wanted) =>
      inTurn(async () => {
        const deadline = setTimeout(() => ending.abort(), deadlineMs);
        try {
          return await fetchPublic(address, wanted, network, ending.signal);
        } catch (error) {
          return OFFLINE_CODES.includes((error as NodeJS.ErrnoException).code ?? "") ? "offline" : "failed";
        } finally {
          clearTimeout(deadline);
        }
      });
  }

  function route(request: IncomingMessage, response: ServerResponse): Promise<Reply> | null {
    const path = request.url?.split("?")[0];
    if (path === PAGE_PATH) return answerPage(request, fetcherFor(response));
    if (path === PICTURE_PATH) return answerPicture(request, fetcherFor(response));
    if (path !== SHARE_PATH || request.method !== "POST") return null;
    return Promise.resolve({ status: 303, headers: { Location: "/" } });
  }

  return (request: IncomingMessage, response: ServerResponse, next: () => void): void => {
    const reply = route(request, response);
    if (!reply) return void next();
    void reply
      .catch((error): Reply => ({ status: error instanceof BusyError ? 429 : 400 }))
      .then(({ status, headers, body }) => response.writeHead(status, { ...HEADERS, ...headers }).end(body));
  };
}
