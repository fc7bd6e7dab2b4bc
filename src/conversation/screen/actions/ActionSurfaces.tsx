import type { Ref } from "react";
import { useBackHandler } from "@/design/useBackHandler";
import { DeleteMessageCard } from "@/message/DeleteMessageCard";
import { useDatabase } from "@/shell/DatabaseProvider";
import { MessageActionsContext } from "../../cell/contexts";
import { ExcerptSurfaces } from "../../operations/excerpts/ExcerptSurfaces";
import { type MessageMenuHandle, NativeMessageMenu } from "../../operations/NativeMessageMenu";
import { timelineIsActive } from "../presentation";
import type { ScreenProps } from "../useConversationScreen";

/** Back cancels, so that it never leaves the screen from under the question. */
function DeleteConfirmation({ confirm, onClose }: { confirm(): void; onClose(): void }) {
  useBackHandler(true, onClose);
  return <DeleteMessageCard confirm={confirm} onClose={onClose} />;
}

/** The cards and sheets of the actions on one message. */
export function ActionSurfaces({ screen, menuRef }: ScreenProps & { menuRef: Ref<MessageMenuHandle> }) {
  const db = useDatabase();
  const { host, focusHost, excerpts, deleteAsk, closeDeleteAsk } = screen.actions;
  return (
    <>
      {deleteAsk && <DeleteConfirmation confirm={deleteAsk.confirm} onClose={closeDeleteAsk} />}
      <MessageActionsContext value={timelineIsActive(screen.presentation) ? host : focusHost}>
        <NativeMessageMenu ref={menuRef} onAction={host.run} />
      </MessageActionsContext>
      <ExcerptSurfaces excerpts={excerpts} canModify={screen.canModify} editMessage={db.editMessage} />
    </>
  );
}
