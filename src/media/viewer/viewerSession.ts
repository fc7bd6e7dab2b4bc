import { createStore } from "@/lib/store";
import type { Asset } from "@/repositories/client";
import type { MediaViewerControls } from "./contexts";
import type { MediaViewerHost } from "./host";
import { PIP_IDLE, type PipAction, pipAssetId, pipReducer } from "./pip/pipState";

export interface ViewerRequest {
  /** Differs between requests, also between equal ones. */
  key: number;
  assets: readonly Asset[];
  /** The one to show first. */
  assetId: string;
  /** What was being written as its own caption when the last page ended. */
  caption?: string;
  host: MediaViewerHost | null;
  /** A preview of attachments that aren't sent yet. */
  compose: boolean;
  /** In seconds, for a video that comes back from the floating window. */
  resumeAt?: number;
}

export type ViewerSession = ReturnType<typeof createViewerSession>;

/** The one open request of a conversation, and its one floating video. */
export function createViewerSession() {
  const request = createStore<ViewerRequest | null>(null);
  const pip = createStore(PIP_IDLE);
  let host: MediaViewerHost | null = null;
  let lastKey = 0;

  function show(wanted: Omit<ViewerRequest, "key" | "host">, fixed = false) {
    const offered = fixed && host ? { ...host, editImage: undefined, editVideo: undefined } : host;
    request.set({ ...wanted, host: offered, key: ++lastKey });
  }

  function dispatch(action: PipAction): void {
    const state = pipReducer(pip.getSnapshot(), action);
    pip.set(state);
    if (state.phase !== "restoring") return;
    const { asset } = state.item;
    // An open viewer stays: a caption or a reply may be half written in it.
    if (!request.getSnapshot()) {
      show({ assets: [asset], assetId: asset.id, compose: false, resumeAt: state.time });
    }
    dispatch({ type: "restored" });
  }

  const controls: MediaViewerControls = {
    open(assets, assetId, options) {
      if (!assets.some((asset) => asset.id === assetId)) return;
      if (pipAssetId(pip.getSnapshot()) === assetId) dispatch({ type: "cancel" });
      const { compose = false, caption, fixed } = options ?? {};
      show({ assets, assetId, compose, caption }, fixed);
    },
    registerHost(next) {
      host = next;
    },
    handOverPip: (item) => dispatch({ type: "request", item }),
  };
  return { request, pip, controls, dispatch, close: () => request.set(null) };
}
