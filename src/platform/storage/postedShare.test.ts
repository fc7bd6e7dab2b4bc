/*
 * Feeds `stillWaiting` shares built from plain texts, and expects the texts that remain, in
 * unchanged order, to be the input without those named as gone.
 */
import { expect, test } from "vitest";
import { stillWaiting } from "./postedShare";

/**
 * A text that begins with "file" carries one empty file, as only the presence of files counts.
 */
const share = (text: string) => ({ text, files: text.startsWith("file") ? [new File([], text)] : [] });

test.each([
  ["four notes", ["a", "b", "c", "d"], []],
  ["a fourth with files", ["file 1", "a", "file 2", "b", "file 3", "file 4"], ["file 1"]],
  ["a 21st", Array.from({ length: 21 }, (_, index) => `note ${index}`), ["note 0"]],
])("of %s that wait, the oldest give way only where too many do", (_, texts, gone) => {
  expect(stillWaiting(texts.map(share)).map(({ text }) => text)).toEqual(
    texts.filter((text) => !gone.includes(text)),
  );
});
