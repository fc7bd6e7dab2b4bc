/*
 * Shortens a web address for display. An address that fits is returned untouched; otherwise the
 * host leads and the decoded last path piece takes the room left, with a cut host or text as the
 * fallback.
 */
import { withoutWww } from "./links";
import { snapOffset } from "./text";
import { splitWebAddress } from "./webAddresses";

const MIN_NAME_ROOM = 8;

function shortened(text: string, maximum: number): string {
  // One unit is kept for the ellipsis, and snapping down avoids cutting a surrogate pair.
  return text.length <= maximum ? text : `${text.slice(0, snapOffset(text, maximum - 1, "down"))}…`;
}

function decoded(piece: string): string {
  try {
    return decodeURIComponent(piece);
  } catch {
    // A malformed escape such as "%E0%" throws, so the piece is shown as written.
    return piece;
  }
}

/** A long address as its host and the last piece of its path, in about `maximum` units. */
export function compactLinkLabel(url: string, maximum = 44): string {
  if (url.length <= maximum) return url;
  const parts = splitWebAddress(url);
  if (!parts) return shortened(url, maximum);
  const host = withoutWww(parts.authority);
  const pieces = parts.path.split(/[/\\]/).filter(Boolean);
  const name = decoded(pieces.at(-1) ?? "").replace(/\.(?:html?|php|aspx?)$/i, "");
  if (!name || host.length > maximum) return shortened(host, maximum);
  const lead = host + (pieces.length > 1 ? " › … › " : " › ");
  const room = maximum - lead.length;
  return room < MIN_NAME_ROOM ? `${host} › …` : lead + shortened(name, room);
}
