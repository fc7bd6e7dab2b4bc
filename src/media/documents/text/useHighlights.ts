import { useEffect, useState } from "react";
import type { TextMark, TextRange } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { useDatabase } from "@/shell/DatabaseProvider";

/** The highlights stored with an attachment, as offsets into the text read from it. */
export function useHighlights(assetId: string, text: string) {
  const { assetTextMarks } = useDatabase();
  const [highlights, setHighlights] = useState<readonly TextMark[]>([]);
  useEffect(() => {
    const loads = createGeneration();
    const isCurrent = loads.next();
    assetTextMarks.list(assetId).then(
      (marks) => isCurrent() && setHighlights(marks),
      // The text can be read without them.
      () => {},
    );
    return loads.cancel;
  }, [assetTextMarks, assetId]);

  /** A range that is wholly highlighted loses its highlight; any other gains it. */
  async function toggle(range: TextRange) {
    const answer = await assetTextMarks.toggle(assetId, range, "highlight", text);
    setHighlights(answer.marks);
    return answer;
  }
  return { highlights, toggle };
}
