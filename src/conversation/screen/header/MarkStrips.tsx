import { useEffect, useState } from "react";
import { onKeyboardSettled } from "@/design/panes/useKeyboardHeight";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useRouter } from "@/shell/navigation/navigation";
import { FavoriteChips } from "../../marks/FavoriteChips";
import { PinnedBanner } from "../../marks/PinnedBanner";
import { favoritesHref } from "../../shared/conversationHref";
import type { ScreenProps } from "../useConversationScreen";

/** False at first, then whether the keyboard last finished appearing rather than disappearing. */
function useKeyboardVisible(): boolean {
  const [visible, setVisible] = useState(false);
  useEffect(() => onKeyboardSettled((_, shown) => setVisible(shown)), []);
  return visible;
}

/** What stands under the header of a conversation with pins or favourites. The chips make way for the keyboard. */
export function MarkStrips({ screen: { conversationId, marks, targets } }: ScreenProps) {
  const router = useRouter();
  const keyboardVisible = useKeyboardVisible();
  useChangeCauses({ keyboard: keyboardVisible });
  const { pins, favorites, toggle } = marks;
  return (
    <>
      {pins.length > 0 && (
        <PinnedBanner pins={pins} onOpen={targets.navigateTo} onUnpin={(id) => toggle(id, "pin", false)} />
      )}
      {favorites.length > 0 && !keyboardVisible && (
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
