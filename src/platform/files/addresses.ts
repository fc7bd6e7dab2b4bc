/** Every file is named by a lasting "file://" text, which only this folder resolves. */

export const DOCUMENTS_URI = "file:///documents";
/** Temporary files: nothing in here is missed when it goes. */
export const CACHE_URI = "file:///cache";

/** The directory beside these in which the databases lie. */
export const DATABASE_FOLDER = "SQLite";

const SCHEME = "file:///";

/** The address of an entry below a directory. A name may hold any character. */
export function fileUri(directoryUri: string, ...names: string[]): string {
  const encoded = names.map((name) => encodeURIComponent(name.replace(/\p{Surrogate}/gu, "\uFFFD")));
  return [directoryUri, ...encoded].join("/");
}

export const fileNameOf = (uri: string): string => decodeURIComponent(uri.slice(uri.lastIndexOf("/") + 1));

export const isAtOrBelow = (uri: string, other: string): boolean =>
  uri === other || uri.startsWith(`${other}/`);

/** The names that lead to a private file. The database lies outside both roots, so no address reaches it. */
export function privatePath(uri: string): string[] {
  const isPrivate = isAtOrBelow(uri, DOCUMENTS_URI) || isAtOrBelow(uri, CACHE_URI);
  const names = isPrivate ? uri.slice(SCHEME.length).split("/").map(decodeURIComponent) : [""];
  if (names.some((name) => /^\.{0,2}$|[/\\]/.test(name)))
    throw new Error("not the address of a private file");
  return names;
}

/** The address under which a stored payload is read with a name of its own. Nothing is copied. */
export const namedCopyUri = (directoryUri: string, name: string): string =>
  fileUri(directoryUri, "named", name);

/** The payload behind the address of a named copy; any other address as it is. */
export const storedUri = (uri: string): string =>
  isAtOrBelow(uri, DOCUMENTS_URI) ? uri.replace(/\/named\/[^/]+$/, "/payload") : uri;
