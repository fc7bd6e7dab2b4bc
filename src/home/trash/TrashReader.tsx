/*
 * Reads the messages of one deleted conversation and draws them with the cells of the live
 * conversation, under a line of facts about the deletion. Loading, failure and an empty result are
 * kept apart: until messages arrive only the facts show, a failure adds a retry, and an empty
 * array gets its own notice.
 */
import { MessageCell } from "@/conversation/cell/MessageCell";
import { Text } from "@/design/Text";
import { toMessageViewModel } from "@/message/messageViewModel";
import type { DatabaseClient, TrashedConversation } from "@/repositories/client";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { LoadFailed } from "./TrashList";
import styles from "./TrashSheet.module.css";
import { trashTexts } from "./trashRules";

interface TrashReaderProps {
  db: DatabaseClient;
  conversation: TrashedConversation;
  /**
   * Passed down by the sheet, so the facts here agree with the countdown in the row.
   */
  now: number;
}

/** The newest messages of a deleted conversation, for reading only. */
export function TrashReader({ db, conversation, now }: TrashReaderProps) {
  const language = useAppLanguage();
  const { strings } = language;
  const {
    value: messages,
    failed,
    reload,
  } = useLiveQuery({
    key: conversation.id,
    // The stored messages become view models inside the read, so the query's value is ready to
    // draw. The local user's id goes along with each message.
    read: async () => {
      const found = await db.trash.listTrashedMessages(conversation.id);
      return found.map((message) => toMessageViewModel(message, db.localUserId));
    },
  });

  return (
    <div className={styles.reader} data-testid="trash-reader">
      <Text variant="footnote" color="textSecondary" align="center" className={styles.facts}>
        {trashTexts(conversation, now, language).facts}
      </Text>
      {failed && <LoadFailed onRetry={reload} />}
      {messages &&
        (messages.length === 0 ? (
          <div className={styles.notice}>
            <Text color="textSecondary">{strings.trashNoMessages}</Text>
          </div>
        ) : (
          <div>
            {messages.map((message) => (
              <MessageCell key={message.id} message={message} derivedPanel={Boolean(message.merge)} />
            ))}
          </div>
        ))}
    </div>
  );
}
