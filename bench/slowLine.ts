import { once } from "node:events";
import { createServer, get } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout as sleep } from "node:timers/promises";

// What Chrome's developer tools call "Slow 4G". Their own brake doesn't reach the app's workers.
const LATENCY_MS = 562;
const BYTES_PER_MS = 175;
const PACKET_BYTES = 7000;

export interface SlowLine {
  origin: string;
  /** How often anything has been asked for. */
  requests(): number;
  stop(): void;
}

/** The same server as over a phone's line: each request waits for a while, and all answers share the line's width. */
export async function slowLineTo(origin: string): Promise<SlowLine> {
  let requests = 0;
  let freeAt = 0;
  async function carry(packet: Buffer): Promise<Buffer> {
    freeAt = Math.max(freeAt, performance.now()) + packet.length / BYTES_PER_MS;
    await sleep(freeAt - performance.now());
    return packet;
  }

  const line = createServer(async ({ url = "", headers }, response) => {
    requests += 1;
    await sleep(LATENCY_MS);
    get(origin + url, { headers }, async (answer) => {
      response.writeHead(answer.statusCode ?? 502, answer.headers);
      for await (const part of answer) {
        for (let at = 0; at < part.length; at += PACKET_BYTES)
          response.write(await carry(part.subarray(at, at + PACKET_BYTES)));
      }
      response.end();
      // The app goes on loading while its server ends.
    }).on("error", () => response.destroy());
  }).listen(0, "127.0.0.1");
  await once(line, "listening");
  return {
    origin: `http://127.0.0.1:${(line.address() as AddressInfo).port}`,
    requests: () => requests,
    stop: () => void line.close().closeAllConnections(),
  };
}
