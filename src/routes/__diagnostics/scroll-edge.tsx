/*
 * Shows the scroll edge lab, or leads to the home where the gate is closed or the build has no
 * lab.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useLabGate } from "@/diagnostics/useLabGate";
import { Redirect } from "@/shell/navigation/Redirect";

const lab = __DEVELOPMENT_BUILD__
  ? lazyComponent<object>(async () => (await import("@/labs/ScrollEdgeLab")).ScrollEdgeLab)
  : null;

export default function ScrollEdgeRoute() {
  return useLabGate() && lab ? <LazyView of={lab} /> : <Redirect href="/" />;
}
