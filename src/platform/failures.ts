import { createSignal, listen, together } from "@/lib/listen";

export type FailureCode = "worker_call_failed" | "unhandled_rejection";

/** Each call to a worker that failed with an error which its caller doesn't expect. */
export const failedCalls = createSignal<{ path: readonly string[]; error: Error }>();
const reported = new WeakSet<object>();

export function noteFailedCall(path: readonly string[], error: Error): void {
  reported.add(error);
  failedCalls.emit({ path, error });
}

/** Calls the listener once for each unexpected failure, even if caught. Returns a function that removes it. */
export function onUnexpectedFailure(listener: (code: FailureCode, error: unknown) => void): () => void {
  return together(
    failedCalls.subscribe(({ error }) => listener("worker_call_failed", error)),
    listen<PromiseRejectionEvent>(globalThis.self, "unhandledrejection", ({ reason }) => {
      if (!reported.has(reason)) listener("unhandled_rejection", reason);
    }),
  );
}
