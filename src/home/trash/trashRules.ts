/*
 * Orders the trashed conversations and words what is said about each of them. Both parts measure
 * time with trashDaysLeft from a now that the caller passes in, so the results follow from the
 * arguments.
 */
import { trashDaysLeft } from "@/domain";
import type { TrashedConversation } from "@/repositories/client";
import { countText } from "@/strings/counts";
import type { AppLanguage } from "@/strings/language";
import type { StringTable } from "@/strings/table";

export type TrashOrder = "newest" | "oldest" | "expiring";

const EXPIRING_DAYS = 7;
/**
 * Counted inclusively: with 3 days left a conversation is in danger, with 4 it isn't.
 */
const DANGER_DAYS = 3;

/** Equal times of deletion keep their order. "expiring" leaves out what has more than a week left. */
export function orderTrash<Row extends { deletedAt: number }>(
  rows: readonly Row[],
  order: TrashOrder,
  now: number,
): Row[] {
  // toSorted returns a new array. Below, filter has already made one, so sorting in place there
  // leaves the caller's rows alone too.
  if (order === "newest") return rows.toSorted((a, b) => b.deletedAt - a.deletedAt);
  return rows
    .filter(({ deletedAt }) => order === "oldest" || trashDaysLeft(deletedAt, now) <= EXPIRING_DAYS)
    .sort((a, b) => a.deletedAt - b.deletedAt);
}

/**
 * Zero and negative values both read as today, so an overdue conversation never shows a negative
 * count.
 */
export function trashCountdown(daysLeft: number, strings: StringTable): string {
  if (daysLeft <= 0) return strings.trashToday;
  return countText(strings, "erasedInDays", daysLeft);
}

/** What is said about a conversation in the Recycle Bin. */
export function trashTexts(
  { title, deletedAt, messageCount }: TrashedConversation,
  now: number,
  language: AppLanguage,
) {
  const { strings } = language;
  const daysLeft = trashDaysLeft(deletedAt, now);
  const countdown = trashCountdown(daysLeft, strings);
  // A title of nothing but spaces is trimmed to an empty string and falls back to the untitled
  // text, just like a missing one.
  return {
    name: title?.trim() || strings.untitled,
    countdown,
    facts: `${countText(strings, "messages", messageCount)} · ${countdown}`,
    inDanger: daysLeft <= DANGER_DAYS,
  };
}
