/*
 * Draws a conversation without its live screen: the backdrop, the latest items with a draft
 * beneath them, and the title on top. The conversation itself feeds the title and the draft, while
 * the rest of the entry and the width pass straight to the items. The draft shows only if the
 * preview is of that kind and has text.
 */
import { ProgressiveHeaderBackdrop } from "@/design/panes/ProgressiveHeaderBackdrop";
import { Text } from "@/design/Text";
import { setApart } from "@/domain";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import type { SpatialEntry } from "@/shell/SpatialNavigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ChatBackdropImage } from "../screen/chrome/ChatBackdropImage";
import { useChatChrome } from "../screen/chrome/useChatChrome";
import { ConversationPreviewItems } from "./ConversationPreviewItems";
import { PreviewTitle } from "./PreviewTitle";
import styles from "./preview.module.css";

/** A still picture of a conversation that fills its box: the face of a card, and what covers the screen that it opens. */
export function SpatialConversationPreview({ conversation, ...items }: SpatialEntry & { width: number }) {
  const { strings } = useAppLanguage();
  // The database is asked for as optional, and each use of chrome allows for its absence. Then the
  // backdrop image and the tags are left out, while items, draft and title are still drawn.
  const chrome = useChatChrome(useOptionalDatabase(), conversation.id);
  return (
    <div className={styles.picture}>
      {chrome?.backgroundUri && <ChatBackdropImage uri={chrome.backgroundUri} veil={chrome.veil} />}
      <div className={styles.body}>
        <ConversationPreviewItems {...items} />
        {conversation.previewKind === "draft" && conversation.preview && (
          <Text variant="footnote" color="textSecondary" lines={2} className={styles.draft}>
            {`${setApart(`${strings.draft}:`, conversation.preview)} ${conversation.preview}`}
          </Text>
        )}
      </div>
      <div className={styles.header} data-testid="spatial-card-header">
        <ProgressiveHeaderBackdrop />
        <PreviewTitle conversation={conversation} tags={chrome?.tags} marksCopy />
      </div>
    </div>
  );
}
