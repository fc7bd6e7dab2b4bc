/*
 * Draws the heading of a conversation's preview: the avatar, if there is one, then the title with
 * its tags. The untitled text is handed along for conversations that have no title of their own.
 */
import { destinationTitle } from "@/media/share/destinations";
import type { ConversationRowVM, Tag } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConversationAvatarTile } from "../shared/ConversationAvatarTile";
import { TitledTags } from "../shared/TagChip";
import styles from "./preview.module.css";

interface PreviewTitleProps {
  conversation: ConversationRowVM;
  tags: readonly Tag[] | undefined;
  /**
   * Lets the heading mark a duplicated conversation. The mark needs both this and the
   * conversation's own `duplicated`; if either is false, no mark is asked for, and leaving the
   * prop out counts as false.
   */
  marksCopy?: boolean;
}

/** The avatar, title and tags over a picture of a conversation. */
export function PreviewTitle({ conversation, tags, marksCopy = false }: PreviewTitleProps) {
  const { strings } = useAppLanguage();
  const { avatar, title, duplicated } = conversation;
  return (
    <div className={styles.title}>
      {avatar && (
        <ConversationAvatarTile
          avatar={avatar}
          title={title}
          size={32}
          radius={11}
          fill="var(--color-surface)"
          ink="var(--color-textPrimary)"
          textStyle="footnoteStrong"
          testID="spatial-avatar"
        />
      )}
      <TitledTags
        as="h2"
        variant="headline"
        title={destinationTitle(conversation, strings.untitled)}
        tags={tags}
        duplicatedTag={marksCopy && duplicated && "spatial-duplicated-tag"}
      />
    </div>
  );
}
