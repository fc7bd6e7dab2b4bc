/*
 * Lays out the first page of the panel: the avatar with a button over it, the title that can be
 * renamed, a line of facts and the actions handed in as children. It holds no state: the data and
 * the rename call come from the shared info object, and the renaming signal passes through to the
 * parent. The root element is exposed by ref because the parent measures it to set the height of
 * the whole panel.
 */
import type { ReactNode, Ref } from "react";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import type { ConversationAvatar } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConversationAvatarTile } from "../../shared/ConversationAvatarTile";
import styles from "./InfoPage.module.css";
import { InfoTitle } from "./InfoTitle";
import type { ConversationInfo } from "./useConversationInfo";

export interface InfoAvatar {
  value: ConversationAvatar | null;
  onCustomize(): void;
}

interface InfoPageProps {
  info: ConversationInfo;
  avatar: InfoAvatar;
  presented: boolean;
  onRenamingChange(renaming: boolean): void;
  /** The actions. */
  children: ReactNode;
  /**
   * Must stay on the outermost element: a part outside it would be missing from the measured
   * height.
   */
  ref: Ref<HTMLDivElement>;
}

export function InfoPage({ info, avatar, presented, onRenamingChange, children, ref }: InfoPageProps) {
  const { strings, tag } = useAppLanguage();
  const { conversation, messageCount } = info;
  const dates = dateTimeFormat(tag, { day: "numeric", month: "long", year: "numeric" });
  // The count is compared with null, so a conversation with 0 messages still shows its figure,
  // while a count not yet known is left out. The date likewise waits for the conversation.
  const facts = [
    messageCount !== null && countText(strings, "messages", messageCount),
    conversation && dates.format(conversation.createdAt),
  ];
  // With no facts yet, the subtitle holds a no-break space. That keeps its line open, so the page
  // doesn't grow by a line once the figures arrive.
  return (
    <div ref={ref} className={styles.page} data-testid="conversation-info-page">
      <div className={styles.avatar}>
        <ConversationAvatarTile
          avatar={avatar.value}
          title={conversation?.title}
          size={72}
          radius={26}
          fill="var(--color-accentSoft)"
          ink="var(--color-accentText)"
          textStyle="largeTitle"
        />
        {/* Over the tile, not around it: its initials are no part of the button's name. */}
        <Pressable
          className={styles.avatarButton}
          label={strings.avatarTitle}
          onPress={avatar.onCustomize}
          testID="info-avatar"
        />
      </div>
      <div className={styles.names}>
        <InfoTitle
          conversation={conversation}
          presented={presented}
          onRename={info.rename}
          onRenamingChange={onRenamingChange}
        />
        <Text
          variant="footnote"
          color="textSecondary"
          align="center"
          cap={1.6}
          testID="conversation-info-subtitle"
        >
          {facts.filter(Boolean).join(" · ") || "\u00A0"}
        </Text>
      </div>
      {children}
    </div>
  );
}
