import { createContext, useContext } from "react";
import type { Asset } from "@/repositories/client";
import type { MediaViewerHost } from "./host";
import type { PipItem } from "./pip/pipState";

export interface ViewerOptions {
  compose?: boolean;
  /** Offers no editor, whatever the host has. */
  fixed?: boolean;
  /** Opens the field of the attachment's own caption, with these words in it. */
  caption?: string;
}

/** The same record for the whole life of its provider. */
export interface MediaViewerControls {
  /** Shows `assetId` among `assets`. `compose` marks a preview of attachments that aren't sent yet. */
  open(assets: readonly Asset[], assetId: string, options?: ViewerOptions): void;
  /** An open viewer keeps the host that it was opened with. */
  registerHost(host: MediaViewerHost | null): void;
  handOverPip(item: PipItem): void;
}

export const MediaViewerContext = createContext<MediaViewerControls | null>(null);
export const PipActiveContext = createContext<string | null>(null);

/** Null outside a conversation: there nothing opens. */
export function useMediaViewer(): MediaViewerControls | null {
  return useContext(MediaViewerContext);
}

/** The video that is starting or playing in the floating window; its tiles show a placeholder. */
export function usePipAssetId(): string | null {
  return useContext(PipActiveContext);
}
