import { CALLER_HEADER, PAGE_PATH, type PageAnswer, PICTURE_PATH } from "./serverPaths";

// No page may read a foreign one, so our server fetches for it.

/** The server's own deadline, with room for its queue and for a slow way to it. */
const PATIENCE_MS = 20_000;

export interface WebPage {
  /** The address after all redirects. */
  url: string;
  text: string;
}

/** "unanswered" says nothing about the page: the device is offline, or the server is away, busy or another. */
export type PageReader = (url: string) => Promise<WebPage | null | "unanswered">;

/** Null for an address that gives no readable public page. Never rejects. */
export const readWebPage: PageReader = async (url) => {
  try {
    const response = await fetch(PAGE_PATH, {
      method: "POST",
      headers: { "Content-Type": "application/json", [CALLER_HEADER]: "page" },
      body: JSON.stringify({ url }),
      signal: AbortSignal.timeout(PATIENCE_MS),
    });
    if (!response.ok) return "unanswered";
    const answer: PageAnswer = await response.json();
    if ("text" in answer) return answer.text === null ? null : { url: answer.url, text: answer.text };
    // A server on the device itself goes offline with it, and may take that for an unknown name.
    return answer.failure === "failed" && navigator.onLine ? null : "unanswered";
  } catch {
    return "unanswered";
  }
};

/** The browser's cache keeps it on the disk. Null when there is none; never rejects. */
export async function readWebPicture(url: string): Promise<Blob | null> {
  try {
    const signal = AbortSignal.timeout(PATIENCE_MS);
    const response = await fetch(`${PICTURE_PATH}?${new URLSearchParams({ url })}`, { signal });
    return response.headers.get("Content-Type")?.startsWith("image/") ? await response.blob() : null;
  } catch {
    return null;
  }
}
