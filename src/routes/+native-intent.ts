const SHARE_INTAKE_SEGMENT = /(^|[/:])share-intake($|[/?#])/;

/** Every path that opens the app passes here first. What another app shares is taken in on the home. */
export function redirectSystemPath({ path }: { path: string }): string {
  return SHARE_INTAKE_SEGMENT.test(path) ? "/" : path;
}
