import { ConversationScreen } from "@/conversation/screen/ConversationScreen";
import { useRouteArrival } from "@/conversation/screen/useRouteArrival";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { endTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useIsFocused, useRouteParams, useRouter } from "@/shell/navigation/navigation";
import type { RouteModule } from "@/shell/navigation/routeModules";
import { RecoveryBoundary } from "@/shell/recovery/RecoveryBoundary";

export const screenOptions: RouteModule["screenOptions"] = ({ spatialEntry, nativePreviewToken }) =>
  spatialEntry || nativePreviewToken
    ? { animation: "none", closeAnimation: "default" }
    : { animation: "default" };

function recordListLoad(): void {
  stepTransition("list_loaded", "chat_open");
  endTransition("chat_open");
}

function Conversation() {
  const db = useDatabase();
  const composerDrafts = useComposerDraftStore();
  const router = useRouter();
  const focused = useIsFocused();
  const { id: conversationId = "", focusMessage, spatialEntry, nativePreviewToken } = useRouteParams();
  const arrival = useRouteArrival({ conversationId, focused, spatialEntry, nativePreviewToken });

  const moveToTrash = async (id: string) => void (await db.deleteConversations({ conversationIds: [id] }));
  const onTargetElsewhere = (id: string, messageId: string) =>
    router.replace(conversationHref(id, messageId));

  return (
    <div className="fill" inert={arrival.waiting}>
      <ConversationScreen
        key={conversationId}
        conversationId={conversationId}
        active={focused}
        targetMessageId={focusMessage}
        composerEnabled={arrival.composerEnabled}
        composerDrafts={composerDrafts}
        localUserId={db.localUserId}
        events={db.events}
        conversationRepository={db.conversations}
        messageRepository={db.messages}
        timelineRepository={db.timeline}
        relationRepository={db.relations}
        navigationRepository={db.navigation}
        conversationEvents={db.conversationEvents}
        sendMessage={db.sendMessage}
        editMessage={db.editMessage}
        deleteMessage={db.deleteMessage}
        undoMessageRelation={db.undoMessageRelation}
        deriveExcerpt={db.deriveExcerpt}
        markExcerpt={db.markExcerpt}
        duplicateConversation={db.duplicateConversation}
        moveToTrash={moveToTrash}
        onTargetElsewhere={onTargetElsewhere}
        onPresentationReady={arrival.onPresentationReady}
        onListLoad={recordListLoad}
      />
    </div>
  );
}

export default function ConversationRoute() {
  return (
    <RecoveryBoundary>
      <Conversation />
    </RecoveryBoundary>
  );
}
