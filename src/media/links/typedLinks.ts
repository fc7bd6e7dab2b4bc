import { useEffect, useState } from "react";
import { type ExtractedLink, extractLinks } from "@/domain";
import { systemTimers } from "@/platform/timers";

export const LINK_SETTLE_IDLE_MS = 600;
export const LINK_PROBE_IDLE_MS = 250;

const HOST_LABEL = /^[\p{L}\p{N}](?:[\p{L}\p{N}-]{0,61}[\p{L}\p{N}])?$/u;
const LAST_HOST_LABEL = /^(?:\p{L}{2,63}|xn--[a-z0-9-]{1,59})$/iu;
const LINK_ENDED = /^[^\p{L}\p{N}\s]*\s/u;

export interface TypedLink {
  url: string;
  /** The text goes on after the link with white space. */
  complete: boolean;
  /** Its host looks like a public one. */
  plausible: boolean;
}

export function hasPublicHostShape(host: string): boolean {
  const labels = host.split(".");
  const last = labels.pop() ?? "";
  return labels.length > 0 && labels.every((label) => HOST_LABEL.test(label)) && LAST_HOST_LABEL.test(last);
}

let lastSearch = { text: "", link: undefined as ExtractedLink | undefined };

/** Both hooks ask about the same text at every key, and the search goes through all of it. */
function firstLink(text: string): ExtractedLink | undefined {
  if (text !== lastSearch.text) lastSearch = { text, link: extractLinks(text)[0] };
  return lastSearch.link;
}

/** The state of a text's first link; null without one. */
export function typedLinkState(text: string): TypedLink | null {
  const link = firstLink(text);
  if (!link) return null;
  const written = link.written ?? link.url;
  const rest = text.slice(text.indexOf(written) + written.length);
  return { url: link.url, complete: LINK_ENDED.test(rest), plausible: hasPublicHostShape(link.host) };
}

/** Hands over the first link's address once the text has rested, if it looks public. */
function useAfterPause(text: string | null, idleMs: number, take: (url: string) => void): void {
  useEffect(() => {
    const link = typedLinkState(text ?? "");
    if (link?.plausible) return systemTimers.after(idleMs, () => take(link.url));
  }, [text, idleMs, take]);
}

/** The first link once it is complete or has rested. While it is being changed, the earlier address stays. */
export function useSettledLink(text: string | null, idleMs = LINK_SETTLE_IDLE_MS): string | null {
  const [held, setHeld] = useState<string | null>(null);
  const link = typedLinkState(text ?? "");
  const settled = link && (link.complete ? link.url : held);
  if (settled !== held) setHeld(settled);
  useAfterPause(text, idleMs, setHeld);
  return settled;
}

/** The first link after a short pause, if it looks public. It is gone at once when the link changes. */
export function useProbingLink(text: string | null, idleMs = LINK_PROBE_IDLE_MS): string | null {
  const [probed, setProbed] = useState<string | null>(null);
  const link = typedLinkState(text ?? "");
  useAfterPause(text, idleMs, setProbed);
  return link?.plausible && link.url === probed ? probed : null;
}
