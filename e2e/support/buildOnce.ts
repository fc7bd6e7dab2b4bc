import { ensureBuilt } from "../../tools/builds.ts";

export default function buildOnce(): void {
  ensureBuilt("release");
  ensureBuilt("instrumented");
}
