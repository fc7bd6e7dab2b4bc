/*
 * Joins the preview of a combination to its screen: sheet state and handlers come from the
 * selection flow, the backdrop from the screen, and the children are rendered inside.
 */
import type { ReactNode } from "react";
import { MergePreview } from "../../operations/merge/MergePreview";
import type { ScreenProps } from "../useConversationScreen";

export function ScreenMergePreview({ screen, children }: ScreenProps & { children: ReactNode }) {
  const { sheet, flow } = screen.selection;
  return (
    <MergePreview
      sheet={sheet}
      backdrop={screen.backdrop.chatBackdrop}
      onTextChange={flow.changeText}
      onConfirm={flow.confirm}
      onRequestClose={flow.closeSheet}
      onClose={flow.dismissSheet}
    >
      {children}
    </MergePreview>
  );
}
