import { Text } from "@/design/Text";
import type { TextStyleName } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import type { Tag } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./TagChip.module.css";
import { tagTone } from "./tagTone";
import { titleContent } from "./titleContent";

/** A tag as a small tilted label. */
export function TagChip({ name, color, testID }: { name: string; color: string; testID?: string }) {
  const { bg, fg } = tagTone(useTheme(), color);
  return (
    <span className={styles.chip} style={{ backgroundColor: bg, color: fg }} data-testid={testID}>
      {name}
    </span>
  );
}

/** Marks a conversation as a copy. Hidden from screen readers. */
export function DuplicatedTag({ testID }: { testID?: string }) {
  const { strings } = useAppLanguage();
  return (
    <span className={styles.duplicated} aria-hidden data-testid={testID}>
      {strings.duplicatedTag}
    </span>
  );
}

interface TitledTagsProps {
  as: "h1" | "h2";
  variant: TextStyleName;
  title: string;
  tags: readonly Tag[] | undefined;
  /** The identifier of the label that marks a copy; absent on any other conversation. */
  duplicatedTag?: string | false;
}

/** A heading with the tags behind it, as a conversation's row on the home has them. */
export function TitledTags({ as: Heading, variant, title, tags, duplicatedTag }: TitledTagsProps) {
  return (
    <Text as="div" variant={variant} cap={2} className={styles.titled}>
      <Heading className="one-line">{titleContent(title)}</Heading>
      {duplicatedTag && <DuplicatedTag testID={duplicatedTag} />}
      {tags?.map(({ id, name, color }) => (
        <TagChip key={id} name={name} color={color} />
      ))}
    </Text>
  );
}
