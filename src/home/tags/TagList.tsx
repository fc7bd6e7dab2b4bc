/*
 * Draws the stored tags as rows with two separate controls, one that toggles the tag on the
 * conversation and one that asks for its deletion. It keeps no state: the tags and the set of
 * carried ids come in as props, and a press goes back out through the callbacks. The check
 * therefore moves only when the parent passes a new set.
 */
import { TagChip } from "@/conversation/shared/TagChip";
import { Icon } from "@/design/icons/Icon";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { Tag } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./TagSheet.module.css";

interface TagListProps {
  tags: readonly Tag[];
  carriedIds: ReadonlySet<string>;
  onToggle: (tagId: string) => void;
  /**
   * Takes the whole tag, not its id, because the question before deleting shows the name.
   */
  onDelete: (tag: Tag) => void;
}

/** Every tag of the app, with a check on those that the conversation carries. */
export function TagList({ tags, carriedIds, onToggle, onDelete }: TagListProps) {
  const { strings } = useAppLanguage();
  // TagSheet mounts this only once the tags are read, so an empty array means that none exist, not
  // that they are still loading.
  if (tags.length === 0) {
    return (
      <Text as="p" variant="callout" color="textSecondary" className={styles.empty}>
        {strings.tagEmpty}
      </Text>
    );
  }
  return (
    <ul className={styles.list} data-testid="tag-list">
      {tags.map((tag) => (
        <li key={tag.id} className={styles.row} data-testid={`tag-row-${tag.id}`}>
          <Pressable
            className={styles.toggle}
            aria-pressed={carriedIds.has(tag.id)}
            testID={`tag-${tag.id}`}
            onPress={() => onToggle(tag.id)}
          >
            <TagChip name={tag.name} color={tag.color} />
            {carriedIds.has(tag.id) && <Icon name="check" size={20} />}
          </Pressable>
          <Pressable
            className={styles.delete}
            label={`${strings.delete}: ${tag.name}`}
            hitSlop={{ top: 4, bottom: 4, left: 8 }}
            testID={`tag-delete-${tag.id}`}
            onPress={() => onDelete(tag)}
          >
            <NativeControlIcon name="delete" size={20} />
          </Pressable>
        </li>
      ))}
    </ul>
  );
}
