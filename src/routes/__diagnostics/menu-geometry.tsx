/*
 * Shows the menu geometry lab in a development build whose gate is open, and a refusal otherwise.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useLabGate } from "@/diagnostics/useLabGate";
import { DeveloperScreen, Refusal } from "@/shell/DeveloperScreen";

const lab = __DEVELOPMENT_BUILD__
  ? lazyComponent<object>(async () => (await import("@/labs/MenuGeometryLab")).MenuGeometryLab)
  : null;

/**
 * The gate is asked before lab, so that its hook runs on every render, even where lab is null.
 */
export default function MenuGeometryRoute() {
  return (
    <DeveloperScreen title="Menu Geometry">
      {useLabGate() && lab ? (
        <LazyView of={lab} />
      ) : (
        <Refusal>Development diagnostics are unavailable.</Refusal>
      )}
    </DeveloperScreen>
  );
}
