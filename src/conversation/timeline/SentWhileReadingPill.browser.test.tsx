/*
 * Renders the pill for a long text, a captioned photo and a document, and checks its name, its
 * click, its height and its file icon.
 */
import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import type { Asset } from "@/repositories/client";
import { renderThemed } from "@/testing/render";
import { SentWhileReadingPill } from "./SentWhileReadingPill";

/**
 * The cast covers for the missing fields, so a pill that reads another one would get undefined
 * here.
 */
const one = (kind: Asset["kind"]) => [{ kind, storageKey: "m-1" } as Asset];

it.each([
  ["a long text", { text: "Far away. ".repeat(40), assets: [] }, /^Show sent message: Far away/, false],
  ["a photo", { text: "Tiles", assets: one("image") }, "Show sent message: Photo · Tiles", false],
  ["a document", { text: null, assets: one("file") }, /^Show sent message: \w+$/, true],
])("names %s on one line, and leads to it", async (_, message, name, fileIcon) => {
  const onPress = vi.fn();
  await renderThemed(<SentWhileReadingPill message={message} onPress={onPress} />);
  const pill = page.getByRole("button", { name });
  await pill.click();
  expect(onPress).toHaveBeenCalledOnce();
  // The long text has 400 characters; a second line would push the pill past its least height.
  expect((pill.element() as HTMLElement).offsetHeight).toBe(40);
  expect(page.getByTestId("sent-while-reading-file").query() !== null).toBe(fileIcon);
});
