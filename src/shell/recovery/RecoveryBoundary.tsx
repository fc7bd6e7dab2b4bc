import { type ReactNode, use, useEffect } from "react";
import { isCodeUnavailable } from "@/platform/lazyCode";
import { NOT_LOADED_COPY, RENDER_ERROR_COPY } from "@/strings/recovery";
import { useOptionalComposerDraftStore } from "../DatabaseProvider";
import { NavigationContext } from "../navigation/navigation";
import { AppErrorBoundary, type AppErrorBoundaryProps } from "./AppErrorBoundary";
import { noteRetry, startAnewIfRetried } from "./missingParts";
import { RecoverySurface } from "./RecoverySurface";

/** Stands in for a screen whose code didn't arrive. The screens before it still work, so Back leads out of it. */
function NotLoadedRecovery({ error, retry }: { error: unknown; retry(): void }) {
  const routes = use(NavigationContext)?.router.state;
  useEffect(() => routes?.subscribe(retry), [routes, retry]);
  useEffect(() => void startAnewIfRetried(error), [error]);
  const onRetry = () => {
    noteRetry(error);
    retry();
  };
  return <RecoverySurface {...NOT_LOADED_COPY} onRetry={onRetry} />;
}

const renderErrorRecovery: AppErrorBoundaryProps["fallback"] = (reset, error) =>
  isCodeUnavailable(error) ? (
    <NotLoadedRecovery error={error} retry={reset} />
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
