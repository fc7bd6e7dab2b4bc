/**
 * Reduces a caught value to a label: a `TypeError` gives "TypeError", a thrown string "Unknown
 * error".
 */
export const errorName = (error: unknown): string => (error instanceof Error ? error.name : "Unknown error");
