import { useState } from "react";
import { extractLinks } from "@/domain";
import { useProbingLink, useSettledLink } from "@/media/links/typedLinks";
import { hideLinkPreview } from "@/message/integrations";
import type { Message } from "@/repositories/client";

export interface ComposerLink {
  /** The address whose preview shows above the field. */
  url: string | null;
  /** The link is still being typed: nothing may be fetched for it. */
  pending: boolean;
  dismiss(): void;
  /** A preview that was hidden while writing stays hidden under the message. */
  carryInto(sent: Pick<Message, "id" | "text">): void;
}

export function useComposerLink(text: string | null): ComposerLink {
  const [dismissedLink, setDismissedLink] = useState<string | null>(null);
  const settled = useSettledLink(text);
  const probing = useProbingLink(text);
  const url = [settled, probing].find((link) => link !== null && link !== dismissedLink) ?? null;
  return {
    url,
    pending: url !== settled,
    dismiss: () => setDismissedLink(url),
    carryInto(sent) {
      if (dismissedLink === null) return;
      if (extractLinks(sent.text ?? "")[0]?.url === dismissedLink) hideLinkPreview(sent.id);
      setDismissedLink(null);
    },
  };
}
