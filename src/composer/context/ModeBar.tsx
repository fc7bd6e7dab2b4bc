/*
 * Gives one shared context bar its wording, either for editing a message or for replying to or
 * continuing from one. The link variant also feeds its target through the preview hook, which
 * supplies an excerpt or reports that the target can't be shown. The caller's cancel handler and
 * disabled flag pass straight through to the bar.
 */
import type { DomainEventBus } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { MessageLoader } from "../composerProps";
import { ComposerContextBar } from "./ComposerContextBar";
import { useReplyPreview } from "./useReplyPreview";

interface BarProps {
  onCancel(): void;
  disabled: boolean;
}

export function EditBar(props: BarProps) {
  const { strings } = useAppLanguage();
  return (
    <ComposerContextBar
      title={strings.editingMessage}
      cancelLabel={strings.cancelEditing}
      cancelHint={strings.keepOriginalHint}
      {...props}
    />
  );
}

interface LinkBarProps extends BarProps {
  mode: "reply" | "continue";
  conversationId: string;
  targetId: string | null;
  /** A send was refused because the target is gone. */
  refused: boolean;
  loadMessage: MessageLoader;
  events?: DomainEventBus;
}

/** The bar of a reply or a continuation, with an excerpt of its target. */
export function LinkBar({
  mode,
  conversationId,
  targetId,
  refused,
  loadMessage,
  events,
  ...bar
}: LinkBarProps) {
  const { strings } = useAppLanguage();
  const preview = useReplyPreview(conversationId, targetId, loadMessage, events);
  // Either sign is enough. A refused send wins over an excerpt that was already loaded, so the
  // notice replaces text that still reads as available. While the preview is loading, neither
  // shows.
  const unavailable = refused || preview.status === "unavailable";
  // A single space keeps the line's place.
  const excerpt = preview.status === "available" ? preview.excerpt || " " : undefined;
  const replies = mode === "reply";
  return (
    <ComposerContextBar
      kind={replies ? "reply" : "continuation"}
      title={replies ? strings.replyingTo : strings.continuing}
      accessibilityTitle={replies ? undefined : strings.continuingFrom}
      excerpt={unavailable ? strings.originalUnavailable : excerpt}
      excerptMuted={unavailable}
      cancelLabel={replies ? strings.cancelReply : strings.cancelContinue}
      cancelHint={strings.keepTypedHint}
      {...bar}
    />
  );
}
