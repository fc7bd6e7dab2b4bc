/*
 * Shows the timeline benchmark on a developer screen and hands it the open database, or shows a
 * refusal where the benchmark is turned off.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { timelineBenchmarkEnabled } from "@/diagnostics/flags";
import { useDatabase } from "@/shell/DatabaseProvider";
import { DeveloperScreen, Refusal } from "@/shell/DeveloperScreen";

/**
 * Settled once, when the module loads: null unless this is a development build and the flag is on.
 */
const screen =
  __DEVELOPMENT_BUILD__ && timelineBenchmarkEnabled
    ? lazyComponent(
        async () => (await import("@/labs/benchmark/TimelineBenchmarkScreen")).TimelineBenchmarkScreen,
      )
    : null;

export default function TimelineBenchmarkRoute() {
  const db = useDatabase();
  return (
    <DeveloperScreen title="10k Timeline Gate">
      {screen ? (
        <LazyView of={screen} database={db} />
      ) : (
        <Refusal color="danger">Benchmark tooling is disabled in this build.</Refusal>
      )}
    </DeveloperScreen>
  );
}
