import { createContext, type ReactNode, use, useState } from "react";
import { beginTransition } from "@/diagnostics/transitionProbes";
import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import type { ConversationRowVM, TimelineItem } from "@/repositories/client";

/** A conversation that is being opened from its card, with what the card showed. */
export interface SpatialEntry {
  conversation: ConversationRowVM;
  localUserId: string;
  /** Null while they were still loading. */
  items: readonly TimelineItem[] | null;
  failed: boolean;
}

export interface SpatialNavigation {
  pending: (SpatialEntry & { token: string }) | null;
  /** Replaces what is pending and answers the token that the route is given. */
  begin(entry: SpatialEntry): string;
  /** Does nothing unless the token is the pending one. */
  finish(token: string): void;
}

const SpatialNavigationContext = createContext<SpatialNavigation | null>(null);

function createSpatialState() {
  const store = createStore<SpatialNavigation["pending"]>(null);
  let count = 0;
  return {
    store,
    begin(entry: SpatialEntry) {
      beginTransition("spatial_to_chat");
      const token = String(++count);
      store.set({ ...entry, token });
      return token;
    },
    finish(token: string) {
      if (store.getSnapshot()?.token === token) store.set(null);
    },
  };
}

export function SpatialNavigationProvider({ children }: { children: ReactNode }) {
  const [{ store, begin, finish }] = useState(createSpatialState);
  const pending = useStore(store);
  return <SpatialNavigationContext value={{ pending, begin, finish }}>{children}</SpatialNavigationContext>;
}

export function useSpatialNavigation(): SpatialNavigation | null {
  return use(SpatialNavigationContext);
}
