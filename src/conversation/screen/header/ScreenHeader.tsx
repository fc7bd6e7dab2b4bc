import type { Ref } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { feelSelection } from "@/design/haptics";
import { NativeGlassMenu } from "@/design/menus/NativeGlassMenu";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { leaveConversation } from "../../shared/conversationHref";
import type { ScreenProps } from "../useConversationScreen";
import { ConversationHeader } from "./ConversationHeader";
import { conversationOptions } from "./conversationOptions";
import { MarkStrips } from "./MarkStrips";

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
export function ScreenHeader({ screen, infoButtonRef }: ScreenProps & { infoButtonRef?: Ref<HTMLElement> }) {
  const { record, backdrop, geometry, info } = screen;
  const { strings } = useAppLanguage();
  const router = useRouter();
  const hasMarks = !record.missing && screen.marks.pins.length + screen.marks.favorites.length > 0;
  return (
    <ConversationHeader
      title={record.title === null ? strings.conversationResultPrefix : record.title || strings.untitled}
      duplicated={record.duplicated}
      tags={backdrop.headerTags}
      onBack={() => leaveConversation(router)}
      onPressTitle={record.missing || screen.benchmark ? undefined : info.requestOpen}
      contextRevealed={info.open}
      below={hasMarks && <MarkStrips screen={screen} />}
      onHeightChange={info.presented ? undefined : geometry.onHeaderHeight}
      // Every option of a conversation that is gone could only fail.
      actions={
        !record.missing &&
        !info.presented && (
          <>
            {!screen.benchmark && (
              <NativeGlassButton
                ref={infoButtonRef}
                symbol="info"
                appearance="plain"
                inPill
                label={strings.conversationInfo}
                disabled={!info.enabled}
                onPress={info.requestOpen}
                testID="conversation-info-button"
              />
            )}
            <OptionsMenu screen={screen} />
          </>
        )
      }
    />
  );
}
