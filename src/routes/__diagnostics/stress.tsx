/*
 * Hands the open database and a burst count of 300 to a lazily loaded launcher, or draws a refusal
 * when the build or the flag rules the launcher out.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { stressLabEnabled } from "@/diagnostics/flags";
import { useDatabase } from "@/shell/DatabaseProvider";
import { DeveloperScreen, Refusal } from "@/shell/DeveloperScreen";

const BURST_COUNT = 300;

const launcher =
  __DEVELOPMENT_BUILD__ && stressLabEnabled
    ? lazyComponent(async () => (await import("@/labs/stress/StressLabLauncher")).StressLabLauncher)
    : null;

export default function StressRoute() {
  // Needs the database provider above it even when only the refusal is drawn, because the hook
  // throws without one.
  const db = useDatabase();
  return (
    <DeveloperScreen>
      {launcher ? (
        <LazyView of={launcher} database={db} count={BURST_COUNT} />
      ) : (
        <Refusal>Stress lab is unavailable in this build.</Refusal>
      )}
    </DeveloperScreen>
  );
}
