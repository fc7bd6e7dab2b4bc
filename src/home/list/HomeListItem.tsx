/*
 * Draws one conversation of the home list, wrapped in a swipe that deletes or archives it unless
 * selection mode is on. React skips the draw while each prop is the same by identity, so the
 * caller has to hand down the same `conversation` and `tags` objects as long as nothing in them
 * differs.
 */
import { memo } from "react";
import type { ConversationRowVM, Tag, TimelineProjectionRepository } from "@/repositories/client";
import { ConversationRow } from "../row/ConversationRow";
import type { ConversationActionHandler } from "../row/rowActions";
import { SwipeToDelete } from "../swipe/SwipeToDelete";

/** The same for every row, and each of fixed identity: one that changed would redraw them all. */
export interface RowHandlers {
  previewRepository: TimelineProjectionRepository;
  onOpenConversation: (id: string) => void;
  onPreview: (conversation: ConversationRowVM) => void;
  onConversationAction: ConversationActionHandler;
  onSwipeDelete: (id: string) => Promise<boolean>;
  onToggleSelected: (id: string) => void;
}

interface HomeListItemProps extends RowHandlers {
  conversation: ConversationRowVM;
  tags: readonly Tag[] | undefined;
  busy: boolean;
  /** Absent outside selection mode. */
  selected: boolean | undefined;
  tabStop: boolean;
}

export const HomeListItem = memo(function HomeListItem({
  conversation,
  tags,
  busy,
  selected,
  tabStop,
  previewRepository,
  onOpenConversation,
  onPreview,
  onConversationAction,
  onSwipeDelete,
  onToggleSelected,
}: HomeListItemProps) {
  // `selection` stays undefined outside selection mode instead of carrying `selected: false`,
  // which would mean a row that can be ticked but isn't.
  const row = (
    <ConversationRow
      conversation={conversation}
      tags={tags}
      busy={busy}
      tabStop={tabStop}
      previewRepository={previewRepository}
      onPress={onOpenConversation}
      onPreview={onPreview}
      onAction={onConversationAction}
      selection={selected === undefined ? undefined : { selected, onToggle: onToggleSelected }}
    />
  );
  // Compares with undefined because an unticked row has `false` here and must lose the swipe too.
  // The outermost element changes with the mode, so React mounts the row anew when selection
  // starts or ends.
  if (selected !== undefined) return row;
  return (
    <SwipeToDelete
      testID={`conversation-swipe-${conversation.id}`}
      archived={conversation.archived}
      onDelete={() => onSwipeDelete(conversation.id)}
      onArchive={() => onConversationAction(conversation, "toggle-archive")}
    >
      {row}
    </SwipeToDelete>
  );
});
