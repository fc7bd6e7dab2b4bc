import { SHARE_PATH } from "./serverPaths";

/**
 * The addresses that the service worker answers with the page that it keeps. Any other address of the host is the
 * server's to answer, such as a login page. So is the home's with a query, to which a login may return; without one it is
 * a file of the build.
 */
export const SCREEN_ADDRESSES = [SHARE_PATH, ...__SCREEN_PATHS__].map(
  (path) => new RegExp(`^${path.replace(/\[.+?\]/g, "[^/]+")}/?(\\?|$)`),
);
