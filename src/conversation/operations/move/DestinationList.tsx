import { useState } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import { DestinationRow } from "@/media/share/DestinationRow";
import { filterDestinations } from "@/media/share/destinations";
import { SearchBox } from "@/message/search/SearchBox";
import type { ConversationRowVM } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./MoveDestinationSheet.module.css";

interface DestinationListProps {
  currentConversationId: string;
  /** The destination of a move that is running. */
  busyId: string | null;
  onSelect(destination: ConversationRowVM): void;
}

export function Spinner({ label }: { label: string }) {
  return (
    <div className={styles.state}>
      <ActivityIndicator label={label} size={24} />
    </div>
  );
}

function Remark({ text, onRetry }: { text: string; onRetry?(): void }) {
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

/** The other conversations that are open for writing, under a field that filters them. */
export function DestinationList({ currentConversationId, busyId, onSelect }: DestinationListProps) {
  const db = useDatabase();
  const { strings } = useAppLanguage();
  const [query, setQuery] = useState("");
  const { value, failed, reload } = useLiveQuery({
    key: "destinations",
    read: () => db.conversationList.listConversations(),
    rereadOn: ({ type }) => type.startsWith("conversation."),
  });
  if (!value)
    return failed ? (
      <Remark text={strings.loadFailed} onRetry={reload} />
    ) : (
      <Spinner label={strings.loadingConversations} />
    );

  const others = value.filter(({ id }) => id !== currentConversationId);
  if (others.length === 0) return <Remark text={strings.noOtherConversations} />;

  const rows = filterDestinations(others, query, strings.untitled);
  return (
    <>
      <div className={styles.line}>
        <SearchBox
          label={strings.searchConversationsShort}
          placeholder={strings.searchShort}
          query={query}
          readOnly={busyId !== null}
          onChange={setQuery}
        />
      </div>
      <ul data-testid="move-destination-list" data-arrow-list>
        {rows.map((row) => (
          <li key={row.id} className={styles.item}>
            <DestinationRow
              conversation={row}
              hint={strings.moveDestinationHint}
              busy={row.id === busyId}
              disabled={busyId !== null}
              onPress={() => onSelect(row)}
            />
          </li>
        ))}
      </ul>
      {rows.length === 0 && <Remark text={strings.noMatchingConversations} />}
    </>
  );
}
