/*
 * Shows a short text near the top of the screen, announces it, and removes itself when its timer
 * ends. The reason picks the text through a table, and the position follows the safe area and the
 * header's inset.
 */
import { useEffect, useState } from "react";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { announce } from "@/platform/announce";
import { systemTimers } from "@/platform/timers";
import { safeAreaInsets } from "@/platform/window";
import type { StringKey, StringTable } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { TargetUnavailable } from "./data/itemsState";
import styles from "./TargetUnavailableNotice.module.css";

const SHOWN_MS = 4000;

const LEAST_HEADER = 56;

/** How far from the top of the screen a passing notice stands: under the header, or where one would be. */
function feedbackTop(safeTop: number, headerInset: number | undefined, gap: number): number {
  // A missing, NaN or infinite inset counts as 0. With a safe top of 47 and a gap of 8 the notice
  // then stands at 47 + 56 + 8 = 111; an inset of 120 puts it at 128.
  const header = headerInset !== undefined && Number.isFinite(headerInset) ? headerInset : 0;
  return Math.max(safeTop + LEAST_HEADER, header) + gap;
}

type Reason = TargetUnavailable["reason"];

/**
 * The Record type makes a new reason without a text a type error.
 */
const TEXTS: Record<Reason, StringKey> = {
  deleted: "targetDeleted",
  conversation_deleted: "targetConversationDeleted",
  moved: "targetMoved",
  not_found: "targetUnavailable",
  unknown: "targetUnavailable",
};

export function targetUnavailableText(reason: Reason, strings: StringTable): string {
  return strings[TEXTS[reason]];
}

/** Says for four seconds why a message can't be shown. A new key shows it again. */
export function TargetUnavailableNotice({
  reason,
  topInset,
}: {
  reason?: { reason: Reason } | null;
  topInset?: number;
}) {
  // No reason reads as unknown, which shares its text with not_found.
  const text = targetUnavailableText(reason?.reason ?? "unknown", useAppLanguage().strings);
  const safeTop = useStore(safeAreaInsets, (insets) => insets.top);
  const [over, setOver] = useState(false);
  useEffect(() => {
    if (over) return;
    // The drawn notice is hidden from assistive technology, so this call is what makes the text
    // heard.
    announce(text);
    // The returned value serves as the effect's cleanup, so a text that changes while shown is
    // announced and gets its own four seconds.
    return systemTimers.after(SHOWN_MS, () => setOver(true));
  }, [text, over]);

  if (over) return null;
  return (
    <div
      aria-hidden="true"
      className={styles.position}
      style={{ top: feedbackTop(safeTop, topInset, spacing.sm) }}
      data-testid="target-feedback-position"
    >
      <Text variant="callout" cap={2} align="center" className={styles.notice}>
        {text}
      </Text>
    </div>
  );
}
