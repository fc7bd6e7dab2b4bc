/** The kind of whatever was thrown; empty for what is no error. */
export const nameOf = (error: unknown): string => (error instanceof Error ? error.name : "");

export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
