import type { Ref } from "react";
import { useDatabase } from "@/shell/DatabaseProvider";
import { ExcerptSurfaces } from "../../operations/excerpts/ExcerptSurfaces";
import { type MessageMenuHandle, NativeMessageMenu } from "../../operations/NativeMessageMenu";
import type { ScreenProps } from "../useConversationScreen";
import { DeleteConfirmation } from "./DeleteConfirmation";

/** The cards and sheets of the actions on one message. */
export function ActionSurfaces({ screen, menuRef }: ScreenProps & { menuRef: Ref<MessageMenuHandle> }) {
  const db = useDatabase();
  const { host, excerpts, deleteAsk, closeDeleteAsk } = screen.actions;
  return (
    <>
      {deleteAsk && <DeleteConfirmation confirm={deleteAsk.confirm} onClose={closeDeleteAsk} />}
      <NativeMessageMenu ref={menuRef} onAction={host.run} />
      <ExcerptSurfaces excerpts={excerpts} canModify={screen.canModify} editMessage={db.editMessage} />
    </>
  );
}
