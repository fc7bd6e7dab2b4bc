/**
 * Resolves a reference found in a page to a full http or https address. The reference is joined to
 * the page's address first and dot segments are removed after that, from the path alone: query and
 * fragment are split off and put back unchanged.
 */
const WEB_ADDRESS = /^((https?:)\/\/[^/?#]*)([^?#]*)(.*)/is;

function absolute(reference: string, pageUrl: string): string | null {
  const [, origin, scheme, path = ""] = WEB_ADDRESS.exec(pageUrl) ?? [];
  if (!origin || !reference) return null;
  if (/^https?:\/\//i.test(reference)) return reference;
  if (reference.startsWith("//")) return scheme + reference;
  if (reference.startsWith("/")) return origin + reference;
  if (/^[a-z][a-z\d+.-]*:/i.test(reference)) return null;
  return origin + (path.slice(0, path.lastIndexOf("/") + 1) || "/") + reference;
}

function withoutDotSegments(path: string): string {
  const segments = path.split("/").slice(1);
  const kept: string[] = [];
  for (const segment of segments) {
    if (segment === "..") kept.pop();
    else if (segment !== ".") kept.push(segment);
  }
  // A path that ends in a dot segment names a folder: "/a/b/.." becomes "/a/", not "/a".
  if (/^\.\.?$/.test(segments.at(-1) ?? "")) kept.push("");
  return path && `/${kept.join("/")}`;
}

/** The http or https address that a reference in a page means; null for any other. */
export function resolveUrl(reference: string | undefined, pageUrl: string): string | null {
  const address = absolute((reference ?? "").trim(), pageUrl);
  const [, origin, , path = "", rest] = WEB_ADDRESS.exec(address ?? "") ?? [];
  return origin ? origin + withoutDotSegments(path) + rest : null;
}
