/*
 * Draws one search hit as a pressable card: a first line with icon, title and time, and below it
 * the matched text unless the title itself was the match. Title and excerpt both go through
 * SearchSnippet, and the label words the same hit for a screen reader. The row keeps no state of
 * its own and hands the whole hit back through onPress.
 */
import { memo } from "react";
import { classes } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { SearchSnippet } from "@/message/SearchSnippet";
import { presentNoon } from "@/platform/presentDay";
import type { SearchResult } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { formatConversationTimestamp } from "../row/conversationTimestamp";
import { describeSearchResult, kindWord, searchResultIcon, wordsForNoText } from "./results";
import styles from "./SearchResultRow.module.css";

/**
 * These are keys of the string table, not texts. Each entity type needs its entry, since the row
 * looks its hint up here without a fallback.
 */
const HINTS = {
  conversation_title: "openConversationHint",
  message_text: "openMessageResultHint",
  draft_text: "openDraftResultHint",
} as const;

interface SearchResultRowProps {
  result: SearchResult;
  onPress: (result: SearchResult) => void;
}

function Excerpt({ result }: { result: SearchResult }) {
  const { strings } = useAppLanguage();
  const { entityType, media, snippet } = result;
  // A snippet of blanks alone counts as no text, so the kind of media, or else a general wording,
  // takes its place.
  if (!snippet.trim()) {
    return (
      <Text variant="callout" color="textSecondary" lines={1}>
        {media ? kindWord(media.kind, strings) : wordsForNoText(result, strings)}
      </Text>
    );
  }
  const lead = entityType === "draft_text" && (
    <>
      <span className={styles.draft}>{`${strings.draft}:`}</span>
      <span> </span>
    </>
  );
  return (
    <SearchSnippet snippet={snippet} lead={lead} numberOfLines={2} variant="callout" color="textSecondary" />
  );
}

/** One hit, as a card. */
export const SearchResultRow = memo(function SearchResultRow({ result, onPress }: SearchResultRowProps) {
  const { strings, tag } = useAppLanguage();
  // One value serves both the label and the visible time, so the two are worded against the same
  // day.
  const now = useStore(presentNoon);
  const onTitle = result.entityType === "conversation_title";
  // An empty snippet falls through to the conversation's title, and a title of blanks is trimmed
  // to "" and ends as the word for untitled.
  const title = (onTitle && result.snippet) || result.conversationTitle?.trim() || strings.untitled;
  return (
    <Pressable
      className={styles.card}
      feedback="none"
      label={describeSearchResult(result, now, strings, tag)}
      hint={strings[HINTS[result.entityType]]}
      testID="search-result"
      onPress={() => onPress(result)}
    >
      <span className={styles.firstLine}>
        <span className={classes(styles.tile, result.media && styles.mediaTile)}>
          <NativeControlIcon name={searchResultIcon(result)} size={16} />
        </span>
        <SearchSnippet snippet={title} numberOfLines={1} variant="headline" className={styles.title} />
        {result.conversationArchived && <span className={styles.archived}>{strings.archived}</span>}
        <span className={styles.time}>{formatConversationTimestamp(result.timestamp, now, tag)}</span>
      </span>
      {!onTitle && <Excerpt result={result} />}
    </Pressable>
  );
});
