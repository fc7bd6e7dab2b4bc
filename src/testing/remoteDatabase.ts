import { openMemoryDriver } from "@/database/memory";
import { noopDiagnostics } from "@/domain";
import { createCaller, serveCalls } from "@/platform/worker/rpc";
import { connectDatabase } from "@/repositories/remote";
import { createDatabaseService } from "@/repositories/service";

/** The page's client over a database in memory, with a real port between them. */
export async function openRemoteDatabase(openDriver = () => openMemoryDriver()) {
  const { port1: page, port2: worker } = new MessageChannel();
  serveCalls(worker, { database: createDatabaseService(worker, openDriver) });
  const caller = createCaller(page);
  page.start();
  worker.start();
  return { caller, db: await connectDatabase(caller, "orvelline.db", noopDiagnostics) };
}
