import type { Ref } from "react";
import { ExcerptSurfaces } from "../../operations/excerpts/ExcerptSurfaces";
import { type MessageMenuHandle, NativeMessageMenu } from "../../operations/NativeMessageMenu";
import type { ConversationScreenProps } from "../screenProps";
import { CalendarBanner } from "./CalendarBanner";
import { DeleteConfirmation } from "./DeleteConfirmation";
import type { ScreenActions } from "./useScreenActions";

interface ActionSurfacesProps {
  screen: ConversationScreenProps;
  actions: ScreenActions;
  canModify: boolean;
  menuRef: Ref<MessageMenuHandle>;
}

/** The cards, sheets and banners of the actions on messages. A later one lies above an earlier one. */
export function ActionSurfaces({ screen, actions, canModify, menuRef }: ActionSurfacesProps) {
  const { deleteAsk, calendarFeedback } = actions;
  return (
    <>
      {deleteAsk && <DeleteConfirmation confirm={deleteAsk.confirm} onClose={actions.closeDeleteAsk} />}
      <NativeMessageMenu ref={menuRef} canModify={canModify} onAction={actions.onAction} />
      <ExcerptSurfaces
        excerpts={actions.excerpts}
        canModify={canModify}
        canMark={screen.markExcerpt !== undefined}
        editMessage={screen.editMessage}
      />
      {calendarFeedback && (
        <CalendarBanner
          key={calendarFeedback.key}
          outcome={calendarFeedback.outcome}
          onDismiss={actions.closeCalendarFeedback}
        />
      )}
    </>
  );
}
