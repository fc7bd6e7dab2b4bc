import { use, useEffect } from "react";
import { NOT_LOADED_COPY } from "@/strings/recovery";
import { NavigationContext } from "../navigation/navigation";
import { RecoverySurface } from "./RecoverySurface";

/** Stands in for a screen whose code didn't arrive. The screens before it still work, so Back leads out of it. */
export function NotLoadedRecovery({ retry }: { retry(): void }) {
  const routes = use(NavigationContext)?.router.state;
  useEffect(() => routes?.subscribe(retry), [routes, retry]);
  return <RecoverySurface {...NOT_LOADED_COPY} onRetry={retry} />;
}
