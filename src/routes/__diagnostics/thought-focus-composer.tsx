import { Redirect } from "@/shell/navigation/Redirect";

/** Closed in every build: only its tests show the lab in `labs/thoughtFocus/`. */
export default function ThoughtFocusComposerRoute() {
  return <Redirect href="/" />;
}
