import { useState } from "react";
import { feelSelection } from "@/design/haptics";
import { NativeGlassMenu } from "@/design/menus/NativeGlassMenu";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { CustomizeConversationSheet } from "../../panels/CustomizeConversationSheet";
import { leaveConversation } from "../../shared/conversationHref";
import type { ChatBackdrop } from "../chrome/useChatBackdrop";
import type { ConversationScreenProps } from "../screenProps";
import type { ConversationRecord } from "../useConversationRecord";
import { ConversationHeader } from "./ConversationHeader";
import { conversationOptions } from "./conversationOptions";

interface ScreenHeaderProps {
  screen: ConversationScreenProps;
  record: ConversationRecord;
  amend(facts: Partial<ConversationRecord>): void;
  backdrop: ChatBackdrop;
  onHeightChange(height: number): void;
}

/** The header as the conversation screen fills it: with the options menu, and the sheet that this opens. */
export function ScreenHeader({ screen, record, amend, backdrop, onHeightChange }: ScreenHeaderProps) {
  const { conversationId, conversationRepository, duplicateConversation, moveToTrash } = screen;
  const { strings } = useAppLanguage();
  const router = useRouter();
  const [renaming, setRenaming] = useState(false);
  const title = record.title === null ? strings.conversationResultPrefix : record.title || strings.untitled;

  const sections = conversationOptions({
    conversationId,
    conversationRepository,
    duplicateConversation,
    moveToTrash,
    record,
    amend,
    customize: () => setRenaming(true),
    removeBackground: backdrop.backgroundUri ? backdrop.removeBackground : undefined,
    router,
    strings,
  });

  function choose(id: string) {
    feelSelection();
    const options = sections.flatMap((section) => section.subactions);
    options.find((option) => option.id === id)?.run();
  }

  async function rename(newTitle: string) {
    await conversationRepository.renameConversation?.(conversationId, newTitle);
    amend({ title: newTitle.trim() });
  }

  // Every option of a conversation that is gone could only fail.
  const offersOptions = !record.missing && sections.length > 0;
  return (
    <>
      <ConversationHeader
        title={title}
        duplicated={record.duplicated}
        tags={backdrop.headerTags}
        onBack={() => leaveConversation(router)}
        onHeightChange={onHeightChange}
        actions={
          offersOptions && (
            <NativeGlassMenu
              appearance="plain"
              inPill
              label={strings.conversationOptions}
              actions={sections}
              onAction={choose}
            />
          )
        }
      />
      {renaming && (
        <CustomizeConversationSheet
          conversationId={conversationId}
          title={title === strings.untitled ? null : record.title}
          avatar={backdrop.avatar}
          onRename={rename}
          onSaved={backdrop.reloadAvatar}
          onClose={() => setRenaming(false)}
        />
      )}
    </>
  );
}
