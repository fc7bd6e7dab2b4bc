/*
 * Has both builds ready, one after the other, before it resolves.
 */
import { ensureBuilt } from "../../tools/builds.ts";

export default async function buildOnce(): Promise<void> {
  await ensureBuilt("release");
  await ensureBuilt("instrumented");
}
