// Puts the chosen database file in the place of the notebook.
const worker = new Worker(new URL("./poolWorker.ts", import.meta.url), { type: "module" });
const input = document.querySelector("input") as HTMLInputElement;
input.onchange = () => worker.postMessage(input.files?.[0]);
worker.onmessage = ({ data }) => document.querySelector("output")?.append(data);

export {};
