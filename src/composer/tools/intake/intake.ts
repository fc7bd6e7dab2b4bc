import { createGeneration, type IsCurrent } from "@/lib/generation";
import { createStore } from "@/lib/store";
import {
  type ImportCandidate,
  type ImportErrorCode,
  type ImportOutcome,
  type StoredOutcome,
  storedBy,
} from "@/media/import/importOutcome";
import { isCodeUnavailable } from "@/platform/lazyCode";

export type ImportFeedback =
  "copying" | "ready" | "duplicate" | "interrupted" | "disk_full" | ImportErrorCode | null;

export interface IntakeState {
  running: boolean;
  recovering: boolean;
  feedback: ImportFeedback;
  /** Which of several chosen files the feedback is about. */
  fileName?: string;
  /** How many operations have come to an end. */
  completed: number;
}

export interface ImportAdapter {
  recover(): Promise<{ interrupted: boolean; result?: ImportOutcome }>;
}

export type ImportOperation<Adapter> = (
  adapter: Adapter,
  isCurrent: IsCurrent,
  onCopying: () => void,
) => Promise<ImportOutcome>;

interface IntakeServices<Adapter> {
  /** The importing code stands outside the first script. */
  loadAdapter(): Promise<Adapter>;
  /** Runs the task once the screen is calm. Returns a function that cancels it. */
  defer(task: () => void): () => void;
  /** Takes what was stored. The intake stays busy until it is done. */
  receive(outcome: StoredOutcome): Promise<void>;
  /** Takes what was stored after the person had moved on. Never rejects. */
  abandon(candidates: ImportCandidate[]): Promise<void>;
}

/**
 * The first recovery serves until the page ends, because nothing else cuts an import short. One for each
 * conversation and focus would list all attachments anew, and keep the tools disabled meanwhile.
 */
const recoveries = new WeakMap<ImportAdapter, Promise<null>>();

function feedbackOf(outcome: ImportOutcome | undefined): ImportFeedback {
  if (outcome?.status === "error") return outcome.diskFull ? "disk_full" : outcome.code;
  return outcome?.status === "ready" || outcome?.status === "duplicate" ? outcome.status : null;
}

/** Admits one import at a time for a screen, and drops the answer of one that the person has moved on from. */
export function createIntake<Adapter extends ImportAdapter>(services: IntakeServices<Adapter>) {
  const state = createStore<IntakeState>({ running: false, recovering: true, feedback: null, completed: 0 });
  const operations = createGeneration();
  let adapter: Adapter | null = null;
  let eligible = false;

  const update = (patch: Partial<IntakeState>) => state.set({ ...state.getSnapshot(), ...patch });
  const dismiss = () => update({ feedback: null, fileName: undefined });

  async function recoverOnce(): Promise<ImportFeedback> {
    adapter ??= await services.loadAdapter();
    const earlier = recoveries.get(adapter);
    if (earlier) return earlier;
    const recovery = adapter.recover();
    const noFeedback = () => null;
    recoveries.set(adapter, recovery.then(noFeedback, noFeedback));
    const { interrupted, result } = await recovery;
    return feedbackOf(result) ?? (interrupted ? "interrupted" : null);
  }

  /** A picker opens only inside the tap, so nothing is awaited when the adapter is there, as after a recovery. */
  async function perform(operation: ImportOperation<Adapter>, isCurrent: IsCurrent) {
    adapter ??= await services.loadAdapter();
    return operation(adapter, isCurrent, () => isCurrent() && update({ feedback: "copying" }));
  }

  return {
    state,
    dismiss,

    setEligible(next: boolean) {
      if (eligible && !next) {
        operations.cancel();
        dismiss();
      }
      eligible = next;
    },

    /** Begins a scope by clearing up after imports that were cut short. Returns a function that ends it. */
    enterScope(available: boolean): () => void {
      let ended = false;
      update({ feedback: null, recovering: available, completed: 0 });
      const cancelStart = services.defer(async () => {
        if (!available) return;
        // Code that didn't arrive has found nothing amiss, and the next import loads it anew.
        const feedback = await recoverOnce().catch((error) =>
          isCodeUnavailable(error) ? null : ("recovery_failed" as const),
        );
        if (!ended) update({ feedback, recovering: false });
      });
      return () => {
        ended = true;
        cancelStart();
        operations.cancel();
      };
    },

    /** Answers nothing when it was refused, or when its answer came too late. */
    async run(operation: ImportOperation<Adapter>): Promise<ImportOutcome | undefined> {
      const { running, recovering } = state.getSnapshot();
      if (running || recovering || !eligible) return;
      const isCurrent = operations.next();
      update({ running: true, feedback: null, fileName: undefined });
      try {
        const outcome = await perform(operation, isCurrent).catch(
          (): ImportOutcome => ({ status: "error", code: "provider_unavailable" }),
        );
        if (isCurrent() && "candidate" in outcome) await services.receive(outcome);
        else await services.abandon(storedBy(outcome));
        if (!isCurrent()) return;
        const counts = outcome.status !== "busy" && outcome.status !== "stale";
        update({
          feedback: feedbackOf(outcome),
          fileName: outcome.status === "error" ? outcome.fileName : undefined,
          completed: state.getSnapshot().completed + Number(counts),
        });
        return outcome;
      } finally {
        update({ running: false });
      }
    },
  };
}
