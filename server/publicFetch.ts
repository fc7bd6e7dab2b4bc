import { lookup } from "node:dns/promises";
import { request as httpRequest, type IncomingMessage } from "node:http";
import { request as httpsRequest } from "node:https";
import { isIP, type LookupFunction } from "node:net";
import { networkInterfaces } from "node:os";
import { pipeline, type Readable, type Transform } from "node:stream";
import { createBrotliDecompress, createUnzip } from "node:zlib";
import ipaddr from "ipaddr.js";
import { isPrivateHost } from "../src/domain/webAddresses.ts";

const MAX_REDIRECTS = 5;
const REDIRECT_STATUSES = [301, 302, 303, 307, 308];
const USER_AGENT = "Mozilla/5.0 (compatible; OrvellineLinkPreview/1.0)";
const GLOBAL_IPV6 = ipaddr.parseCIDR("2000::/3");
const UNPACKERS = new Map<string, () => Transform>([
  ["gzip", createUnzip],
  ["deflate", createUnzip],
  ["br", createBrotliDecompress],
]);

interface Destination {
  addresses: string[];
  port: number;
}

/** The outside world. Tests hand in their own; the check between the two steps runs all the same. */
export interface Network {
  resolve(host: string): Promise<string[]>;
  /** Where the connection goes, for a destination that has passed the check. */
  dial(destination: Destination): Destination;
}

export const systemNetwork: Network = {
  resolve: async (host) => (await lookup(host, { all: true })).map(({ address }) => address),
  dial: (destination) => destination,
};

class RefusedError extends Error {
  override name = "RefusedError";
}

/**
 * Whether it lies in a network of this machine. There are the machine itself and devices of the same house, and a
 * firewall hides them from everybody else, also where their addresses are public.
 */
function isNearby(address: ipaddr.IPv4 | ipaddr.IPv6): boolean {
  return Object.values(networkInterfaces())
    .flat()
    .some((own) => {
      if (!own) return false;
      const base = ipaddr.parse(own.address);
      // An address given by DHCP tells nothing of its network in IPv6, where each network has 64 bits. A length of
      // zero is a wrong setting: it would refuse the whole web.
      const length = Math.min(Number(own.cidr?.split("/")[1]) || 128, base.kind() === "ipv6" ? 64 : 32);
      return base.kind() === address.kind() && address.match(base, length);
    });
}

function isPublicAddress(text: string): boolean {
  const address = ipaddr.parse(text);
  if (address.range() !== "unicast") return false;
  if (address.kind() === "ipv6" && !address.match(GLOBAL_IPV6)) return false;
  return !isNearby(address);
}

/** A look-up can't be cancelled, only left behind. */
function unlessAborted<Result>(work: Promise<Result>, signal: AbortSignal): Promise<Result> {
  return new Promise((resolve, reject) => {
    signal.addEventListener("abort", () => reject(signal.reason), { once: true });
    work.then(resolve, reject);
  });
}

/** `URL` has already turned every spelling of an IPv4 address into the dotted one. */
async function checkedDestination(url: URL, network: Network, signal: AbortSignal): Promise<Destination> {
  signal.throwIfAborted();
  const host = url.hostname;
  if (!/^https?:$/.test(url.protocol) || url.username || url.password) throw new RefusedError();
  if (isPrivateHost(host.replace(/\.$/, ""))) throw new RefusedError();
  const addresses = isIP(host) ? [host] : await unlessAborted(network.resolve(host), signal);
  if (addresses.length === 0 || !addresses.every(isPublicAddress)) throw new RefusedError();
  return { addresses, port: Number(url.port) || (url.protocol === "https:" ? 443 : 80) };
}

/** Answers with the addresses that were checked: asked again, the name might lead elsewhere. */
function pinnedLookup(addresses: string[]): LookupFunction {
  const entries = addresses.map((address) => ({ address, family: isIP(address) }));
  const [first] = entries as [(typeof entries)[number]];
  return (_host, options, answer) =>
    // Answered at once, a connection that fails at once would do so before anybody listens.
    setImmediate(() => (options.all ? answer(null, entries) : answer(null, first.address, first.family)));
}

function get(url: URL, { addresses, port }: Destination, accept: string, signal: AbortSignal) {
  return new Promise<IncomingMessage>((resolve, reject) => {
    (url.protocol === "https:" ? httpsRequest : httpRequest)({
      hostname: isIP(url.hostname) ? addresses[0] : url.hostname,
      port,
      path: url.pathname + url.search,
      headers: { Host: url.host, Accept: accept, "Accept-Encoding": "gzip, br", "User-Agent": USER_AGENT },
      agent: false,
      lookup: pinnedLookup(addresses),
      signal,
    })
      .on("response", resolve)
      .on("error", reject)
      // An answer of "101" gives neither a response nor an error.
      .on("close", () => reject(new RefusedError()))
      .end();
  });
}

async function readBody(response: IncomingMessage, maxBytes: number, signal: AbortSignal): Promise<Buffer> {
  const unpacker = UNPACKERS.get(response.headers["content-encoding"]?.trim().toLowerCase() ?? "")?.();
  // A failure of either stream reaches the loop below.
  const stream: Readable = unpacker ? pipeline(response, unpacker, () => {}) : response;
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of stream) {
    chunks.push(chunk);
    size += chunk.length;
    if (size >= maxBytes) break;
  }
  // A body without a length seems to end well when its connection is cut.
  signal.throwIfAborted();
  return Buffer.concat(chunks, Math.min(size, maxBytes));
}

export interface Wanted {
  accept: string;
  /** Whether a successful answer with this type and declared length is worth reading. */
  reads(type: string, length: number): boolean;
  /** Reading stops at so many unpacked bytes. */
  maxBytes: number;
}

export interface Fetched {
  status: number;
  type: string;
  /** The address after all redirects. */
  url: string;
  /** Null when it wasn't read. */
  body: Buffer | null;
}

/** One GET on the public web, without cookies. Rejects when any hop leads elsewhere, fails or is aborted. */
export async function fetchPublic(
  address: string,
  wanted: Wanted,
  network: Network,
  signal: AbortSignal,
): Promise<Fetched> {
  let url = new URL(address);
  for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
    const destination = network.dial(await checkedDestination(url, network, signal));
    const response = await get(url, destination, wanted.accept, signal);
    try {
      const { statusCode: status = 0, headers } = response;
      if (REDIRECT_STATUSES.includes(status) && headers.location) {
        // Node reads a header as Latin-1, browsers read this one as UTF-8.
        url = new URL(Buffer.from(headers.location, "latin1").toString(), url);
        continue;
      }
      const type = headers["content-type"] ?? "";
      const reads =
        status >= 200 && status < 300 && wanted.reads(type, Number(headers["content-length"]) || 0);
      const body = reads ? await readBody(response, wanted.maxBytes, signal) : null;
      return { status, type, url: url.href, body };
    } finally {
      response.destroy();
    }
  }
  throw new RefusedError();
}
