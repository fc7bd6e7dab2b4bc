/** Why the notebook isn't shown in this page. */
export type Notice =
  | { kind: "insecure" | "unsupported" | "otherTabSilent" | "storeStuck" }
  | { kind: "openElsewhere" | "storeUnavailable" | "storeFull" | "storeStopped"; act(): void };

/** What the start-up can put on the screen. It arrives with the app's modules. */
export interface Frame {
  /** Resolves when the first draw has all that it needs. */
  prepare(): Promise<void>;
  showApp(): void;
  /** Takes the app off the screen before it returns. */
  showNotice(notice: Notice): void;
}
