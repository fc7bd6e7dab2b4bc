/*
 * Shows a short banner for the outcome of adding a calendar event. A table maps the outcome to a
 * string's key and a lifetime, so a new outcome needs an entry there.
 */
import { UndoFeedback } from "@/design/banner/UndoFeedback";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { CalendarEventOutcome } from "@/message/calendarEvent";
import { useAppLanguage } from "@/strings/useAppLanguage";

/**
 * Shared, so that "failed" and "unsupported" read the same. It stays for 4000 ms, the others for
 * 2400.
 */
const FAILURE = { text: "calendarFailed", lifetimeMs: 4000 } as const;
const BANNERS = {
  saved: { text: "calendarSaved", lifetimeMs: 2400 },
  canceled: { text: "calendarNotAdded", lifetimeMs: 2400 },
  "handed-off": { text: "calendarBack", lifetimeMs: 2400 },
  failed: FAILURE,
  unsupported: FAILURE,
} as const;

/** Tells what became of a calendar event. Give each outcome a key of its own. */
export function CalendarBanner({ outcome, onDismiss }: { outcome: CalendarEventOutcome; onDismiss(): void }) {
  const { strings } = useAppLanguage();
  // Serves both callbacks: there is nothing to undo here, so undo just dismisses.
  const dismiss = useLatestCallback(onDismiss);
  const { text, lifetimeMs } = BANNERS[outcome];
  return (
    <UndoFeedback
      text={strings[text]}
      icon={outcome === "saved" ? "check" : undefined}
      lifetimeMs={lifetimeMs}
      onUndo={dismiss}
      onDismiss={dismiss}
    />
  );
}
