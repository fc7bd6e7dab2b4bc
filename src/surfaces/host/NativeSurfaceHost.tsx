/*
 * Chooses between native views and a script-drawn fallback for one surface, and passes the events
 * of either to the owner's handlers. The chosen implementation sends its events through `accept`,
 * which drops those of an outdated sender, checks the rest against the last accepted sequence
 * number, and then calls the matching handler. The slot components learn from a context which
 * views to draw with, so they must stand under the host. A native event saying that its host is
 * unavailable switches to the fallback.
 */
import { createContext, use, useEffect, useInsertionEffect, useMemo, useRef, useState } from "react";
import { classes } from "@/design/css";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { reconcileSurfaceEvent, type SurfaceEvent } from "./events";
import type { NativeSurfaceHostProps, SlotName, SlotProps, SurfaceHandlers } from "./hostProps";
import { type NativePayload, type NativeViews, resolveViews } from "./nativeViews";
import { type SurfaceName, surfacePresentation } from "./protocol";
import { FallbackSlot, SurfaceFallback } from "./SurfaceFallback";

const NativeViewsContext = createContext<NativeViews | null>(null);

function deliver(event: SurfaceEvent, handlers: SurfaceHandlers): void {
  if (event.kind === "commit") handlers.onCommit?.(event);
  else if (event.kind === "cancel") handlers.onCancel?.(event);
  else if (event.kind === "open") handlers.onOpen?.(event);
  else if (event.kind === "close") handlers.onClose?.(event);
  else if (event.kind === "progress") handlers.onProgress?.(event);
  else handlers.onNativeAction?.(event);
}

/** Looked up once for each surface, never for each draw. */
function useNativeViews(surface: SurfaceName) {
  return useMemo(() => resolveViews(surface), [surface]);
}

/**
 * Moves a screen aside to uncover what lies behind it. The owner holds `open` and answers `onCommit`; its
 * children are a `NativeSurfaceRevealed` and a `NativeSurfaceForeground`.
 */
export function NativeSurfaceHost({
  implementation: wanted,
  onImplementation,
  fallback,
  onRejectedEvent,
  onCommit,
  onCancel,
  onOpen,
  onClose,
  onProgress,
  onNativeAction,
  ...inputs
}: NativeSurfaceHostProps) {
  const { contextId, surface } = inputs;
  const views = useNativeViews(surface);
  // Nothing sets this back to false, so after one `host-unavailable` the fallback stays until
  // unmount, even if `surface` changes.
  const [unavailable, setUnavailable] = useState(false);
  const automatic = views && !unavailable ? "native" : "fallback";
  const implementation = wanted === "baseline" || wanted === "fallback" ? wanted : automatic;
  useEffect(() => void onImplementation?.(implementation), [onImplementation, implementation]);

  // Each implementation counts from 1. An insertion effect, because a child may report from its own first effect.
  const gate = useRef<{ lastSeq: number } | null>(null);
  // Between the cleanup and the next setup the gate is null and events are dropped. `contextId`
  // isn't a dependency, since the script fallback goes on counting when the context changes.
  useInsertionEffect(() => {
    gate.current = { lastSeq: 0 };
    return () => {
      gate.current = null;
    };
  }, [implementation, views]);

  // `sender` holds the values of the render that made the callback, while this function sees those
  // of the latest. A late call from replaced views therefore differs in some part and is dropped
  // in silence, whereas a current sender's invalid event reaches `onRejectedEvent` and leaves
  // `lastSeq` as it was.
  const acceptFrom = useLatestCallback((sender: unknown[], event: SurfaceEvent) => {
    const isCurrent = [implementation, views, contextId, surface].every((part, at) => part === sender[at]);
    if (!gate.current || !isCurrent) return;
    const seq = reconcileSurfaceEvent(contextId, gate.current.lastSeq, event, surface);
    if (seq === null) return onRejectedEvent?.();
    gate.current.lastSeq = seq;
    if (event.kind === "nativeAction" && event.action === "host-unavailable") setUnavailable(true);
    deliver(event, { onCommit, onCancel, onOpen, onClose, onProgress, onNativeAction });
  });
  const accept = (event: SurfaceEvent) => acceptFrom([implementation, views, contextId, surface], event);
  const presentation = surfacePresentation(inputs);

  if (implementation === "native" && views) {
    // `kind` comes after the payload so that the handler that was called decides it. The cast
    // proves nothing about the payload; `reconcileSurfaceEvent` checks it at run time.
    const as = (kind: SurfaceEvent["kind"]) => (payload: NativePayload) =>
      accept({ ...payload, kind } as SurfaceEvent);
    return (
      <NativeViewsContext value={views}>
        <views.NativeSurfaceHost
          {...inputs}
          {...presentation}
          onCommit={as("commit")}
          onCancel={as("cancel")}
          onOpen={as("open")}
          onClose={as("close")}
          onProgress={as("progress")}
          onNativeAction={as("nativeAction")}
        />
      </NativeViewsContext>
    );
  }
  // The null hides the views of a native host further out, so that slots in here draw as
  // `FallbackSlot`.
  return (
    <NativeViewsContext value={null}>
      {fallback ?? (
        <SurfaceFallback
          {...inputs}
          {...presentation}
          baseline={implementation === "baseline"}
          onEvent={accept}
        />
      )}
    </NativeViewsContext>
  );
}

function Slot(props: SlotProps & { slot: SlotName }) {
  const views = use(NativeViewsContext);
  if (!views) return <FallbackSlot {...props} />;
  return <views.NativeSurfaceSlot {...props} className={classes("fill", props.className)} />;
}

/** The screen as it was. */
export function NativeSurfaceForeground(props: SlotProps) {
  return <Slot {...props} slot="foreground" />;
}

/** What the surface uncovers. While open it is a modal dialog, so give it an `aria-label`. */
export function NativeSurfaceRevealed(props: SlotProps) {
  return <Slot {...props} slot="revealed" />;
}
