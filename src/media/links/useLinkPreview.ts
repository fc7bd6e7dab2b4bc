import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { useIntegrationEnabled } from "@/message/integrations";
import { type LinkPicture, loadLinkPicture, peekLinkPicture } from "./linkPictures";
import { cachedLinkPreview, loadLinkPreview } from "./linkPreviewCache";
import type { LinkPreview } from "./parseLinkPreview";

/** What `load` answers for the address; nothing until then. An answer for an earlier address is dropped. */
function useLoaded<Value>(address: string | null, load: (address: string) => Promise<Value>) {
  const [loaded, setLoaded] = useState<{ address: string; value: Value } | null>(null);
  useEffect(() => {
    if (address === null) return;
    const loads = createGeneration();
    const isCurrent = loads.next();
    void load(address).then((value) => isCurrent() && setLoaded({ address, value }));
    return loads.cancel;
  }, [address, load]);
  return loaded?.address === address ? loaded.value : undefined;
}

export interface LinkPreviewResult {
  preview: LinkPreview | null;
  /** False while the page is being read. */
  done: boolean;
}

/** With link previews switched off there is none, and nothing is fetched. */
export function useLinkPreviewResult(url: string | null): LinkPreviewResult {
  const wanted = useIntegrationEnabled("linkPreviews") ? url : null;
  const cached = wanted === null ? null : cachedLinkPreview(wanted);
  const loaded = useLoaded(cached === undefined ? wanted : null, loadLinkPreview);
  const preview = cached === undefined ? loaded : cached;
  return { preview: preview ?? null, done: preview !== undefined };
}

export const useLinkPreview = (url: string | null): LinkPreview | null => useLinkPreviewResult(url).preview;

/** Nothing while it loads; null when there is nothing to draw. */
export function useLinkPicture(address: string | null): LinkPicture | null | undefined {
  const loaded = useLoaded(address, loadLinkPicture);
  if (address === null) return null;
  return loaded === undefined ? peekLinkPicture(address) : loaded;
}
