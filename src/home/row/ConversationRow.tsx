import { memo, type PointerEvent } from "react";
import { ConversationAvatarTile } from "@/conversation/shared/ConversationAvatarTile";
import { DuplicatedTag, TagChip } from "@/conversation/shared/TagChip";
import { titleContent } from "@/conversation/shared/titleContent";
import { classes } from "@/design/css";
import { feelSelection } from "@/design/haptics";
import { Icon } from "@/design/icons/Icon";
import { Pressable } from "@/design/Pressable";
import { countRender } from "@/diagnostics/performanceProbes";
import { useStore } from "@/lib/useStore";
import { presentNoon } from "@/platform/presentDay";
import type { ConversationRowVM, Tag, TimelineProjectionRepository } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { SelectionCheck } from "../SelectionCheck";
import styles from "./ConversationRow.module.css";
import { openWhenWarm, prefetchConversation } from "./opening";
import { RowActionsMenu } from "./RowActionsMenu";
import type { ConversationActionHandler } from "./rowActions";
import { rowTexts } from "./rowTexts";

interface ConversationRowProps {
  conversation: ConversationRowVM;
  /** Absent on a row that is only shown. */
  onPress?: (conversationId: string) => void;
  /** A long press or a right click. */
  onPreview?: (conversation: ConversationRowVM) => void;
  tags?: readonly Tag[];
  /** An operation on this conversation is running. */
  busy?: boolean;
  /** With it, a press waits a moment for the conversation's first page, so that the screen opens filled. */
  previewRepository?: TimelineProjectionRepository;
  onAction?: ConversationActionHandler;
  /** Present only in selection mode. */
  selection?: { selected: boolean; onToggle: (conversationId: string) => void };
  /** False in a list that is one stop for Tab, on all rows but its current one. */
  tabStop?: boolean;
  /** Drawn as a card with margins, for a list that stands on a raised surface. */
  card?: boolean;
}

/**
 * Notes a mouse or a pen that moves over the row. One that rests where a scroll has brought the row doesn't count, as a
 * finger may be at work, nor one over the row's open menu.
 */
function noteHover({ type, pointerType, currentTarget, target }: PointerEvent<HTMLElement>): void {
  if (pointerType === "touch") return;
  const isOver = type === "pointermove" && currentTarget.contains(target as Element);
  currentTarget.toggleAttribute("data-hovered", isOver);
}

/** One conversation in a list. It is drawn again only when an input changes its identity. */
export const ConversationRow = memo(function ConversationRow({
  conversation,
  onPress,
  onPreview,
  tags,
  busy = false,
  previewRepository,
  onAction,
  selection,
  tabStop = true,
  card = false,
}: ConversationRowProps) {
  countRender("home_row");
  const db = useOptionalDatabase();
  const { strings, tag } = useAppLanguage();
  const { id } = conversation;
  const { title, name, preview, time, label } = rowTexts(conversation, strings, tag, useStore(presentNoon));
  const offersActions = onAction && !selection;
  const tabIndex = tabStop ? 0 : -1;

  const warm = () => {
    if (!selection) prefetchConversation(db, previewRepository, id);
  };
  const showPreview = () => {
    feelSelection();
    onPreview?.(conversation);
  };

  return (
    <div
      className={classes(styles.frame, card && styles.card)}
      onPointerMove={noteHover}
      onPointerLeave={noteHover}
    >
      <Pressable
        className={styles.row}
        feedback="none"
        label={label}
        hint={tags?.map((chip) => chip.name).join(", ")}
        role={selection && "checkbox"}
        aria-checked={selection?.selected}
        aria-busy={busy}
        disabled={busy || !(onPress || selection)}
        tabIndex={tabIndex}
        data-conversation-id={id}
        onPress={() =>
          selection ? selection.onToggle(id) : onPress && openWhenWarm(db, previewRepository, id, onPress)
        }
        onPressIn={warm}
        onFocus={(event) => event.target.matches(":focus-visible") && warm()}
        onLongPress={onPreview && !selection ? showPreview : undefined}
        onContextMenu={(event) => event.preventDefault()}
      >
        {selection && <SelectionCheck selected={selection.selected} size={24} iconSize={16} />}
        <ConversationAvatarTile
          avatar={conversation.avatar}
          title={conversation.title}
          size={52}
          radius={18}
          fill={card ? "var(--color-accentSoft)" : "var(--color-surface)"}
          ink={card ? "var(--color-accentText)" : "var(--color-textPrimary)"}
          textStyle="headline"
          testID={`row-avatar-${id}`}
        />
        <span className={styles.texts}>
          <span className={styles.firstLine}>
            <span dir="auto" className={styles.named}>
              <span className={styles.title}>{titleContent(title)}</span>
              {conversation.duplicated && <DuplicatedTag testID="duplicated-tag" />}
              {tags?.map((chip) => (
                <TagChip key={chip.id} name={chip.name} color={chip.color} testID={`row-tag-${chip.id}`} />
              ))}
            </span>
            <span className={styles.time}>{time}</span>
          </span>
          <span className={styles.secondLine}>
            <span className={styles.preview}>
              {conversation.previewKind === "draft" ? (
                <>
                  <span className={styles.draft}>{`${strings.draft}:`}</span>
                  <span>{` ${conversation.preview}`}</span>
                </>
              ) : (
                preview
              )}
            </span>
            {conversation.pinned && <Icon name="pin" size={16} />}
          </span>
        </span>
      </Pressable>
      {offersActions && (
        <RowActionsMenu conversation={conversation} name={name} tabIndex={tabIndex} onAction={onAction} />
      )}
    </div>
  );
});
