import { useState } from "react";
import type { DomainEvent } from "@/domain";
import type { Tag } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

/** The tags of each conversation that has some, in the order of attaching. */
export type TagMap = Readonly<Record<string, readonly Tag[]>>;

const NO_TAGS: readonly Tag[] = [];
const NONE_TAGGED: TagMap = {};

/** Whether the change may have altered the list of tags or who carries them. */
export const changesTags = ({ type }: DomainEvent) =>
  type === "tags.changed" || type.startsWith("conversation.");

export function useTagMap(): TagMap {
  const { plan } = useDatabase();
  const { value } = useLiveQuery({
    key: "tag map",
    // With this to start from, a notebook without tags isn't drawn a second time.
    peek: () => NONE_TAGGED,
    read: async (): Promise<TagMap> => Object.fromEntries(await plan.tagsByConversation()),
    rereadOn: changesTags,
  });
  return value ?? NONE_TAGGED;
}

/** The app's tags, and the one that narrows the list. A tag that is deleted narrows it no longer. */
export function useTagFilter(active: boolean) {
  const { plan } = useDatabase();
  const [chosenId, selectTag] = useState<string | null>(null);
  const { value: tags = NO_TAGS } = useLiveQuery<readonly Tag[]>({
    key: "tags",
    active,
    peek: () => NO_TAGS,
    read: () => plan.listTags(),
    rereadOn: changesTags,
  });
  const tagId = tags.some(({ id }) => id === chosenId) ? chosenId : null;
  const { value: carriers } = useLiveQuery({
    key: tagId,
    keepPrevious: true,
    read: () => plan.conversationIds(tagId ?? ""),
    rereadOn: changesTags,
  });
  const tagIds = tagId && carriers ? new Set(carriers) : null;
  return { tags, tagId, selectTag, tagIds };
}
