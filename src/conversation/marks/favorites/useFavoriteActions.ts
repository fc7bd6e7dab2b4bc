/*
 * Holds the selection state of a conversation's favourites and the actions on them: delete, copy
 * and unfavourite. Deleting runs from `askToDelete`, which words the question and places it, to
 * `remove`, which calls the repository and holds `deleting` up until that has ended. The three
 * actions take the entries as an argument, so the same code serves one favourite or all those
 * picked. They differ in what they leave behind: a successful deletion and an unfavouring empty
 * the picks, while a confirmed copy ends selection mode.
 */
import { type RefObject, useState } from "react";
import { confirm } from "@/design/alerts/confirm";
import { toggled } from "@/lib/toggled";
import { showAlert } from "@/platform/alert";
import { deleteChosenMessages, type MarkedMessage, PartlyDeletedError } from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { useDatabase } from "@/shell/DatabaseProvider";
import { countText } from "@/strings/counts";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { deletionTexts } from "@/strings/web/deletion";
import { measureAnchor, useCallout } from "@/surfaces/callouts/useCallout";
import { copyAndConfirm, showCopied } from "../../operations/copy";
import type { LiveMarks } from "../useConversationMarks";

/** What "Copy" would take; without it, it isn't offered, for it would only empty the clipboard. */
export const textToCopy = (entries: readonly MarkedMessage[]): string =>
  entries.flatMap(({ text }) => (text?.trim() ? text : [])).join("\n\n");

export type Anchor = RefObject<Element | null>;

/** What can be done to favourites, one at a time or to those picked. */
export function useFavoriteActions(conversationId: string, marks: LiveMarks) {
  const db = useDatabase();
  const callout = useCallout();
  const { strings } = useAppLanguage();
  const texts = useWebTexts(deletionTexts);
  /** Null outside selection mode. */
  const [pickedIds, setPickedIds] = useState<ReadonlySet<string> | null>(null);
  const [deleting, setDeleting] = useState(false);
  // Null stays null here, so acting on a single favourite outside selection mode doesn't switch
  // that mode on. Inside it, the picks are emptied and the mode stays.
  const clearPicks = () => setPickedIds((ids) => ids && new Set());

  function remove(messageIds: readonly string[]) {
    setDeleting(true);
    // The picks are cleared only on success; after a failure they stay, so the same ones can be
    // tried again. The failure handler turns the rejection into an alert, and so the last step
    // runs after either outcome and lowers `deleting`.
    void deleteChosenMessages(db, { conversationId, messageIds })
      .then(clearPicks, (error) =>
        error instanceof PartlyDeletedError
          ? alertFailure(error, strings.deleteMessagesFailed)
          : showAlert(strings.deleteFailedNothing),
      )
      .then(() => setDeleting(false));
  }

  /** A search may hide some of them, so it says how many there are. */
  function questionBefore(entries: readonly MarkedMessage[]) {
    // One entry with a merge id is enough to change the wording for all of them.
    const areCombined = entries.some(({ mergeId }) => mergeId !== null);
    if (entries.length === 1)
      return {
        title: strings.deleteMessageQuestion,
        message: areCombined ? strings.undoCombineBody : strings.deleteMessageBody,
      };
    // With a combined message among them, this text isn't replaced but set into the `{text}` slot
    // of the template about the originals.
    const text = strings.deleteFavoritesBody;
    return {
      title: countText(strings, "deleteMessages", entries.length),
      message: areCombined ? fillTemplate(texts.originalsReturn, { text }) : text,
    };
  }

  /** Asks beside the anchor, and in an alert where there is no place for that. */
  async function askToDelete(entries: readonly MarkedMessage[], at: Anchor) {
    // An empty list would make a question about nothing, and a second deletion may not start while
    // one is running.
    if (deleting || entries.length === 0) return;
    const question = questionBefore(entries);
    // The ids are taken from the entries that the question counted, so a change to the live list
    // while it is open doesn't alter what gets deleted.
    const onSelect = () => remove(entries.map(({ messageId }) => messageId));
    const anchor = await measureAnchor(at);
    const actions = [{ id: "delete", title: strings.delete, destructive: true }];
    if (callout && anchor) callout.show({ ...question, anchor, actions, onSelect });
    else confirm({ ...question, action: strings.delete, destructive: true }, onSelect);
  }

  function copy(entries: readonly MarkedMessage[]) {
    // The callback runs only when the clipboard took the text. When it is refused, selection mode
    // and the picks remain.
    void copyAndConfirm(textToCopy(entries), () => {
      showCopied();
      setPickedIds(null);
    });
  }

  function unfavorite(entries: readonly MarkedMessage[]) {
    // Each toggle returns at once and reports its own failure, so the picks are cleared before the
    // marks are stored.
    for (const { messageId } of entries) marks.toggle(messageId, "favorite", false);
    clearPicks();
  }

  return {
    pickedIds,
    /** Those still in the list, the most recently marked first. */
    picked: marks.favorites.filter(({ messageId }) => pickedIds?.has(messageId)),
    deleting,
    // Selecting starts with an empty set rather than null, for null is what means that the mode is
    // off.
    setSelecting: (selecting: boolean) => setPickedIds(selecting ? new Set() : null),
    // Does nothing outside selection mode, where there is no set to change.
    togglePick: (id: string) => setPickedIds((ids) => ids && toggled(ids, id)),
    askToDelete,
    copy,
    unfavorite,
  };
}

export type FavoriteActions = ReturnType<typeof useFavoriteActions>;
