import { useState } from "react";
import { Text } from "@/design/Text";
import { ForceDarkTheme } from "@/design/theme/ForceDarkTheme";
import { applyChange, MAX_MESSAGE_LENGTH } from "@/domain";
import type { Content } from "@/drafts/content";
import { attachmentLabel } from "@/message/attachmentFacts";
import { DeleteMessageCard } from "@/message/DeleteMessageCard";
import { onOneLine } from "@/message/mediaLabels";
import type { Asset } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { viewerTexts } from "@/strings/web/viewer";
import { MediaFace } from "../../tiles/MediaFace";
import { uniformRadii } from "../../tiles/mediaGrid";
import type { ViewerMessage } from "../host";
import { InlineFieldBar } from "./InlineFieldBar";
import styles from "./overlays.module.css";

const QUOTE_LENGTH = 80;

/**
 * `text` is that of the message, or the attachment's `own` caption, and `typed` what the field begins with. `save` rejects
 * when nothing was stored, and may have changed what is in the field.
 */
type WritingTask = {
  text: string;
  save(typed: Content, change: (typed: Content) => void): Promise<void>;
  /** Guards what is typed against the end of the page; null when the field closes. */
  keep(typed: Content | null): void;
} & ({ kind: "caption"; own: boolean; typed: Content } | { kind: "reply"; asset: Asset });

/** What is being done to one message from the viewer. */
export type MessageTask = WritingTask | DeletionTask;

interface DeletionTask {
  kind: "delete";
  message: ViewerMessage | null;
  confirm(): void;
}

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
  const own = caption && task.own;
  const before = caption ? task.text : "";
  const [typed, setTyped] = useState<Content>(caption ? task.typed : { text: "", marks: [] });
  const { text } = typed;
  const [busy, setBusy] = useState(false);
  function change(next: Content) {
    setTyped(next);
    task.keep(next);
  }
  function end() {
    task.keep(null);
    onEnd();
  }
  return (
    <InlineFieldBar
      value={text}
      label={caption ? strings.attachmentAddCaption : strings.replyPlaceholder}
      busy={busy}
      blank={text.trim() === "" && !own}
      changed={text.trim() !== before.trim()}
      // A message's text may be longer than the field's usual limit.
      maxLength={caption && !own ? MAX_MESSAGE_LENGTH : undefined}
      context={task.kind === "reply" && <ReplyQuote asset={task.asset} text={task.text} />}
      testID={`viewer-${task.kind}-field`}
      // Change by change: compared with the stored text alone, all between two edits would lose its marks.
      onChangeText={(next) => change(applyChange(typed, { text: next, caret: next.length }))}
      onCancel={end}
      onSubmit={() => {
        setBusy(true);
        task.save(typed, change).then(end, () => setBusy(false));
      }}
    />
  );
}

/** The page shows one attachment, so the question names what else goes with it. */
function DeletionQuestion({ task: { message, confirm }, onEnd }: { task: DeletionTask; onEnd: () => void }) {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(viewerTexts);
  function body() {
    if (!message) return undefined;
    const { assets, holds } = message;
    if (assets.length < 2 && !holds.text && !holds.isOriginal) return undefined;
    const attachments = countText(strings, "attachments", assets.length);
    const held = holds.text ? fillTemplate(texts.attachmentsAndText, { attachments }) : attachments;
    return fillTemplate(holds.isOriginal ? texts.deletesOriginal : texts.deletesWholeMessage, { held });
  }
  return <DeleteMessageCard body={body()} confirm={confirm} onClose={onEnd} />;
}

/** The caption's field, the reply's field or the question before deleting. A failure keeps what was typed. */
export function MessageTaskView({ task, onEnd }: { task: MessageTask; onEnd: () => void }) {
  return (
    <ForceDarkTheme>
      {task.kind === "delete" ? (
        <DeletionQuestion task={task} onEnd={onEnd} />
      ) : (
        <MessageField task={task} onEnd={onEnd} />
      )}
    </ForceDarkTheme>
  );
}
