/*
 * Holds the state of the sheet for a new conversation and hands the home its props, or null while
 * it isn't shown. A commit creates the conversation and sets createdId, which turns visible false;
 * the closing sheet then calls onCancel, and that opens the conversation. So onCancel ends both
 * ways out, and createdId tells them apart.
 */
import { useEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { keyboard } from "@/platform/keyboard/keyboard";
import { focusWaitingField } from "@/platform/keyboard/waitingField";
import { useIsFocused } from "@/shell/navigation/navigation";
import { useProfileSidebar } from "@/shell/profileSidebar";
import { lazyViews } from "../lazyViews";
import type { HomeOperations } from "../operations/homeOperations";
import type { NewConversationSheetProps } from "./NewConversationSheet";
import { clearNewConversationDraft } from "./newConversationDraft";

/** Lends the home's action to the drawer's Create while the home is on top. */
function useDrawerCreate(ready: boolean, show: () => void): void {
  const registerCreate = useProfileSidebar()?.registerCreate;
  // The hook stands before &&, so that it runs on every render.
  const offered = useIsFocused() && ready;
  useEffect(() => (offered ? registerCreate?.(show) : undefined), [offered, registerCreate, show]);
}

/** From the press that shows the sheet to the new conversation, which opens once the sheet has closed. */
export function useNewConversation(operations: HomeOperations, onOpenConversation: (id: string) => void) {
  const [shown, setShown] = useState(false);
  const [saving, setSaving] = useState(false);
  const [createdId, setCreatedId] = useState<string | null>(null);
  const show = useLatestCallback(() => {
    if (!lazyViews.newConversation.loaded.getSnapshot()) focusWaitingField();
    setShown(true);
  });
  useDrawerCreate(!saving, show);

  const sheet: NewConversationSheetProps = {
    visible: createdId === null,
    saving,
    async onCommit(title, note) {
      // One goes on writing in the conversation.
      focusWaitingField({ atDesk: true });
      setSaving(true);
      const id = await operations.create(title, note);
      // Null means that nothing was created: the sheet stays open and can be used again.
      if (id === null) return setSaving(false);
      // Must come before the sheet closes, since its last write is dropped only after a clear.
      clearNewConversationDraft();
      setCreatedId(id);
    },
    onCancel() {
      if (createdId === null) keyboard.dismiss();
      setShown(false);
      setSaving(false);
      setCreatedId(null);
      // Still the id of this render, although the state was just set to null.
      if (createdId !== null) onOpenConversation(createdId);
    },
  };
  return { show, saving, sheet: shown ? sheet : null };
}
