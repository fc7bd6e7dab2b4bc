import { useEffect, useState } from "react";
import { type ComposerDraftStore, createComposerDraftStore } from "@/drafts/store";
import { useComposerSession } from "@/drafts/useComposerSession";
import type { Draft } from "@/repositories/client";

/** A store that reaches neither the database nor the journal. An edit fails with `editRefusal`. */
export function createMemoryDrafts(editRefusal: string): ComposerDraftStore {
  const drafts = new Map<string, Draft>();
  return createComposerDraftStore({
    drafts: {
      getDraft: async (conversationId) => drafts.get(conversationId) ?? null,
      async upsertDraft({ conversationId, text, mode = "compose", targetMessageId = null }) {
        const draft = {
          conversationId,
          text,
          mode,
          targetMessageId,
          marksJson: null,
          createdAt: 0,
          updatedAt: 0,
        };
        drafts.set(conversationId, draft);
        return draft;
      },
      deleteDraft: async (conversationId) => void drafts.delete(conversationId),
    },
    editSessions: {
      getEditSession: async () => null,
      upsertEditSession: () => Promise.reject(new Error(editRefusal)),
      deleteEditSession: async () => {},
    },
  });
}

/** A session on a store that is made at the mount and disposed with it. */
export function useOwnSession(createStore: () => ComposerDraftStore, key: string) {
  const [store] = useState(createStore);
  useEffect(() => () => void store.dispose(), [store]);
  return useComposerSession(store, key);
}
