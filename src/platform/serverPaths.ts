// What the page, the service worker and the server agree on. All three read this file, so it imports nothing.

export const PAGE_PATH = "/api/page";
export const PICTURE_PATH = "/api/picture";
/** Where the system posts what another app shares. */
export const SHARE_PATH = "/share";

/** Only a page of our own origin can send it. */
export const CALLER_HEADER = "x-orvelline";

export type PageAnswer =
  /** `url` is the address after all redirects. There is no text for a bad status, type or length. */
  | { status: number; type: string; url: string; text: string | null }
  /** "offline": the server itself has no network. */
  | { failure: "failed" | "offline" };
