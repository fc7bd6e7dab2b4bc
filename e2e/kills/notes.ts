// The notebook of the file kills: numbered notes with two attachments each, of which only the newest few stay.

export const NOTES_KEPT = 3;

/** What the page begins, or what was answered as done. The number is a note's; for a save, that of the newest. */
export type Step = "importing" | "sending" | "sent" | "erasing" | "erased" | "saving" | "saved";

export interface FoundNote {
  number: number;
  /** Of each attachment: whether its bytes are the right ones. */
  files: ("whole" | "missing" | "wrong")[];
}

function bytesOf(mark: number, size: number): Uint8Array<ArrayBuffer> {
  return new Uint8Array(size).map((_, at) => mark + at * 31 + (at >> 8));
}

/**
 * A document, some larger than one piece of a copy, and a photo. Neighbours share their photo, and it comes again
 * after it was erased, so a file is imported while the same one is in use, being deleted, and gone.
 */
export const filesOf = (number: number) => ({
  document: bytesOf(number, (number % 4 === 0 ? 1_500_000 : 30_000) + (number % 1000)),
  photo: bytesOf(Math.floor(number / 2) % 3, 60_000),
});
