import { type Ref, useEffect, useState } from "react";
import { screenAtRest } from "@/design/banner/banners";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { feelSelection } from "@/design/haptics";
import { NativeGlassMenu } from "@/design/menus/NativeGlassMenu";
import { onKeyboardSettled, useKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useStore } from "@/lib/useStore";
import { fontScale, frameSize } from "@/platform/window";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { FavoriteChips } from "../../marks/FavoriteChips";
import { PinnedBanner } from "../../marks/PinnedBanner";
import { favoritesHref, leaveConversation } from "../../shared/conversationHref";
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

/** False at first, then whether the keyboard last finished appearing rather than disappearing. */
function useKeyboardVisible(): boolean {
  const [visible, setVisible] = useState(false);
  useEffect(() => onKeyboardSettled((_, shown) => setVisible(shown)), []);
  return visible;
}

/** At the usual text size. With less above the keyboard, a pin would lie over the text tools. */
const LEAST_ROOM_ABOVE_KEYBOARD = 200;

/** How many strips may stand there. Without the keyboard, they leave a note of one line in sight. */
function useRoomForStrips(): number {
  const { height } = useStore(frameSize);
  const keyboardHeight = useKeyboardHeight();
  const scale = useStore(fontScale);
  if (keyboardHeight > 0) return height - keyboardHeight >= LEAST_ROOM_ABOVE_KEYBOARD * scale ? 1 : 0;
  // The title, the note and the composer grow with the text, though not as fast.
  return Math.floor((height - 105 - 85 * scale) / 55);
}

/** What stands under the header of a conversation with pins or favourites. The chips make way for the keyboard. */
function MarkStrips({ screen: { conversationId, marks, targets } }: ScreenProps) {
  const router = useRouter();
  const keyboardVisible = useKeyboardVisible();
  const room = useRoomForStrips();
  useChangeCauses({ keyboard: keyboardVisible });
  const { pins, favorites, toggle } = marks;
  const showsPins = pins.length > 0 && room >= 1;
  const showsFavorites = favorites.length > 0 && !keyboardVisible && room >= (showsPins ? 2 : 1);

  // A banner that stands already moves below them, and back.
  useEffect(() => {
    screenAtRest.emit();
    return () => screenAtRest.emit();
  }, [showsPins, showsFavorites]);
  return (
    <>
      {showsPins && (
        <PinnedBanner pins={pins} onOpen={targets.navigateTo} onUnpin={(id) => toggle(id, "pin", false)} />
      )}
      {showsFavorites && (
        <FavoriteChips
          favorites={favorites}
          onOpen={targets.navigateTo}
          onUnfavorite={(id) => toggle(id, "favorite", false)}
          onSeeAll={() => router.push(favoritesHref(conversationId))}
        />
      )}
    </>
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
