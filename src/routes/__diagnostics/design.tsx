import { Gallery } from "@/diagnostics/labs/design/Gallery";

/** The gallery of the design system; in development builds only. */
export default function DesignRoute() {
  return __DEVELOPMENT_BUILD__ ? <Gallery /> : null;
}
