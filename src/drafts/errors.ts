/**
 * Thrown for a call that the composer's mode or a running send rules out; `name` tells the two
 * apart.
 */
export class ComposerModeError extends Error {
  override readonly name = "ComposerModeError";
  constructor(neededMode: "compose" | "edit") {
    super(`composer is not in ${neededMode} mode`);
  }
}

export class SendInProgressError extends Error {
  override readonly name = "SendInProgressError";
  constructor() {
    super("a send is already in progress for this conversation");
  }
}
