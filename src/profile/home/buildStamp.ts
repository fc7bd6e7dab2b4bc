/*
 * Turns what the update service tells into one short line of text, and gives a line even when that
 * fails.
 */
import { updateService } from "@/platform/build";

/** Names the running build, for a report of a fault. */
export function buildStamp(): string {
  try {
    const service = updateService();
    const channel = service?.channel ?? "–";
    // Only an explicit false means an update; a missing service or a missing flag reads as
    // embedded.
    if (service?.embedded !== false) return `${channel} · embedded`;
    const { updateId, createdAt } = service;
    // Characters 5 to 15 of the ISO text are month to minute: "2026-12-17T16:56:00.000Z" becomes
    // "12-17 16:56". The time is UTC, hence the Z below.
    const created =
      createdAt === null ? "?" : new Date(createdAt).toISOString().slice(5, 16).replace("T", " ");
    return `${channel} · ${updateId?.slice(0, 8) ?? ""} · ${created}Z`;
  } catch {
    // An invalid date ends here too, because `toISOString` throws on it.
    return "unknown build";
  }
}
