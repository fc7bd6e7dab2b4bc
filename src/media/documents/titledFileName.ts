import { splitGraphemes } from "@/domain";

// File systems allow 255 bytes; the rest is left for the ending and for the number of a second download.
const MAX_NAME_BYTES = 200;

function cutToBytes(name: string): string {
  const encoder = new TextEncoder();
  let kept = "";
  for (const grapheme of splitGraphemes(name)) {
    if (encoder.encode(kept + grapheme).length > MAX_NAME_BYTES) break;
    kept += grapheme;
  }
  return kept;
}

/** A name that every file system takes: the whole title, and the ending. */
export function titledFileName(title: string, ending: string): string {
  const safe = title.replace(/[\\/:*?"<>|]+/g, "-");
  return `${cutToBytes(safe.trim()).trimEnd() || "document"}.${ending}`;
}
