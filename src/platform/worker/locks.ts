/**
 * Waits for the Web Lock and keeps it until the returned function is called or this page or worker ends. The
 * signal ends only the waiting; the promise then rejects.
 */
export function holdLock(name: string, signal?: AbortSignal): Promise<() => void> {
  return new Promise((granted, refused) => {
    const hold = () => new Promise<void>((release) => granted(release));
    navigator.locks.request(name, signal ? { signal } : {}, hold).catch(refused);
  });
}

/** Held by the data worker for its whole life: whoever is granted it knows that the worker before is gone. */
export const DATA_WORKER_LOCK = "orvelline.data-worker";
