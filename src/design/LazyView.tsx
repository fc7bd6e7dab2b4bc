import { type ComponentType, useEffect, useState } from "react";
import { createStore, type Store } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { whenLoaded } from "@/platform/lazyCode";

/** A component whose code stands outside the first script. */
export interface LazyComponent<Props> {
  loaded: Store<ComponentType<Props> | null>;
  load(): Promise<void>;
}

export function lazyComponent<Props>(fetchCode: () => Promise<ComponentType<Props>>): LazyComponent<Props> {
  const loaded = createStore<ComponentType<Props> | null>(null);
  return { loaded, load: () => whenLoaded(fetchCode()).then(loaded.set) };
}

/**
 * Draws the component. One that was loaded ahead mounts within the press that asks for it, or a phone's
 * keyboard wouldn't open. React's own `lazy` always waits once.
 */
export function LazyView<Props extends object>({
  of,
  ...props
}: { of: LazyComponent<Props> } & NoInfer<Props>) {
  const Component = useStore(of.loaded);
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  useEffect(() => {
    if (!Component) of.load().catch((error) => setFailure({ error }));
  }, [of, Component]);
  if (failure) throw failure.error;
  return Component && <Component {...(props as Props)} />;
}
