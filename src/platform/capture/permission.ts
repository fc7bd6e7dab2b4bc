export interface PermissionAnswer {
  granted: boolean;
  /** A request can still show the browser's question. */
  canAskAgain: boolean;
  status: "granted" | "denied" | "undetermined";
  /** The access covers only what the person chose. */
  limited?: boolean;
}

export function permissionAnswer(state: PermissionState): PermissionAnswer {
  return {
    granted: state === "granted",
    canAskAgain: state !== "denied",
    status: state === "prompt" ? "undetermined" : state,
  };
}
