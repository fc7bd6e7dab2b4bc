import { readFile } from "@/platform/files/pageFiles";
import { clipboardImageAvailable, copyPng } from "@/platform/input/clipboardImages";

/** A clipboard takes no other kind of picture. */
async function asPng(uri: string): Promise<Blob> {
  const [file, { manipulateImage }] = await Promise.all([
    readFile(uri),
    import("@/platform/files/manipulateImage"),
  ]);
  if (!file) throw new Error("the picture is missing");
  return (await manipulateImage(file, [], { type: "image/png" })).content;
}

/** Puts the picture at a file address on the clipboard, and answers whether that worked. Call it inside the press. */
export async function copyImageToClipboard(uri: string): Promise<boolean> {
  return clipboardImageAvailable() && copyPng(asPng(uri));
}
