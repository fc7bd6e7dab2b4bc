import type { ReactNode } from "react";
import { Text, type TextProps } from "@/design/Text";
import { onOneLine } from "./mediaLabels";
import styles from "./SearchSnippet.module.css";
import { parseSnippet } from "./snippet";

interface SearchSnippetProps extends Pick<TextProps, "variant" | "color" | "className" | "style"> {
  snippet: string;
  numberOfLines: number;
  /** Stands in front of the snippet, within its lines. */
  lead?: ReactNode;
}

/** A search hit's text with its matches in bold. */
export function SearchSnippet({ snippet, numberOfLines, lead, ...text }: SearchSnippetProps) {
  return (
    <Text lines={numberOfLines} {...text}>
      {lead}
      {parseSnippet(onOneLine(snippet)).map(({ text, match }, index) => {
        const Segment = match ? "b" : "span";
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a segment has nothing but its place
          <Segment key={index} className={match ? styles.match : undefined}>
            {text}
          </Segment>
        );
      })}
    </Text>
  );
}
