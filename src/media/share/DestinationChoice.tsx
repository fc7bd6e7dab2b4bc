/*
 * Holds the parts from which a sheet for choosing a conversation is built: the live list of
 * conversations, the scrolling pane around the content, the states for loading and for messages,
 * and the list with its search field. The data comes from `useDestinations`, and the caller passes
 * its rows on to `SearchedDestinations`, which narrows them by what is typed and reports the
 * pressed row. The caller deals with loading and failure itself, before it draws the list.
 */
import { type ReactNode, useState } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { ScrollEdgePane } from "@/design/panes/ScrollEdgePane";
import { Text } from "@/design/Text";
import { moveByArrowKeys } from "@/message/search/arrowKeys";
import { SearchBox } from "@/message/search/SearchBox";
import type { ConversationRowVM } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceSheetHeader } from "@/surfaces/sheets/ResourceSheetHeader";
import styles from "./DestinationChoice.module.css";
import { DestinationRow } from "./DestinationRow";
import { filterDestinations } from "./destinations";

/** The conversations that are open for writing, in the home's order. */
export function useDestinations() {
  const db = useDatabase();
  return useLiveQuery({
    key: "destinations",
    read: () => db.conversationList.listConversations(),
    // Any event whose type starts with "conversation." makes the list be read again, so it stays
    // current while the sheet is open.
    rereadOn: ({ type }) => type.startsWith("conversation."),
  });
}

interface DestinationPaneProps {
  title: string;
  className: string | undefined;
  testID: string;
  children: ReactNode;
}

/** The inside of a sheet in which a conversation is chosen: its title, and a body that scrolls beneath that. */
export function DestinationPane({ title, className, testID, children }: DestinationPaneProps) {
  // The pane hands its content a top padding, which has to reach the scrolling body, or the first
  // lines would start beneath the header.
  return (
    <ScrollEdgePane header={<ResourceSheetHeader title={title} />}>
      {(paddingTop) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: it only leads the arrow keys between its controls
        <div className={className} style={{ paddingTop }} data-testid={testID} onKeyDown={moveByArrowKeys}>
          {children}
        </div>
      )}
    </ScrollEdgePane>
  );
}

export function Spinner({ label }: { label: string }) {
  return (
    <div className={styles.state}>
      <ActivityIndicator label={label} size={24} />
    </div>
  );
}

/**
 * The button appears only if `onRetry` is given, so the same block serves for a failure that can
 * be tried again and for a plain notice.
 */
export function Remark({ text, onRetry }: { text: string; onRetry?(): void }) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.state} role="status">
      <Text as="p" color="textSecondary" align="center" cap={2}>
        {text}
      </Text>
      {onRetry && <NativeGlassButton title={strings.retry} label={strings.retry} onPress={onRetry} />}
    </div>
  );
}

interface SearchedDestinationsProps {
  /**
   * With no rows at all the list would say that nothing matches, even before a search, so the
   * caller handles an empty list first.
   */
  rows: readonly ConversationRowVM[];
  /** What a press on a row does, for a screen reader. */
  hint: string;
  /** The row that shows a spinner. */
  busyId?: string | null;
  /**
   * Holds for every row at once and makes the search field read-only, so the choice can't change
   * while one is being carried out.
   */
  disabled: boolean;
  onSelect(destination: ConversationRowVM): void;
  testID: string;
}

/** Conversations to choose from, under a field that filters them. */
export function SearchedDestinations({
  rows,
  hint,
  busyId,
  disabled,
  onSelect,
  testID,
}: SearchedDestinationsProps) {
  const { strings } = useAppLanguage();
  // The query lives only as long as this component; new rows from a reread are filtered by the
  // same query.
  const [query, setQuery] = useState("");
  const matching = filterDestinations(rows, query, strings.untitled);
  return (
    <>
      <div className={styles.search}>
        <SearchBox
          label={strings.searchConversationsShort}
          placeholder={strings.searchShort}
          query={query}
          readOnly={disabled}
          onChange={setQuery}
        />
      </div>
      <ul data-testid={testID} data-arrow-list>
        {matching.map((row) => (
          <li key={row.id} className={styles.item}>
            <DestinationRow
              conversation={row}
              hint={hint}
              busy={row.id === busyId}
              disabled={disabled}
              onPress={() => onSelect(row)}
            />
          </li>
        ))}
      </ul>
      {matching.length === 0 && <Remark text={strings.noMatchingConversations} />}
    </>
  );
}
