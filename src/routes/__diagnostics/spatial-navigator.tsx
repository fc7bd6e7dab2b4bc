/*
 * Shows a lazily loaded lab in a development build whose gate hook agrees, and otherwise sends the
 * visitor to the home address.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useLabGate } from "@/diagnostics/useLabGate";
import { Redirect } from "@/shell/navigation/Redirect";

const lab = __DEVELOPMENT_BUILD__
  ? lazyComponent<object>(
      async () => (await import("@/labs/spatial/SpatialNavigatorLab")).SpatialNavigatorLab,
    )
  : null;

export default function SpatialNavigatorRoute() {
  return useLabGate() && lab ? <LazyView of={lab} /> : <Redirect href="/" />;
}
