import { SHARE_PATH } from "@/platform/serverPaths";

const SHARE_SEGMENT = new RegExp(`(^|[/:])${SHARE_PATH.slice(1)}($|[/?#])`);

/** Every path that opens the app passes here first. What another app shares is taken in on the home. */
export function redirectSystemPath({ path }: { path: string }): string {
  return SHARE_SEGMENT.test(path) ? "/" : path;
}
