import { type ComponentType, useEffect, useState } from "react";
import { createStore, type Store } from "@/lib/store";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { missingCode, whenLoaded } from "@/platform/lazyCode";

/** A component whose code stands outside the first script. */
export interface LazyComponent<Props> {
  loaded: Store<ComponentType<Props> | null>;
  load(): Promise<void>;
}

export function lazyComponent<Props>(fetchCode: () => Promise<ComponentType<Props>>): LazyComponent<Props> {
  const loaded = createStore<ComponentType<Props> | null>(null);
  return { loaded, load: () => whenLoaded(fetchCode()).then(loaded.set) };
}

interface LazyViewProps<Props> {
  of: LazyComponent<Props>;
  /**
   * Closes what the component was to show: its code didn't arrive, the person is told, and the next view loads it
   * anew. Without it the failure goes to the error boundary around the view, which then replaces all that it holds.
   */
  onMissing?(): void;
}

/**
 * Draws the component. One that was loaded ahead mounts within the press that asks for it, or a phone's
 * keyboard wouldn't open. React's own `lazy` always waits once.
 */
export function LazyView<Props extends object>({
  of,
  onMissing,
  ...props
}: LazyViewProps<Props> & NoInfer<Props>) {
  const Component = useStore(of.loaded);
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  const fail = useLatestCallback((error: unknown) => {
    if (!onMissing) return setFailure({ error });
    missingCode.emit(error);
    onMissing();
  });
  useEffect(() => {
    if (Component) return;
    let wanted = true;
    of.load().catch((error) => wanted && fail(error));
    return () => {
      wanted = false;
    };
  }, [of, Component, fail]);
  if (failure) throw failure.error;
  return Component && <Component {...(props as unknown as Props)} />;
}
