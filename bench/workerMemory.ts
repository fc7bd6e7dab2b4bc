import type { Page } from "playwright-core";

/** The bytes that the page's worker holds after a collection: its heap and its WebAssembly memory. */
export async function workerMemory(page: Page): Promise<{ heap: number; webAssembly: number }> {
  const session = await page.context().newCDPSession(page);
  const { targetInfos } = await session.send("Target.getTargets");
  const { targetId } = targetInfos.find(({ type }) => type === "worker") as { targetId: string };
  // Playwright offers no session of a worker, so its messages travel inside the page's.
  const { sessionId } = await session.send("Target.attachToTarget", { targetId, flatten: false });
  let lastId = 0;
  const ask = <Answer>(method: string, params = {}) =>
    new Promise<Answer>((resolve) => {
      const id = ++lastId;
      session.on("Target.receivedMessageFromTarget", ({ message }) => {
        const reply = JSON.parse(message);
        if (reply.id === id) resolve(reply.result);
      });
      void session.send("Target.sendMessageToTarget", {
        sessionId,
        message: JSON.stringify({ id, method, params }),
      });
    });

  await ask("HeapProfiler.collectGarbage");
  const { usedSize } = await ask<{ usedSize: number }>("Runtime.getHeapUsage");
  const { result } = await ask<{ result: { value: number } }>("Runtime.evaluate", {
    expression: "engine.then((sqlite3) => sqlite3.wasm.heap8u().length)",
    awaitPromise: true,
  });
  await session.detach();
  return { heap: usedSize, webAssembly: result.value };
}
