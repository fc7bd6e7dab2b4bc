/*
 * Opens search as a modal and feeds it from the database: the search repository, the conversation
 * list and the events. A chosen result goes to the home's opening hook, while closing goes back
 * through the router. The route's focus tells the screen whether it is active.
 */
import { SearchScreen } from "@/home/search/screen/SearchScreen";
import { useOpenConversation } from "@/home/useOpenConversation";
import { keyboard } from "@/platform/keyboard/keyboard";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useIsFocused, useRouter } from "@/shell/navigation/navigation";
import type { ScreenOptions } from "@/shell/navigation/routeModules";
import { RecoveryBoundary } from "@/shell/recovery/RecoveryBoundary";

export const screenOptions: ScreenOptions = { animation: "modal" };

export default function SearchRoute() {
  const db = useDatabase();
  const router = useRouter();
  const active = useIsFocused();
  const { openSearchResult } = useOpenConversation();
  return (
    <RecoveryBoundary>
      <SearchScreen
        repository={db.search}
        conversationList={db.conversationList}
        events={db.events}
        active={active}
        onOpenResult={openSearchResult}
        onClose={() => {
          // Put away first, while the search screen is still the one on top.
          keyboard.dismiss();
          router.back();
        }}
      />
    </RecoveryBoundary>
  );
}
