import type { Page, Worker as WorkerHandle } from "playwright-core";
import { expect } from "vitest";

export function dataWorkerOf(page: Page): WorkerHandle {
  const [worker] = page.workers();
  if (!worker) throw new Error("The page has no worker.");
  return worker;
}

/**
 * From now on nothing reaches the database, as with a page that ends before its worker has had its turn.
 * What was held goes on its way when another tab asks for the notebook.
 */
export function holdCommands(page: Page): Promise<void> {
  return page.evaluate(() => {
    const { postMessage } = Worker.prototype;
    const held: (() => void)[] = [];
    Worker.prototype.postMessage = function (this: Worker, call: unknown) {
      held.push(() => postMessage.call(this, call));
    };
    new BroadcastChannel("orvelline.owner").onmessage = () => {
      Worker.prototype.postMessage = postMessage;
      for (const post of held.splice(0)) post();
    };
  });
}

/** Returns once the press has changed a message in the database. The page gets no answer to it, nor any later one. */
export async function commitWithoutAnswer(page: Page, press: () => Promise<void>): Promise<void> {
  const worker = dataWorkerOf(page);
  const state = await worker.evaluateHandle(() => {
    const state = { committed: false };
    const post = self.postMessage.bind(self);
    self.postMessage = (reply: { payload?: { type?: string } }) => {
      if (reply.payload?.type?.startsWith("message.")) state.committed = true;
      if (!state.committed) post(reply);
    };
    return state;
  });
  await press();
  await expect.poll(() => state.evaluate(({ committed }) => committed)).toBe(true);
}
