/*
 * Turns a page's markup into the title, description, picture and site name of a link preview. The
 * meta tags are first gathered into one map, from which each field takes the first key in its own
 * order of preference. Picture addresses are resolved against the page's base and kept only if
 * their host is public.
 */
import { hasPublicHost, hostOf } from "@/domain";
import { iconReference } from "./iconReference";
import { type Attributes, clean, readHead } from "./markup";
import { resolveUrl } from "./resolveUrl";

/** Stored as JSON under these names. */
export interface LinkPreview {
  /** The address that was asked for, not where it led. */
  url: string;
  title: string | null;
  description: string | null;
  image: string | null;
  site: string | null;
  /** `image` is the page's icon. Absent otherwise. */
  icon?: true;
}

const PICTURE_KEYS = [
  "og:image",
  "og:image:secure_url",
  "og:image:url",
  "twitter:image",
  "twitter:image:src",
];

function metaMap(tags: readonly Attributes[]): Map<string, string> {
  const contents = new Map<string, string>();
  for (const { property, name, content } of tags) {
    const key = (property ?? name)?.toLowerCase();
    // A blank tag doesn't claim its key, so a later one with content still counts. After that the
    // first one wins.
    if (key && content?.trim() && !contents.has(key)) contents.set(key, content);
  }
  return contents;
}

/** Null when the head has neither title, description nor picture. `finalUrl` is where redirects led. */
export function parseLinkPreview(page: string, url: string, finalUrl = url): LinkPreview | null {
  const head = readHead(page);
  const meta = metaMap(head.meta);
  const title = clean(meta.get("og:title") ?? meta.get("twitter:title") ?? head.title, 200);
  const description = clean(
    meta.get("og:description") ?? meta.get("twitter:description") ?? meta.get("description"),
    400,
  );

  // The page's `<base>` may itself be relative, so it is resolved against the address after
  // redirects, which also stands in when there is no usable base.
  const base = resolveUrl(head.base[0]?.href, finalUrl) ?? finalUrl;
  const publicAddress = (reference: string | undefined) => {
    const address = resolveUrl(reference, base);
    return address && hasPublicHost(address) ? address : null;
  };
  // A key whose address is refused gives null, and the search goes on to the next key.
  const picture = PICTURE_KEYS.map((key) => publicAddress(meta.get(key))).find(Boolean);
  const image = picture ?? publicAddress(iconReference(head.link));
  if (!title && !description && !image) return null;

  const site = clean(meta.get("og:site_name"), 80) ?? hostOf(url)?.replace(/^www\./, "") ?? null;
  return { url, title, description, image, site, ...(image && !picture ? { icon: true } : null) };
}
