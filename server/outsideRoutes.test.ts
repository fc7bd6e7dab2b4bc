import { once } from "node:events";
import { createServer, type RequestListener, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { gzipSync } from "node:zlib";
import { expect, it, onTestFinished, vi } from "vitest";
import { createOutsideRoutes } from "./outsideRoutes.ts";

/**
 * `vi.mock` is moved above the imports, so what its factory uses must be hoisted too. The list is
 * built anew at each call, so a test can change `cidr` after the routes are loaded.
 */
const own = vi.hoisted(() => ({ cidr: "10.0.0.1/8" }));
vi.mock("node:os", () => ({
  networkInterfaces: () => ({ eth0: [{ address: own.cidr.split("/")[0], cidr: own.cidr }] }),
}));

const PUBLIC = "93.184.216.34";
const HTML = { "Content-Type": "text/html" };
const FAILED = { failure: "failed" };
/**
 * Meets the page route's demands for a type and a header of its own, but lacks `Sec-Fetch-Site`,
 * so it gets 403 until `CALLER` adds that.
 */
const FOREIGN = { "Content-Type": "application/json", "X-Orvelline": "page" };
const CALLER = { ...FOREIGN, "Sec-Fetch-Site": "same-origin" };

async function listen(listener: RequestListener) {
  const server = createServer(listener).listen(0, "127.0.0.1");
  const counted = { connections: 0, port: 0 };
  server.on("connection", () => counted.connections++);
  // `close` alone would wait for open connections, and some tests leave answers unfinished.
  onTestFinished(() => void server.close().closeAllConnections());
  await once(server, "listening");
  counted.port = (server.address() as AddressInfo).port;
  return counted;
}

/** The routes before a web of one site. Whatever else passes the check is really dialled: there the trap waits. */
async function start(site: RequestListener, deadlineMs = 60_000) {
  const [web, trap] = await Promise.all([listen(site), listen((_, response) => response.end())]);
  let changes = 0;
  const names: Record<string, () => string[]> = {
    "private.test": () => ["127.0.0.1"],
    "mixed.test": () => [PUBLIC, "127.0.0.1"],
    "ipv6.test": () => ["2606:4700::2"],
    "mapped.test": () => ["::ffff:127.0.0.1"],
    "changing.test": () => [changes++ === 0 ? PUBLIC : "127.0.0.1"],
    "offline.test": () => {
      throw Object.assign(new Error(), { code: "EAI_AGAIN" });
    },
  };
  const routes = createOutsideRoutes(
    {
      resolve: async (host) => names[host]?.() ?? [PUBLIC],
      // Runs after the check. Only a destination whose sole address is `PUBLIC` reaches the site;
      // the port that was asked for is dropped.
      dial: (to) =>
        to.addresses.join() === PUBLIC
          ? { addresses: ["127.0.0.1"], port: web.port }
          : { addresses: ["127.0.0.1"], port: trap.port },
    },
    deadlineMs,
  );
  const { port } = await listen((request, response) =>
    routes(request, response, () => response.writeHead(404).end()),
  );
  const origin = `http://127.0.0.1:${port}`;
  const ask = (url: string, headers: Record<string, string> = CALLER) =>
    fetch(`${origin}/api/page`, { method: "POST", headers, body: JSON.stringify({ url }) });
  const picture = (url: string, site = "same-origin") =>
    fetch(`${origin}/api/picture?${new URLSearchParams({ url })}`, { headers: { "Sec-Fetch-Site": site } });
  return { web, trap, origin, ask, picture, page: async (url: string) => (await ask(url)).json() };
}

const redirecting: RequestListener = (request, response) =>
  response.writeHead(302, { Location: decodeURIComponent(request.url?.slice(1) ?? "") }).end();

it("connects to nothing private, however it is spelled or reached", async () => {
  const { page, picture, trap } = await start(redirecting);
  const hosts = ["127.0.0.1", "2130706433", "0x7f000001", "127.1", "127.0.0.1.", "0", "localhost.", "[::1]"];
  const more = ["100.64.0.1", "224.0.0.1", "private.test", "mixed.test", "mapped.test", "user@site.test"];
  const addresses = [...hosts, ...more].map((host) => `http://${host}:${trap.port}/`);
  for (const address of [...addresses, "file:///etc/passwd"]) {
    expect(await page(address), address).toEqual(FAILED);
    expect(await page(`http://site.test/${encodeURIComponent(address)}`), address).toEqual(FAILED);
    expect((await picture(address)).status, address).toBe(204);
  }
  expect(await page(`http://changing.test:${trap.port}/again`)).toEqual(FAILED);
  // The same answer could come from a connection that was made and then broke; only the count
  // rules that out.
  expect(trap.connections).toBe(0);
});

it.each([
  ["93.184.216.1/24", "site.test", undefined],
  ["93.184.217.1/24", "site.test", 200],
  ["93.184.216.34/32", "site.test", undefined],
  ["10.0.0.1/0", "site.test", 200],
  ["2606:4700::1/64", "site.test", 200],
  ["2606:4700::1/128", "ipv6.test", undefined],
  ["2606:4700:0:1::1/64", "ipv6.test", 200],
])("from %s, the answer of %s has the status %s", async (cidr, host, status) => {
  own.cidr = cidr;
  const { page } = await start((_, response) => response.end());
  onTestFinished(() => {
    own.cidr = "10.0.0.1/8";
  });
  expect((await page(`http://${host}/`)).status).toBe(status);
});

it("follows five redirects without cookies, and names the final address", async () => {
  const { page } = await start(({ url = "", headers }, response) => {
    const left = Number(url.slice(1));
    // `/5` leads by way of `/4` to `/1` and then to the other host: five redirects. `/6` needs a
    // sixth and fails. The path's UTF-8 bytes go out as Latin-1, as Node writes headers.
    const Location = left > 1 ? `/${left - 1}` : Buffer.from("//other.test/é").toString("latin1");
    if (left) response.writeHead(301, { Location, "Set-Cookie": "a=b" }).end();
    else response.writeHead(200, HTML).end(`${headers.host} ${headers.cookie}`);
  });
  const text = "other.test undefined";
  expect(await page("http://site.test/5")).toEqual({
    status: 200,
    type: "text/html",
    url: "http://other.test/%C3%A9",
    text,
  });
  expect(await page("http://site.test/6")).toEqual(FAILED);
  expect(await page("http://offline.test/")).toEqual({ failure: "offline" });
});

// Each character stands for one byte. The last three give null although the site answered: an
// encoding that can't be decoded, a type that isn't read, and a declared length one above
// 2,000,000.
it.each([
  ["text/html; charset=Shift_JIS", "\x93\xfa\x96\x7b", "日本"],
  ["text/html", '<meta charset="windows-1251">\xcc\xe8\xf0', '<meta charset="windows-1251">Мир'],
  ["text/html; charset=windows-1252", "\x93a\x94", "“a”"],
  ["", "\xc3\xa9", "é"],
  ["text/html; charset=iso-2022-kr", "a", null],
  ["application/json", "{}", null],
  ["text/html", "a".repeat(2_000_001), null],
])("reads a page of type %j", async (type, bytes, text) => {
  const headers = { "Content-Type": type, "Content-Length": bytes.length };
  const { page } = await start((_, response) => response.writeHead(200, headers).end(bytes, "latin1"));
  expect((await page("http://site.test/")).text).toBe(text);
});

it("stops reading an endless body and a bomb, and hangs up", async () => {
  // 4000 gzip members in a row unpack to 4,000,000,000 bytes. Reading stops once 1,200,000 have
  // come out, and the text is cut to 400,000 characters.
  const bomb = Buffer.concat(Array(4000).fill(gzipSync(Buffer.alloc(1_000_000, "a"))));
  let open = 0;
  const { page } = await start(({ url }, response) => {
    open += 1;
    response.on("close", () => open--);
    if (url === "/bomb") return response.writeHead(200, { "Content-Encoding": "gzip" }).write(bomb);
    const pour = () => response.write("a".repeat(100_000));
    response.on("drain", pour);
    return pour();
  });
  for (const path of ["endless", "bomb"])
    expect((await page(`http://site.test/${path}`)).text).toHaveLength(400_000);
  await expect.poll(() => open, { timeout: 60_000 }).toBe(0);
});

it.each<[string, (response: ServerResponse) => unknown]>([
  ["says nothing", () => {}],
  ["stops halfway", (response) => response.write("<title>")],
  [
    "switches protocols",
    (response) => response.writeHead(101, { Upgrade: "x", Connection: "upgrade" }).end(),
  ],
])("gives up on a site that %s", async (_, answer) => {
  // The silent and the half-finished site are given up at 200 ms. What had arrived by then is
  // thrown away, not shown as a short page.
  const { page } = await start((_request, response) => answer(response), 200);
  expect(await page("http://site.test/")).toEqual(FAILED);
});

it("fetches a few at a time, and refuses when too many wait", async () => {
  const held: ServerResponse[] = [];
  let holding = true;
  const { ask } = await start((_, response) => (holding ? held.push(response) : response.end()));
  // 4 are fetched, 32 wait and one is refused. While the site holds its answers, only the refused
  // one can settle, so it wins the race.
  const asked = Array.from({ length: 37 }, () => ask("http://site.test/"));
  expect((await Promise.race(asked)).status).toBe(429);
  await expect.poll(() => held.length, { timeout: 60_000 }).toBe(4);
  // Must come before the held answers end, as that lets waiting fetches start, and they would be
  // held as well.
  holding = false;
  for (const response of held) response.end();
  expect((await Promise.all(asked)).filter(({ ok }) => ok)).toHaveLength(36);
});

it("hands out only pictures of a bounded size, which can't act as a page", async () => {
  const { picture } = await start(({ url = "" }, response) => {
    const [type = "", size] = url.slice(1).split("?");
    // No length is declared, so 5,000,001 bytes are noticed only by counting them while reading.
    response.writeHead(200, { "Content-Type": type }).write(Buffer.alloc(Number(size)));
    response.end();
  });
  const { status, headers } = await picture("http://site.test/image/png?5000000");
  expect([status, headers.get("content-type"), headers.get("x-content-type-options")]).toEqual([
    200,
    "image/png",
    "nosniff",
  ]);
  expect(headers.get("content-security-policy")).toContain("sandbox");
  for (const path of ["image/png?5000001", "image/svg+xml?9", "text/html?9"]) {
    expect((await picture(`http://site.test/${path}`)).status, path).toBe(204);
  }
});

it("serves no foreign page, and sends a share that it gets to the home", async () => {
  const { ask, picture, origin, web } = await start(redirecting);
  const foreign = [
    // From a name that was turned to this server's address.
    ask("http://site.test/", FOREIGN),
    ask("http://site.test/", { ...CALLER, "X-Orvelline": "" }),
    ask("http://site.test/", { ...CALLER, "Content-Type": "text/plain" }),
    picture("http://site.test/", "cross-site"),
  ];
  expect((await Promise.all(foreign)).map(({ status }) => status)).toEqual([403, 403, 403, 403]);
  expect(web.connections).toBe(0);
  // Followed, the redirect would end at the 404 for `/` and hide the 303.
  const shared = await fetch(`${origin}/share`, { method: "POST", body: "text=a", redirect: "manual" });
  expect([shared.status, shared.headers.get("location")]).toEqual([303, "/"]);
});
