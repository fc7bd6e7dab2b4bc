import { Text } from "@/design/Text";
import { destinationTitle } from "@/media/share/destinations";
import type { ConversationRowVM, Tag } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConversationAvatarTile } from "../shared/ConversationAvatarTile";
import { DuplicatedTag, TagChip, TagRow } from "../shared/TagChip";
import { titleContent } from "../shared/titleContent";
import styles from "./preview.module.css";

interface PreviewTitleProps {
  conversation: ConversationRowVM;
  tags: readonly Tag[] | undefined;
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
      <Text as="h2" variant="headline" cap={2} lines={1}>
        {titleContent(destinationTitle(conversation, strings.untitled))}
      </Text>
      <TagRow>
        {marksCopy && duplicated && <DuplicatedTag testID="spatial-duplicated-tag" />}
        {tags?.map(({ id, name, color }) => (
          <TagChip key={id} name={name} color={color} />
        ))}
      </TagRow>
    </div>
  );
}
