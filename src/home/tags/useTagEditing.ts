import { useRef } from "react";
import { confirm } from "@/design/alerts/confirm";
import { showAlert } from "@/platform/alert";
import type { Tag } from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { changesTags } from "./useHomeTags";

/** The app's tags, those of one conversation, and the changes to both. An alert names a limit that is reached. */
export function useTagEditing(conversationId: string) {
  const { strings } = useAppLanguage();
  const { plan } = useDatabase();
  const creating = useRef(false);
  const { value } = useLiveQuery({
    key: conversationId,
    read: () => Promise.all([plan.listTags(), plan.tagsOf(conversationId)]),
    rereadOn: changesTags,
  });

  /** The sheet goes on showing what is stored. */
  function fail(error: unknown): null {
    void alertFailure(error, strings.tagsTitle, strings.nothingChanged);
    return null;
  }

  async function toggle(tagId: string) {
    const answer = await plan.toggleTag(conversationId, tagId).catch(fail);
    if (answer === "limit") showAlert(strings.tagFull);
    return answer;
  }

  async function createAndAttach(name: string, color: string) {
    const tag = await plan.createTag(name, color).catch(fail);
    if (typeof tag === "string") showAlert(tag === "full" ? strings.tagAppFull : strings.tagName);
    if (tag === null || typeof tag === "string") return "refused";
    return (await toggle(tag.id)) === "ok" ? "attached" : "created";
  }

  return {
    /** Undefined until they are read. */
    tags: value?.[0],
    carriedIds: new Set(value?.[1].map(({ id }) => id)),

    toggle,

    /** "created": the tag exists now, but the conversation had no room for it. */
    async create(name: string, color: string): Promise<"attached" | "created" | "refused"> {
      if (creating.current) return "refused";
      creating.current = true;
      const outcome = await createAndAttach(name, color);
      creating.current = false;
      return outcome;
    },

    askToDelete({ id, name }: Tag): void {
      const question = { title: name, message: strings.tagDeleteMessage, action: strings.delete };
      confirm({ ...question, destructive: true }, () => void plan.deleteTag(id).catch(fail));
    },
  };
}
