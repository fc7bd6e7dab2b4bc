/*
 * Connects the state of the excerpt actions to what is on screen: the selection bubble while a
 * message is selected, and the derive sheet while a title is asked for. It decides whether the
 * text may be edited, saves edits, and hands unfinished ones to `keepSideText` where the caller
 * has given it. What is typed goes out with the stored text and those saved during this selection.
 */
import { useState } from "react";
import type { MarkedText } from "@/domain";
import type { ComposerSession } from "@/drafts/types";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import type { EditMessageInput } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { DeriveSheet } from "./DeriveSheet";
import { excerptActions } from "./excerptPick";
import { TextSelectionBubble } from "./TextSelectionBubble";
import type { ExcerptActions } from "./useExcerptActions";

interface ExcerptSurfacesProps {
  excerpts: ExcerptActions;
  /** The conversation is open for writing. */
  canModify: boolean;
  /**
   * Only success or failure counts; the resolved value is ignored.
   */
  editMessage: (input: EditMessageInput) => Promise<unknown>;
  keepSideText?: ComposerSession["keepSideText"];
}

/** All that the selection of a message's text shows: its bubble, and the sheet that derives. */
export function ExcerptSurfaces({ excerpts, canModify, editMessage, keepSideText }: ExcerptSurfacesProps) {
  const { strings } = useAppLanguage();
  const { selecting, deriving, copied } = excerpts;
  const own = selecting?.isOwn === true;
  // Editing takes both: the message is the user's own, and the conversation can be changed.
  // Without it the bubble gets no save handler.
  const editable = own && canModify;
  // Texts sent for saving since the selection opened. They go along with each kept edit, beside
  // the stored text.
  const [savedTexts, setSavedTexts] = useState<readonly string[]>([]);

  // The kept edit and the saved texts belong to this selection, so they are dropped before it
  // closes and don't reach the next one.
  function closeSelection() {
    keepSideText?.(null);
    setSavedTexts([]);
    excerpts.closeSelection();
  }
  function saveEdit(messageId: string, edited: MarkedText) {
    // Added before the write has ended, so that typing during the save is already kept with this
    // text in the list. It is trimmed, unlike the text that is sent.
    setSavedTexts([...savedTexts, edited.text.trim()]);
    // Both outcomes become a boolean and the promise doesn't reject on a refused write: true lets
    // the bubble finish, false keeps the edit open.
    return editMessage({ messageId, ...edited }).then(
      () => {
        announce(strings.edited);
        return true;
      },
      () => {
        showAlert(strings.edit, strings.nothingChanged);
        return false;
      },
    );
  }

  return (
    <>
      {selecting && (
        <TextSelectionBubble
          key={selecting.id}
          text={selecting.text}
          marks={selecting.marks}
          goesOn={selecting.goesOn}
          own={own}
          actions={excerptActions(editable, canModify)}
          copied={copied}
          onAction={(action, pick) => {
            // No edit is under way then, but one that ended unchanged is still kept.
            keepSideText?.(null);
            // Runs after the kept edit has been dropped, so an action that leaves this screen
            // leaves no edit behind.
            excerpts.run(action, pick);
          }}
          onSaveEdit={editable ? (edited) => saveEdit(selecting.id, edited) : undefined}
          onEdit={(typed) =>
            keepSideText?.({
              kind: "edit",
              messageId: selecting.id,
              storedText: selecting.text,
              savedTexts,
              ...typed,
            })
          }
          onClose={closeSelection}
        />
      )}
      {deriving && (
        <DeriveSheet
          key={`${deriving.source.id}:${deriving.pick.start}`}
          excerpt={deriving.pick.excerpt}
          busy={deriving.busy}
          onCancel={excerpts.cancelDerive}
          onDerive={excerpts.confirmDerive}
        />
      )}
    </>
  );
}
