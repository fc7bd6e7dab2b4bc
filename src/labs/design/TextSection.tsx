/*
 * Sets a line in each text style of the theme, then shows inline formatting, several scripts,
 * truncation and emoji sizes. The style names come from the theme itself, so a new style appears
 * without a change here.
 */
import { Text } from "@/design/Text";
import type { TextStyleName } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { Row, Section } from "./Section";

/**
 * Used with a limit of one line and again with two, to show the cut at both.
 */
const LONG_TEXT =
  "A thought that goes on for longer than its row has room for, and then goes on a little more, until it has to end in an ellipsis somewhere.";

export function TextSection() {
  const { type } = useTheme();
  const names = Object.keys(type) as TextStyleName[];
  // Splits the styles by the prefix of their name. Emoji styles show a glyph in their own row; the
  // others print their name, font size and line height.
  const isEmoji = (name: string) => name.startsWith("emoji");
  return (
    <Section title="Text">
      <div>
        {names
          .filter((name) => !isEmoji(name))
          .map((name) => (
            <Text key={name} variant={name}>
              {name} {type[name].fontSize} / {type[name].lineHeight}
            </Text>
          ))}
      </div>
      <Text selectable>
        Regular, <b>bold</b>, <i>italic</i>. Anotações, заметки, メモ, 笔记 0123456789
      </Text>
      <Text variant="excerpt" color="textSecondary" lines={1}>
        {LONG_TEXT}
      </Text>
      <Text variant="excerpt" color="textSecondary" lines={2}>
        {LONG_TEXT}
      </Text>
      <Row caption="Messages of one, two and three emoji">
        {names.filter(isEmoji).map((name) => (
          <Text key={name} variant={name}>
            🌿
          </Text>
        ))}
      </Row>
    </Section>
  );
}
