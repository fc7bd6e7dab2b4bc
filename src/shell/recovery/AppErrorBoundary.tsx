/*
 * Shows a fallback in place of children that failed to render, and hands it the error and a way to
 * try again. React first derives the failed state, then calls `componentDidCatch`, which reports.
 */
import { Component, type ReactNode } from "react";
import { diagnostics } from "@/diagnostics/diagnostics";

export interface AppErrorBoundaryProps {
  children: ReactNode;
  fallback(reset: () => void, error: unknown): ReactNode;
  onError?(error: unknown): void;
}

/**
 * `failed` stands apart from `error` because anything can be thrown, even undefined.
 */
type BoundaryState = { failed: boolean; error?: unknown };

/** Catches and reports what its descendants throw while they render; `reset` builds them afresh. */
export class AppErrorBoundary extends Component<AppErrorBoundaryProps, BoundaryState> {
  override state: BoundaryState = { failed: false };

  static getDerivedStateFromError(error: unknown): BoundaryState {
    return { failed: true, error };
  }

  override componentDidCatch(error: unknown): void {
    diagnostics.report("render_error", error);
    this.props.onError?.(error);
  }

  /**
   * An arrow function, so the fallback can call it unbound.
   */
  private readonly reset = () => this.setState({ failed: false, error: undefined });

  override render(): ReactNode {
    return this.state.failed ? this.props.fallback(this.reset, this.state.error) : this.props.children;
  }
}
