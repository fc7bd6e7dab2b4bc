import { useState } from "react";
import { Text } from "@/design/Text";
import { ForceDarkTheme } from "@/design/theme/ForceDarkTheme";
import { MAX_MESSAGE_LENGTH } from "@/domain";
import { attachmentLabel } from "@/message/attachmentFacts";
import { DeleteMessageCard } from "@/message/DeleteMessageCard";
import { onOneLine } from "@/message/mediaLabels";
import type { Asset } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MediaFace } from "../../tiles/MediaFace";
import { uniformRadii } from "../../tiles/mediaGrid";
import { InlineFieldBar } from "./InlineFieldBar";
import styles from "./overlays.module.css";

const QUOTE_LENGTH = 80;

/** `text` is that of the message. `save` rejects when nothing was stored. */
type WritingTask = { text: string; save(text: string): Promise<void> } & (
  | { kind: "caption" }
  | { kind: "reply"; asset: Asset }
);

/** What is being done to one message from the viewer. */
export type MessageTask = WritingTask | { kind: "delete"; confirm(): void };

function ReplyQuote({ asset, text }: { asset: Asset; text: string }) {
  const { strings } = useAppLanguage();
  const quote = [...onOneLine(text)].slice(0, QUOTE_LENGTH).join("") || attachmentLabel(asset, strings);
  return (
    <div className={styles.quote} data-testid="viewer-reply-quote">
      {asset.kind !== "file" && (
        <MediaFace asset={asset} width={40} height={40} radii={uniformRadii(8)} mark={16} duration={false} />
      )}
      <Text variant="footnote" color="textSecondary" lines={1} cap={1.5}>
        {`${strings.replyingTo} · ${quote}`}
      </Text>
    </div>
  );
}

function MessageField({ task, onEnd }: { task: WritingTask; onEnd: () => void }) {
  const { strings } = useAppLanguage();
  const caption = task.kind === "caption";
  const before = caption ? task.text : "";
  const [text, setText] = useState(before);
  const [busy, setBusy] = useState(false);
  return (
    <InlineFieldBar
      value={text}
      label={caption ? strings.attachmentAddCaption : strings.replyPlaceholder}
      busy={busy}
      blank={text.trim() === ""}
      changed={text.trim() !== before.trim()}
      // A caption is the message's whole text, which may be longer than the field's usual limit.
      maxLength={caption ? MAX_MESSAGE_LENGTH : undefined}
      context={task.kind === "reply" && <ReplyQuote asset={task.asset} text={task.text} />}
      testID={`viewer-${task.kind}-field`}
      onChangeText={setText}
      onCancel={onEnd}
      onSubmit={() => {
        setBusy(true);
        task.save(text).then(onEnd, () => setBusy(false));
      }}
    />
  );
}

/** The caption's field, the reply's field or the question before deleting. A failure keeps what was typed. */
export function MessageTaskView({ task, onEnd }: { task: MessageTask; onEnd: () => void }) {
  return (
    <ForceDarkTheme>
      {task.kind === "delete" ? (
        <DeleteMessageCard confirm={task.confirm} onClose={onEnd} />
      ) : (
        <MessageField task={task} onEnd={onEnd} />
      )}
    </ForceDarkTheme>
  );
}
