import { type ReactNode, use, useEffect } from "react";
import { isCodeUnavailable, isPageAvailable } from "@/platform/lazyCode";
import { NOT_LOADED_COPY, RENDER_ERROR_COPY } from "@/strings/recovery";
import { startAnew } from "../boot/unsentText";
import { useOptionalComposerDraftStore } from "../DatabaseProvider";
import { NavigationContext } from "../navigation/navigation";
import { AppErrorBoundary, type AppErrorBoundaryProps } from "./AppErrorBoundary";
import { RecoverySurface } from "./RecoverySurface";

/** What was missing when "Try again" was pressed last. */
let retried: string | undefined;

/** Stands in for a screen whose code didn't arrive. The screens before it still work, so Back leads out of it. */
function NotLoadedRecovery({ missing, retry }: { missing: string; retry(): void }) {
  const routes = use(NavigationContext)?.router.state;
  useEffect(() => routes?.subscribe(retry), [routes, retry]);
  useEffect(() => {
    // Chromium up to 150 never asks again for a module that once failed, as long as the page lives.
    if (missing === retried)
      void isPageAvailable().then((available) => (available ? startAnew() : undefined));
  }, [missing]);
  const onRetry = () => {
    retried = missing;
    retry();
  };
  return <RecoverySurface {...NOT_LOADED_COPY} onRetry={onRetry} />;
}

const renderErrorRecovery: AppErrorBoundaryProps["fallback"] = (reset, error) =>
  isCodeUnavailable(error) ? (
    <NotLoadedRecovery missing={String((error as Error).cause)} retry={reset} />
  ) : (
    <RecoverySurface {...RENDER_ERROR_COPY} onRetry={reset} error={error} />
  );

interface RecoveryBoundaryProps {
  children: ReactNode;
  /** The recovery screen with its retry, unless given. */
  fallback?: AppErrorBoundaryProps["fallback"];
}

/** An error boundary that also writes every draft at the moment of the failure. */
export function RecoveryBoundary({ children, fallback = renderErrorRecovery }: RecoveryBoundaryProps) {
  const drafts = useOptionalComposerDraftStore();
  return (
    <AppErrorBoundary fallback={fallback} onError={() => void drafts?.flushAll()}>
      {children}
    </AppErrorBoundary>
  );
}
