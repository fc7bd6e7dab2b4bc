import { startApp } from "@/shell/boot/startApp";

// First of all, so that the worker compiles its engine while the page loads the rest.
const worker = new Worker(new URL("./worker.ts", import.meta.url), { type: "module" });

void startApp(worker, () => import("@/routes/_layout").then((layout) => layout.openFrame()));
