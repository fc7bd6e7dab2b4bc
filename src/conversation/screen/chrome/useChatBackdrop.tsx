import { useEffect, useState } from "react";
import { runAfterInteractions } from "@/platform/idle";
import type { Tag } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { ChatBackdropImage } from "./ChatBackdropImage";
import { concernsChrome, loadChatChrome, peekChatChrome } from "./chatChrome";
import { useBackgroundChoice } from "./useBackgroundChoice";
import { DEFAULT_VEIL } from "./veil";

const NO_TAGS: readonly Tag[] = [];

/** A conversation's avatar, tags and background: from the cache for the first frame, then as stored. */
export function useChatBackdrop(conversationId: string) {
  const db = useDatabase();
  const { value, failed, reload } = useLiveQuery({
    key: conversationId,
    peek: () => ({ chrome: peekChatChrome(conversationId) ?? null, loaded: false }),
    read: async () => ({ chrome: await loadChatChrome(db, conversationId), loaded: true }),
    rereadOn: (event) => concernsChrome(conversationId, event),
  });
  const chrome = value?.chrome ?? null;

  // Decoding a photo that wasn't cached would cost the opening its frames.
  const storedUri = chrome?.backgroundUri ?? null;
  const [decodableUri, setDecodableUri] = useState(storedUri);
  useEffect(() => {
    if (storedUri !== decodableUri) return runAfterInteractions(() => setDecodableUri(storedUri));
  }, [storedUri, decodableUri]);
  const backgroundUri = storedUri && decodableUri;

  const choice = useBackgroundChoice(conversationId, db, async (uri) => {
    await reload();
    // The sheet has decoded the photo, so it takes the sheet's place at once.
    setDecodableUri(uri);
  });

  /** The veil stays stored for a later background. On a failure the photo stays, which says enough. */
  function removeBackground() {
    db.plan.setBackground(conversationId, null).catch(() => {});
  }

  return {
    chrome,
    avatar: chrome?.avatar ?? null,
    headerTags: chrome?.tags ?? NO_TAGS,
    backgroundUri,
    backgroundVeil: chrome?.veil ?? DEFAULT_VEIL,
    ...choice,
    chatBackdrop: chrome && backgroundUri && <ChatBackdropImage uri={backgroundUri} veil={chrome.veil} />,
    /** The load has ended, however it went. */
    tagsLoaded: failed || value?.loaded === true,
    removeBackground,
  };
}
