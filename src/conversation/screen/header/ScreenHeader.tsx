import { feelSelection } from "@/design/haptics";
import { NativeGlassMenu } from "@/design/menus/NativeGlassMenu";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { leaveConversation } from "../../shared/conversationHref";
import type { ScreenProps } from "../useConversationScreen";
import { ConversationHeader } from "./ConversationHeader";
import { conversationOptions } from "./conversationOptions";

function OptionsMenu({ screen }: ScreenProps) {
  const { strings } = useAppLanguage();
  const sections = conversationOptions({ screen, db: useDatabase(), router: useRouter(), strings });

  function choose(id: string) {
    feelSelection();
    const options = sections.flatMap((section) => section.subactions);
    options.find((option) => option.id === id)?.run();
  }

  return (
    <NativeGlassMenu
      appearance="plain"
      inPill
      label={strings.conversationOptions}
      actions={sections}
      onAction={choose}
    />
  );
}

/** The header as the conversation screen fills it. */
export function ScreenHeader({ screen }: ScreenProps) {
  const { record, backdrop, geometry } = screen;
  const { strings } = useAppLanguage();
  const router = useRouter();
  return (
    <ConversationHeader
      title={record.title === null ? strings.conversationResultPrefix : record.title || strings.untitled}
      duplicated={record.duplicated}
      tags={backdrop.headerTags}
      onBack={() => leaveConversation(router)}
      onHeightChange={geometry.onHeaderHeight}
      // Every option of a conversation that is gone could only fail.
      actions={!record.missing && <OptionsMenu screen={screen} />}
    />
  );
}
