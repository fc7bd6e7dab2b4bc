import type { HeadingMatch } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

const NO_ROWS: readonly HeadingMatch[] = [];

export const suggestionKey = ({ messageId, label }: HeadingMatch): string => `${messageId}:${label}`;

/** The headings that hold the partial name, the newest first; none without one. */
export function useMentionSuggestions(query: string | null): readonly HeadingMatch[] {
  const db = useOptionalDatabase();
  const { value, failed } = useLiveQuery({
    key: query,
    read: async () => (await db?.plan.searchHeadings(query ?? "")) ?? NO_ROWS,
    keepPrevious: query !== null,
  });
  const rows = value && !failed ? value : NO_ROWS;

  if (query === null) return NO_ROWS;
  // Until the answer is there the earlier rows that still fit stay, or the list would shut at every key.
  const fitting = rows.filter(({ label }) => label.toLowerCase().includes(query.toLowerCase()));
  return [...new Map(fitting.map((row) => [suggestionKey(row), row])).values()];
}
