import { normalizeMarks } from "./marks";
import { isTextMarkType, type TextMark } from "./markTypes";

/** The stored form of a normalised list: `[[start,end,type],…]`, or null for an empty one. */
export function serializeMarks(marks: readonly TextMark[]): string | null {
  return marks.length === 0 ? null : JSON.stringify(marks.map(({ start, end, type }) => [start, end, type]));
}

function readArray(json: string): unknown[] {
  try {
    const value: unknown = JSON.parse(json);
    return Array.isArray(value) ? value : [];
  } catch {
    return [];
  }
}

/** Reads the stored form for the given text, skipping whatever isn't a mark. */
export function parseMarks(json: string | null | undefined, text: string): TextMark[] {
  if (!json) return [];
  const marks = readArray(json).flatMap((triple): TextMark[] => {
    const [start, end, type]: unknown[] = Array.isArray(triple) ? triple : [];
    return typeof start === "number" && typeof end === "number" && isTextMarkType(type)
      ? [{ start, end, type }]
      : [];
  });
  return normalizeMarks(marks, text);
}
