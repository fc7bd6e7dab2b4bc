// Any web page can post here and hide where it comes from, so everything has a bound.

const MAX_WAITING_SHARES = 20;
/** Of those, as files may fill the disk. */
const MAX_WITH_FILES = 3;
const MAX_BODY_BYTES = 256 * 2 ** 20;
const MAX_FILE_BYTES = 50 * 2 ** 20;
/** More than a message holds, so that files which turn out unusable take no other's place. */
const MAX_FILES = 20;
/** More than a draft holds, so that the page still sees that it has to cut. */
const MAX_TEXT_LENGTH = 20_000;

export interface PostedShare {
  title: string;
  text: string;
  url: string;
  files: File[];
  /** How many items weren't kept. */
  refused: number;
}

const UNREADABLE: PostedShare = { title: "", text: "", url: "", files: [], refused: 1 };

async function formOf(request: Request): Promise<FormData | null> {
  // As a blob the body stays with the browser, on the disk if need be, until its size is known.
  const body = await request.blob();
  const headers = { "Content-Type": request.headers.get("Content-Type") ?? "" };
  return body.size > MAX_BODY_BYTES ? null : new Response(body, { headers }).formData();
}

/** What is kept of a posted form. Never rejects. */
export async function readPostedShare(request: Request): Promise<PostedShare> {
  const form = await formOf(request).catch(() => null);
  if (!form) return UNREADABLE;
  const textOf = (name: string) => {
    const value = form.get(name);
    // A form turns every line break into CR LF.
    return typeof value === "string" ? value.slice(0, MAX_TEXT_LENGTH).replace(/\r\n?/g, "\n") : "";
  };
  // A form without files sends one that is empty and has no name.
  const posted = form
    .getAll("files")
    .filter((file): file is File => typeof file !== "string" && (file.size > 0 || file.name !== ""));
  const files = posted.filter(({ size }) => size <= MAX_FILE_BYTES).slice(0, MAX_FILES);
  const refused = posted.length - files.length;
  return { title: textOf("title"), text: textOf("text"), url: textOf("url"), files, refused };
}

/** Those that go on waiting for an answer, of all in the order of their arrival. When too many wait, the oldest give way. */
export function stillWaiting<Share extends Pick<PostedShare, "files">>(shares: readonly Share[]): Share[] {
  const surplus = shares.filter(({ files }) => files.length > 0).slice(0, -MAX_WITH_FILES);
  return shares.filter((share) => !surplus.includes(share)).slice(-MAX_WAITING_SHARES);
}
