import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { createAppServer } from "../server/staticFiles.ts";

export interface ServedApp {
  origin: string;
  port: number;
  stop(): Promise<void>;
}

/** The product's own server over a folder, on a free port unless one is named. */
export async function serve(root: string, port = 0): Promise<ServedApp> {
  const server = createAppServer(root).listen(port, "127.0.0.1");
  await once(server, "listening");
  const address = server.address() as AddressInfo;
  return {
    origin: `http://127.0.0.1:${address.port}`,
    port: address.port,
    stop() {
      server.closeAllConnections();
      return new Promise((resolve) => server.close(() => resolve()));
    },
  };
}
