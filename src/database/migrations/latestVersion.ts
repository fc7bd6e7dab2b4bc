/** The version of the last migration. Written out, so that the page can know it without loading them all. */
export const LATEST_SCHEMA_VERSION = 26;
