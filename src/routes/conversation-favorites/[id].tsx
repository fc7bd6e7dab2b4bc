/*
 * Shows the favorites of the conversation in the address. The key rebuilds the screen when the id
 * changes.
 */
import { FavoritesTimelineScreen } from "@/conversation/marks/favorites/FavoritesTimelineScreen";
import type { FavoritesParams } from "@/conversation/shared/conversationHref";
import { useRouteParams } from "@/shell/navigation/navigation";
import { RecoveryBoundary } from "@/shell/recovery/RecoveryBoundary";

export default function ConversationFavoritesRoute() {
  // Only the exact text "1" gives a popCount of 1; a missing depth, or "3", gives 2.
  const { id = "", depth } = useRouteParams<FavoritesParams>();
  return (
    <RecoveryBoundary>
      <FavoritesTimelineScreen key={id} conversationId={id} popCount={depth === "1" ? 1 : 2} />
    </RecoveryBoundary>
  );
}
