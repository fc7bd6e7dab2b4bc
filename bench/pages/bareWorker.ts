/*
 * Opens the notebook's file in the pool, runs the query it is sent and posts back the rows, or the
 * error as an ordinary message. The engine starts to load before the query arrives.
 */
import { loadEngine } from "@/database/filePool";

const engine = loadEngine();

self.onmessage = async ({ data: sql }: MessageEvent<string>) => {
  try {
    const options = { directory: "SQLite", preserveOnInitFailure: true };
    const pool = await (await engine).installOpfsSAHPoolVfs(options);
    const db = new pool.OpfsSAHPoolDb("/orvelline.db");
    db.exec("PRAGMA locking_mode = exclusive");
    self.postMessage(db.selectObjects(sql));
  } catch (error) {
    self.postMessage(error);
  }
};
