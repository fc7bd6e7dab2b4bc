import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { onTestFinished } from "vitest";
import { createAppServer } from "../../server/staticFiles.ts";
import { BUILD_FOLDERS } from "../../tools/builds.ts";

/** The app's server behind a proxy. What `answer` doesn't answer itself, by "true", the server does. Gives the address. */
export async function serveBehindProxy(
  answer: (request: IncomingMessage, response: ServerResponse) => boolean | Promise<boolean>,
  folder = BUILD_FOLDERS.release,
): Promise<string> {
  const app = createAppServer(folder);
  const proxy = createServer(async (request, response) => {
    if (!(await answer(request, response))) app.emit("request", request, response);
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void proxy.close().closeAllConnections());
  await once(proxy, "listening");
  return `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`;
}
