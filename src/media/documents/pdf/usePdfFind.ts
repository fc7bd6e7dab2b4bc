import { useEffect, useState } from "react";
import { systemTimers } from "@/platform/timers";
import { nextFindRequest, type PdfFindRequest, type PdfFindResult } from "./findRequest";

const TYPING_RESTS_MS = 250;

export type PdfFind = ReturnType<typeof usePdfFind>;

/** The find field's text, the command that it has led to, and the answer to that. */
export function usePdfFind() {
  const [text, setText] = useState("");
  const [request, setRequest] = useState<PdfFindRequest | null>(null);
  const [result, setResult] = useState<PdfFindResult | null>(null);
  useEffect(() => {
    // A step taken just before has already begun this very search.
    const search = (last: PdfFindRequest | null) =>
      last?.query === text.trim() ? last : nextFindRequest(last, "first", text);
    return systemTimers.after(TYPING_RESTS_MS, () => setRequest(search));
  }, [text]);
  return {
    text,
    setText,
    request,
    /** Null while the last answer is to an older query. */
    result: result?.query && result.query === request?.query ? result : null,
    setResult,
    step: (direction: "next" | "previous") =>
      setRequest((last) => nextFindRequest(last, direction, last?.query || text)),
  };
}
