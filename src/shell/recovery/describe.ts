/*
 * Turns failures into words for the recovery screens: an open error into copy and whether to offer
 * a retry, any thrown value into one line.
 */
import { snapOffset } from "@/domain";
import type { DatabaseOpenError } from "@/repositories/client";
import { MIGRATION_FAILED_COPY, NEWER_SCHEMA_COPY, OPEN_FAILED_COPY } from "@/strings/recovery";

const DETAIL_MAX = 240;

export function describeDatabaseOpenError({ kind }: Pick<DatabaseOpenError, "kind">) {
  if (kind === "newer_schema") return { ...NEWER_SCHEMA_COPY, canRetry: false };
  return { ...(kind === "migration" ? MIGRATION_FAILED_COPY : OPEN_FAILED_COPY), canRetry: true };
}

/** Whatever was thrown, as one line of at most 240 units. */
export function errorDetail(value: unknown): string | null {
  if (value === null || value === undefined) return null;
  const whole =
    value instanceof Error ? `${value.name}: ${value.message}` : `${typeof value}: ${String(value)}`;
  const line = whole.replace(/\s+/g, " ").trim();
  // One unit is kept for the ellipsis. The cut falls at 239, or at 238 if an emoji straddles it.
  return line.length > DETAIL_MAX ? `${line.slice(0, snapOffset(line, DETAIL_MAX - 1, "down"))}…` : line;
}
