import { type BuildKind, ensureBuilt } from "./builds.ts";

ensureBuilt(process.argv[2] as BuildKind);
