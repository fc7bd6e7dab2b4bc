import { createSignal, listen, together } from "@/lib/listen";

export type FailureCode = "worker_call_failed" | "unhandled_rejection";

const failedCalls = createSignal<Error>();
const told = new WeakSet<object>();

/** For the place where calls cross to a worker: this one failed in a way that its caller doesn't know. */
export function noteFailedCall(error: Error): void {
  told.add(error);
  failedCalls.emit(error);
}

/** Hears each unexpected failure once, whatever its caller makes of it. Returns a function that stops listening. */
export function onUnexpectedFailure(listener: (code: FailureCode, error: unknown) => void): () => void {
  return together(
    failedCalls.subscribe((error) => listener("worker_call_failed", error)),
    listen<PromiseRejectionEvent>(globalThis.self, "unhandledrejection", ({ reason }) => {
      if (!told.has(reason)) listener("unhandled_rejection", reason);
    }),
  );
}
