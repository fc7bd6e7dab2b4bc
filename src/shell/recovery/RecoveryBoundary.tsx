import type { ReactNode } from "react";
import { isCodeUnavailable } from "@/platform/lazyCode";
import { RENDER_ERROR_COPY } from "@/strings/recovery";
import { useOptionalComposerDraftStore } from "../DatabaseProvider";
import { AppErrorBoundary, type AppErrorBoundaryProps } from "./AppErrorBoundary";
import { NotLoadedRecovery } from "./NotLoadedRecovery";
import { RecoverySurface } from "./RecoverySurface";

const renderErrorRecovery: AppErrorBoundaryProps["fallback"] = (reset, error) =>
  isCodeUnavailable(error) ? (
    <NotLoadedRecovery retry={reset} />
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
