/** Waits for the Web Lock and keeps it until the returned function is called or this page or worker ends. */
export function holdLock(name: string): Promise<() => void> {
  return new Promise((granted, refused) => {
    navigator.locks.request(name, () => new Promise<void>((release) => granted(release))).catch(refused);
  });
}

/** Held by the data worker for its whole life: whoever is granted it knows that the worker before is gone. */
export const DATA_WORKER_LOCK = "orvelline.data-worker";
