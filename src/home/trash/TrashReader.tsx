import { useEffect, useState } from "react";
import { MessageCell } from "@/conversation/cell/MessageCell";
import { Text } from "@/design/Text";
import { createGeneration } from "@/lib/generation";
import { type MessageViewModel, toMessageViewModel } from "@/message/messageViewModel";
import type { DatabaseClient, TrashedConversation } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { LoadFailed } from "./TrashList";
import styles from "./TrashSheet.module.css";
import { trashTexts } from "./trashRules";

interface TrashReaderProps {
  db: DatabaseClient;
  conversation: TrashedConversation;
  now: number;
}

/** The newest messages of a deleted conversation, for reading only. */
export function TrashReader({ db, conversation, now }: TrashReaderProps) {
  const { strings } = useAppLanguage();
  const [messages, setMessages] = useState<MessageViewModel[] | "loading" | "failed">("loading");
  const loading = messages === "loading";
  useEffect(() => {
    if (!loading) return;
    const generation = createGeneration();
    const isCurrent = generation.next();
    void db.trash
      .listTrashedMessages(conversation.id)
      .then((found) => found.map((message) => toMessageViewModel(message, db.localUserId)))
      .catch(() => "failed" as const)
      .then((answer) => isCurrent() && setMessages(answer));
    return generation.cancel;
  }, [db, conversation.id, loading]);

  return (
    <div className={styles.reader} data-testid="trash-reader">
      <Text variant="footnote" color="textSecondary" align="center" className={styles.facts}>
        {trashTexts(conversation, now, strings).facts}
      </Text>
      {messages === "failed" && <LoadFailed onRetry={() => setMessages("loading")} />}
      {Array.isArray(messages) &&
        (messages.length === 0 ? (
          <div className={styles.notice}>
            <Text color="textSecondary">{strings.trashNoMessages}</Text>
          </div>
        ) : (
          <div>
            {messages.map((message) => (
              <MessageCell
                key={message.id}
                message={message}
                derivedPanel={Boolean(message.merge)}
                now={now}
              />
            ))}
          </div>
        ))}
    </div>
  );
}
