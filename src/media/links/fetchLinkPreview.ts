import { hasPublicHost } from "@/domain";
import { type PageReader, readWebPage } from "@/platform/webPages";
import { type LinkPreview, parseLinkPreview } from "./parseLinkPreview";

/** The link as a browser would ask for it; null when it holds a password, whole or half-typed. */
function withoutSecrets(url: string): string | null {
  try {
    const { username, password } = new URL(url);
    // What follows "#" may be the key of an encrypted file.
    return username || password ? null : url.replace(/#.*/s, "");
  } catch {
    return null;
  }
}

/** Null for a page without a preview; "unanswered" when nothing could be learnt about it. Never rejects. */
export async function fetchLinkPreview(
  url: string,
  readPage: PageReader = readWebPage,
): Promise<LinkPreview | null | "unanswered"> {
  const address = withoutSecrets(url);
  if (!address || !hasPublicHost(address)) return null;
  const page = await readPage(address);
  return page === null || page === "unanswered" ? page : parseLinkPreview(page.text, url, page.url);
}
