import { type ComponentType, useEffect, useState } from "react";
import { whenLoaded } from "@/platform/laterCode";
import { createStore, type Store } from "@/platform/store";
import { useStore } from "./useStore";

/** A component whose code stands outside the first script. */
export interface LaterComponent<Props> {
  loaded: Store<ComponentType<Props> | null>;
  load(): Promise<void>;
}

export function laterComponent<Props>(fetchCode: () => Promise<ComponentType<Props>>): LaterComponent<Props> {
  const loaded = createStore<ComponentType<Props> | null>(null);
  return { loaded, load: () => whenLoaded(fetchCode()).then(loaded.set) };
}

/**
 * Draws the component. If that was loaded ahead, it mounts within the press that asks for it, which `lazy`
 * doesn't: that always waits once, and a phone's keyboard opens only inside the tap.
 */
export function LaterView<Props extends object>({
  of,
  ...props
}: { of: LaterComponent<Props> } & NoInfer<Props>) {
  const Component = useStore(of.loaded);
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  useEffect(() => {
    if (!Component) of.load().catch((error) => setFailure({ error }));
  }, [of, Component]);
  if (failure) throw failure.error;
  return Component && <Component {...(props as Props)} />;
}
