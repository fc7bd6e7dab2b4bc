import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { runAfterInteractions } from "@/platform/idle";
import type { ConversationAvatar, DatabaseClient } from "@/repositories/client";
import { ChatBackdropImage } from "./ChatBackdropImage";
import { dropChatChrome, loadChatChrome, peekChatChrome, sameAvatar, sameTags } from "./chatChrome";
import { readVeil } from "./veil";

/** A conversation's avatar, tags and background: from the cache for the first frame, then as stored. */
export function useChatBackdrop(conversationId: string, database: DatabaseClient | null) {
  const [cached] = useState(() => peekChatChrome(conversationId));
  const [avatar, setAvatar] = useState<ConversationAvatar | null>(cached?.avatar ?? null);
  const [headerTags, setHeaderTags] = useState(cached?.tags ?? []);
  const [backgroundUri, setBackgroundUri] = useState(cached?.backgroundUri ?? null);
  const [backgroundVeil] = useState(() => cached?.veil ?? readVeil(conversationId));
  const [tagsLoaded, setTagsLoaded] = useState(false);

  useEffect(() => {
    const load = createGeneration();
    const isCurrent = load.next();
    loadChatChrome(database, conversationId).then(
      (chrome) => {
        if (!isCurrent()) return;
        if (chrome) {
          setAvatar((held) => (sameAvatar(held, chrome.avatar) ? held : chrome.avatar));
          setHeaderTags((held) => (sameTags(held, chrome.tags) ? held : chrome.tags));
        }
        setTagsLoaded(true);
        const uri = chrome?.backgroundUri ?? null;
        // Decoding a photo would cost the opening its frames.
        if (uri) runAfterInteractions(() => isCurrent() && setBackgroundUri(uri));
        else setBackgroundUri(null);
      },
      () => setTagsLoaded(true),
    );
    return load.cancel;
  }, [conversationId, database]);

  /** The veil stays stored for a later background. On a failure the photo stays. */
  function removeBackground() {
    database?.plan.setBackground(conversationId, null).then(
      () => {
        dropChatChrome(conversationId);
        setBackgroundUri(null);
      },
      () => {},
    );
  }

  function reloadAvatar() {
    database?.plan.avatar(conversationId).then(setAvatar, () => {});
  }

  return {
    avatar,
    headerTags,
    backgroundUri,
    chatBackdrop: backgroundUri && <ChatBackdropImage uri={backgroundUri} veil={backgroundVeil} />,
    /** The load has ended, however it went. */
    tagsLoaded,
    removeBackground,
    reloadAvatar,
  };
}

export type ChatBackdrop = ReturnType<typeof useChatBackdrop>;
