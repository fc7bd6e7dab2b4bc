import { useRouter } from "@/shell/navigation/navigation";
import { conversationHref, leaveConversation } from "../../shared/conversationHref";
import { setPendingJump } from "../pendingJump";
import { FavoritesTimeline } from "./FavoritesTimeline";

interface FavoritesTimelineScreenProps {
  conversationId: string;
  /** How many screens lie on the conversation's own, this one included. */
  popCount: number;
}

/** The favourites as a screen over their conversation, to which the chosen one leads back. */
export function FavoritesTimelineScreen({ conversationId, popCount }: FavoritesTimelineScreenProps) {
  const router = useRouter();

  function open(messageId: string) {
    const beneath = router.state.getSnapshot().entries.at(-1 - popCount);
    const conversation = conversationHref(conversationId, messageId);
    // Opened by its address, it has only the home beneath it.
    if (beneath?.pathname !== router.resolve(conversation).pathname) return router.replace(conversation);
    setPendingJump(conversationId, messageId);
    router.close(popCount);
  }

  return (
    <FavoritesTimeline
      conversationId={conversationId}
      onOpen={open}
      onBack={() => leaveConversation(router)}
    />
  );
}
