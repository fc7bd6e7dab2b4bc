/*
 * Renders what an action on a message brings up: the question before a deletion, the message menu
 * and the excerpt surfaces. The state behind them lives in `screen.actions`; this code adds the
 * database and the conversation's draft session that the excerpts need.
 */
import type { Ref } from "react";
import { useBackHandler } from "@/design/useBackHandler";
import { DeleteMessageCard } from "@/message/DeleteMessageCard";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MessageActionsContext } from "../../cell/contexts";
import { ExcerptSurfaces } from "../../operations/excerpts/ExcerptSurfaces";
import { type MessageMenuHandle, NativeMessageMenu } from "../../operations/NativeMessageMenu";
import { timelineIsActive } from "../presentation";
import type { ScreenProps } from "../useConversationScreen";

interface DeleteConfirmationProps {
  /** The message's originals return when it goes. */
  isCombined: boolean;
  /**
   * Carries out the deletion. It doesn't clear the question, which is what `onClose` is for.
   */
  confirm(): void;
  onClose(): void;
}

/** Back cancels, so that it never leaves the screen from under the question. */
function DeleteConfirmation({ isCombined, ...card }: DeleteConfirmationProps) {
  const { strings } = useAppLanguage();
  // The handler is on for as long as the question is mounted, so it needs no condition of its own.
  useBackHandler(true, card.onClose);
  return <DeleteMessageCard body={isCombined ? strings.undoCombineBody : undefined} {...card} />;
}

/** The cards and sheets of the actions on one message. */
export function ActionSurfaces({ screen, menuRef }: ScreenProps & { menuRef: Ref<MessageMenuHandle> }) {
  const db = useDatabase();
  const session = useComposerDraftStore().session(screen.conversationId);
  // `host` and `focusHost` differ only in `canMerge`, so the menu offers abilities that suit the
  // place it opens in, while `host.run` serves both.
  const { host, focusHost, excerpts, deleteAsk, closeDeleteAsk } = screen.actions;
  return (
    <>
      {deleteAsk && <DeleteConfirmation {...deleteAsk} onClose={closeDeleteAsk} />}
      <MessageActionsContext value={timelineIsActive(screen.presentation) ? host : focusHost}>
        <NativeMessageMenu ref={menuRef} onAction={host.run} />
      </MessageActionsContext>
      <ExcerptSurfaces
        excerpts={excerpts}
        canModify={screen.canModify}
        editMessage={db.editMessage}
        keepSideText={session.keepSideText}
      />
    </>
  );
}
