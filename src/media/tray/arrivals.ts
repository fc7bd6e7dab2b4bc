import { createSignal } from "@/lib/listen";
import { useStore } from "@/lib/useStore";
import type { Asset } from "@/repositories/client";
import { finishBeforeNewStart } from "@/shell/boot/unsentText";
import type { AssetSource } from "../files/assetPaths";
import type { ImportErrorCode } from "../import/importOutcome";
import { attachmentTray } from "./attachmentTray";
import { noteCopying } from "./copyingNote";

/** Why a chosen file isn't in the tray. */
export type ArrivalProblem = ImportErrorCode | "disk_full" | "no_room";

/** Its asset, the reason why there is none, or nothing because the person has let the file go. */
export type ArrivalOutcome = Asset | ArrivalProblem | null;

export interface ArrivingFile {
  name: string;
  source: AssetSource;
  /** Brings the file into the notebook. It may end early once the file isn't wanted any more. */
  store(isWanted: () => boolean): Promise<ArrivalOutcome>;
  /** Called in the same moment in which it comes into the tray. */
  onArrival?(): void;
}

/** A chosen file that is being copied, or waits for its turn. */
export interface Arrival extends Pick<ArrivingFile, "name" | "source"> {
  id: string;
  outcome: Promise<ArrivalOutcome>;
  /** Settles `outcome`, unless it is settled. */
  end(outcome: ArrivalOutcome): void;
}

type Arrivals = readonly Arrival[];

const NONE: Arrivals = [];

interface Queue {
  list: Arrivals;
  /** When the newest files are copied or let go, the last one at the end. */
  copies: readonly Promise<unknown>[];
  /** When all files so far have ended. One that is let go ends at once, and those before it may still be copied. */
  allEnded: Promise<unknown>;
}

/** One for each conversation that waits for files, so that a slow one holds up no other conversation. */
const queues = new Map<string, Queue>();
const changes = createSignal();
/** So many files are measured and copied side by side, because each step of one waits for an answer. */
const AT_ONCE = 3;

const newQueue = (): Queue => ({
  list: NONE,
  copies: Array(AT_ONCE).fill(Promise.resolve()),
  allEnded: Promise.resolve(),
});

const get = (conversationId: string): Arrivals => queues.get(conversationId)?.list ?? NONE;

function set(conversationId: string, queue: Queue, list: Arrivals): void {
  queue.list = list;
  if (list.length > 0) queues.set(conversationId, queue);
  else queues.delete(conversationId);
  noteCopying([...queues.values()].flatMap((waiting) => waiting.list.map(({ source }) => source)));
  changes.emit();
}

/** Nobody waits for a file that was let go, and the next one is copied at once. */
function letGo(conversationId: string, ...ids: string[]): void {
  const queue = queues.get(conversationId);
  const gone = get(conversationId).filter(({ id }) => ids.includes(id));
  if (!queue || gone.length === 0) return;
  const left = queue.list.filter((arrival) => !gone.includes(arrival));
  set(conversationId, queue, left);
  for (const { end } of gone) end(null);
}

function start(
  conversationId: string,
  queue: Queue,
  { name, source, store, onArrival }: ArrivingFile,
): Arrival {
  const id = crypto.randomUUID();
  const isWanted = () => get(conversationId).some((arrival) => arrival.id === id);

  const [earlier] = queue.copies;
  const previous = queue.allEnded;
  const copy = (async () => {
    await earlier;
    return isWanted() ? store(isWanted) : null;
  })();

  async function arrive(): Promise<ArrivalOutcome> {
    const stored = await copy;
    // The tray keeps the order of the choice.
    await previous;
    if (!isWanted()) return null;
    if (stored === null || typeof stored === "string") return stored;
    attachmentTray.add(conversationId, [{ ...stored, arrivalId: id }]);
    if (!attachmentTray.get(conversationId).some((item) => item.id === stored.id)) return "no_room";
    onArrival?.();
    end(stored);
    letGo(conversationId, id);
    return stored;
  }

  let end: Arrival["end"] = () => {};
  const outcome = new Promise<ArrivalOutcome>((resolve) => {
    end = resolve;
  });
  void arrive().then(end, () => end("copy_failed"));
  queue.copies = [...queue.copies.slice(1), Promise.race([copy.catch(() => {}), outcome])];
  queue.allEnded = previous.then(() => outcome);
  return { id, name, source, outcome, end };
}

/**
 * The files on their way into each conversation's tray. They belong to the notebook and not to a screen, so they
 * arrive whatever the person does meanwhile.
 */
export const arrivals = {
  get,

  /**
   * Copies the files in their order, and answers how each has ended. Those that fail keep their tile until all have
   * ended, when the caller can say why they go.
   */
  async bring(conversationId: string, files: readonly ArrivingFile[]): Promise<ArrivalOutcome[]> {
    const queue = queues.get(conversationId) ?? newQueue();
    const begun = files.map((file) => start(conversationId, queue, file));
    set(conversationId, queue, [...queue.list, ...begun]);
    const ended = Promise.all(begun.map(({ outcome }) => outcome));
    finishBeforeNewStart(ended);
    const outcomes = await ended;
    letGo(conversationId, ...begun.map(({ id }) => id));
    return outcomes;
  },

  letGo,
};

export function useArrivals(conversationId: string): Arrivals {
  return useStore({ subscribe: changes.subscribe, getSnapshot: () => get(conversationId) });
}
