import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { together } from "@/lib/listen";
import { systemTimers } from "@/platform/timers";
import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import type { SearchSource } from "../search/search";

const PAGE = 100;
const DEBOUNCE_MS = 150;

/** The ids of all conversations whose title matches; null once it is cancelled. */
export async function spatialTitleMatches(
  repository: SearchSource,
  query: string,
  isCancelled: () => boolean,
): Promise<Set<string> | null> {
  const ids = new Set<string>();
  let cursor: SearchResult["cursor"] | undefined;
  while (!isCancelled()) {
    const page = await repository.searchGlobal(query, {
      entityTypes: ["conversation_title"],
      includeArchived: true,
      limit: PAGE,
      ...(cursor && { cursor }),
    });
    if (isCancelled()) break;
    for (const { conversationId } of page) ids.add(conversationId);
    const next = page[PAGE - 1]?.cursor;
    if (!next) return ids;
    if (next.documentId === cursor?.documentId) throw new Error("spatial-search-cursor");
    cursor = next;
  }
  return null;
}

interface TitleSearchInputs {
  repository: SearchSource;
  query: string;
  rows: readonly ConversationRowVM[];
  /** What a conversation without a title is called; it is found by that word. */
  untitled: string;
  active: boolean;
  /** Raised when the stored conversations have changed. */
  revision: number;
}

interface Answer {
  query: string;
  /** The revision and the number of retries that it answers. */
  round: string;
  matches: ReadonlySet<string> | null;
  status: "ready" | "error";
}

function withUntitled({ query, matches }: Answer, rows: readonly ConversationRowVM[], untitled: string) {
  if (!matches || !untitled.toLocaleLowerCase().includes(query.trim().toLocaleLowerCase())) return matches;
  return new Set([...matches, ...rows.filter(({ title }) => !title?.trim()).map(({ id }) => id)]);
}

/** Narrows the deck by title. While a search runs, and after it has failed, the matches before it stay in force. */
export function useSpatialTitleSearch({
  repository,
  query,
  rows,
  untitled,
  active,
  revision,
}: TitleSearchInputs) {
  const [retries, setRetries] = useState(0);
  const round = `${revision}.${retries}`;
  const [answer, setAnswer] = useState<Answer>({ query: "", round, matches: null, status: "ready" });
  const blank = query.trim() === "";

  useEffect(() => {
    if (!active || blank) return;
    const search = createGeneration();
    const isCurrent = search.next();
    const run = () =>
      spatialTitleMatches(repository, query, () => !isCurrent()).then(
        (matches) => matches && setAnswer({ query, round, matches, status: "ready" }),
        () => isCurrent() && setAnswer(({ matches }) => ({ query, round, matches, status: "error" })),
      );
    return together(systemTimers.after(DEBOUNCE_MS, run), search.cancel);
  }, [active, blank, repository, query, round]);

  const answered = answer.query === query && answer.round === round ? answer.status : "loading";
  return {
    matches: blank ? null : withUntitled(answer, rows, untitled),
    status: blank ? "ready" : answered,
    retry: () => setRetries(retries + 1),
  };
}
