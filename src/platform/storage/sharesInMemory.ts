import { SHARE_PATH } from "../serverPaths";
import { systemTimers } from "../timers";
import { type PostedShare, stillWaiting } from "./postedShare";

const REQUEST = "fetch shares";
/** Within the time that Chromium gives a service worker for its work. */
const KEPT_MS = 280_000;
/** A worker that is older than the page doesn't know the request. */
const ANSWER_LIMIT_MS = 3000;

/**
 * The service worker's side: shares that can't go to the disk wait here until a page fetches them, which can find out
 * whether there is room.
 */
export function holdShares(worker: EventTarget) {
  let held: { share: PostedShare; release(): void }[] = [];
  worker.addEventListener("message", (event) => {
    const { data, ports } = event as MessageEvent;
    if (data !== REQUEST) return;
    ports[0]?.postMessage(held.map(({ share }) => share));
    for (const { release } of held) release();
    held = [];
  });
  return {
    /** Settles once the worker may end. */
    hold: (share: PostedShare): Promise<void> =>
      new Promise((release) => {
        const waiting = [...held, { share, release }];
        const kept = stillWaiting(waiting.map((each) => each.share));
        held = waiting.filter((each) => kept.includes(each.share));
        systemTimers.after(KEPT_MS, release);
      }),
  };
}

/** Whether the service worker has just sent this page here with a share. */
export const isStartedByShare = (): boolean => location.pathname === SHARE_PATH;

/** The page's side. `receive` gets each share that has come since the last call, perhaps after the promise settled. */
export async function fetchShares(receive: (share: PostedShare) => void): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration().catch(() => undefined);
  const worker = registration?.active;
  if (!worker) return;
  await new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = ({ data }: MessageEvent<PostedShare[]>) => {
      data.forEach(receive);
      port1.close();
      resolve();
    };
    worker.postMessage(REQUEST, [port2]);
    systemTimers.after(ANSWER_LIMIT_MS, resolve);
  });
}
