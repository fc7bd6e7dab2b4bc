import { createAnimatedValue } from "@/design/animation/animatedValue";
import { createStore } from "@/lib/store";
import type { SpatialEntry, SpatialNavigation } from "@/shell/SpatialNavigation";

interface ExpansionHost {
  spatial: Pick<SpatialNavigation, "begin" | "finish"> | null;
  /** Gets the token of the arrival, if one was begun. */
  onOpen(token: string | undefined): void;
  onFailure(): void;
}

/** The growth of a preview into its conversation. An expansion that is cut short opens nothing and leaves no token. */
export function createExpansion(host: () => ExpansionHost) {
  const progress = createAnimatedValue(0);
  const expanding = createStore(false);
  let token: string | undefined;
  let committed = false;

  function rest(): void {
    progress.set(0);
    if (token) host().spatial?.finish(token);
    token = undefined;
    committed = false;
    expanding.set(false);
  }

  function handOver(): void {
    committed = true;
    try {
      host().onOpen(token);
    } catch {
      rest();
      host().onFailure();
    }
  }

  return {
    progress,
    expanding,
    rest,
    expand(entry: SpatialEntry, duration: number): void {
      if (expanding.getSnapshot()) return;
      expanding.set(true);
      token = host().spatial?.begin(entry) || undefined;
      progress.timing(1, { duration }, (finished) => finished && handOver());
    },
    /** A token that was handed over is the conversation's to finish. */
    dispose(): void {
      if (!committed) rest();
    },
  };
}
