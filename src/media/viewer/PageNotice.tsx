import { Text } from "@/design/Text";

/** Stands in the middle of a page in place of a picture that can't be shown. */
export function PageNotice({ text }: { text: string }) {
  return (
    <Text
      as="p"
      variant="callout"
      color="textSecondary"
      align="center"
      style={{ padding: "var(--spacing-xl)" }}
    >
      {text}
    </Text>
  );
}
