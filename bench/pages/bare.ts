// The baseline of a start: an empty page that opens the notebook's file and runs the query in its address.

declare global {
  /** When the rows arrived, in milliseconds since the navigation began. */
  var bareAnswerAt: Promise<number>;
}

const worker = new Worker(new URL("./bareWorker.ts", import.meta.url), { type: "module" });
worker.postMessage(new URLSearchParams(location.search).get("sql"));
globalThis.bareAnswerAt = new Promise((resolve, reject) => {
  worker.onmessage = ({ data }) => (data instanceof Error ? reject(data) : resolve(performance.now()));
});

export {};
