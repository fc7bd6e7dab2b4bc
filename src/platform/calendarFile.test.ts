/*
 * Feeds awkward notes to `calendarEventText` and checks what comes out: escaped separators, no raw
 * line break, short lines, and no description without notes.
 */
import { expect, test } from "vitest";
import { calendarEventText } from "./calendarFile";

test("notes can't break out of their field, and long lines fold between characters", () => {
  // Each of these is four bytes in UTF-8 but two UTF-16 units, so counting units or cutting inside
  // a pair would fail the check below.
  const long = "🙂".repeat(40);
  const text = calendarEventText({ id: "1", now: 0, notes: `a;b,c\\\r\nEND:VEVENT\u0000\n${long}` });
  expect(text.replaceAll("\r\n ", "")).toContain(`DESCRIPTION:a\\;b\\,c\\\\\\nEND:VEVENT\\n${long}\r\n`);
  expect(text.split("\r\n").filter((line) => Buffer.byteLength(line) > 75 || !line.isWellFormed())).toEqual(
    [],
  );
  expect(calendarEventText({ id: "1", now: 0 })).not.toContain("DESCRIPTION");
});
