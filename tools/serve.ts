/*
 * Starts the app's server on the loopback address and hands back where it listens and how to stop
 * it. Unless the caller passes a network of its own, each lookup or dial throws ENETUNREACH.
 */
import { once } from "node:events";
import type { AddressInfo } from "node:net";
import type { Network } from "../server/publicFetch.ts";
import { createAppServer } from "../server/staticFiles.ts";

export interface ServedApp {
  origin: string;
  port: number;
  stop(): Promise<void>;
}

function unreachable(): never {
  throw Object.assign(new Error("Tests stay off the network."), { code: "ENETUNREACH" });
}

const NO_NETWORK: Network = { resolve: unreachable, dial: unreachable };

/** The product's own server over a folder, on a free port unless one is named. */
export async function serve(root: string, port = 0, network = NO_NETWORK): Promise<ServedApp> {
  const server = createAppServer(root, network).listen(port, "127.0.0.1");
  await once(server, "listening");
  // Port 0 becomes a real number only once the server listens.
  const address = server.address() as AddressInfo;
  return {
    origin: `http://127.0.0.1:${address.port}`,
    port: address.port,
    stop() {
      // An open connection would hold back the callback of close().
      server.closeAllConnections();
      return new Promise((resolve) => server.close(() => resolve()));
    },
  };
}
