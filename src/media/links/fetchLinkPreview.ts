import { type PageReader, readWebPage } from "@/platform/webPages";
import { hasPublicHost } from "./addresses";
import { type LinkPreview, parseLinkPreview } from "./parseLinkPreview";

/** Null for a page without a preview; "unanswered" when nothing could be learnt about it. Never rejects. */
export async function fetchLinkPreview(
  url: string,
  readPage: PageReader = readWebPage,
): Promise<LinkPreview | null | "unanswered"> {
  if (!hasPublicHost(url)) return null;
  const page = await readPage(url);
  return page === null || page === "unanswered" ? page : parseLinkPreview(page.text, url, page.url);
}
