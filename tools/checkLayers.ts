/*
 * Prints each wrong import found under `src`, and exits with 1 if there are any.
 */
import { wrongImports } from "./layers.ts";

const findings = wrongImports("src");
for (const finding of findings) console.error(finding);
if (findings.length > 0) process.exit(1);
