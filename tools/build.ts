/*
 * Runs `ensureBuilt` for the build kind given as the first argument.
 */
import { type BuildKind, ensureBuilt } from "./builds.ts";

await ensureBuilt(process.argv[2] as BuildKind);
