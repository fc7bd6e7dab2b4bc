import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import type { HeadingMatch } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";

const MAX_SUGGESTIONS = 6;
const NO_ROWS: readonly HeadingMatch[] = [];

export const suggestionKey = ({ messageId, label }: HeadingMatch): string => `${messageId}:${label}`;

/** The newest headings that hold the partial name; none without one. */
export function useMentionSuggestions(query: string | null): readonly HeadingMatch[] {
  const db = useOptionalDatabase();
  const [rows, setRows] = useState(NO_ROWS);

  useEffect(() => {
    if (query === null || !db) return setRows(NO_ROWS);
    const searches = createGeneration();
    const isCurrent = searches.next();
    void db.plan
      .searchHeadings(query)
      .catch(() => NO_ROWS)
      .then((found) => isCurrent() && setRows(found));
    return searches.cancel;
  }, [query, db]);

  if (query === null) return NO_ROWS;
  // Until the answer is there the earlier rows that still fit stay, or the list would shut at every key.
  const fitting = rows.filter(({ label }) => label.toLowerCase().includes(query.toLowerCase()));
  return [...new Map(fitting.map((row) => [suggestionKey(row), row])).values()].slice(0, MAX_SUGGESTIONS);
}
