/*
 * Shows the native surfaces lab without a frame around it. Where the gate is closed or the build
 * isn't for development, it leads to the home instead.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useLabGate } from "@/diagnostics/useLabGate";
import { Redirect } from "@/shell/navigation/Redirect";

const lab = __DEVELOPMENT_BUILD__
  ? lazyComponent<object>(async () => (await import("@/labs/surfaces/NativeSurfacesLab")).NativeSurfacesLab)
  : null;

export default function NativeSurfacesRoute() {
  return useLabGate() && lab ? <LazyView of={lab} /> : <Redirect href="/" />;
}
