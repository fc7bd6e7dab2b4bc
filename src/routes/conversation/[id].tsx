/*
 * Draws one conversation from the route's parameters inside a recovery boundary. The arrival hook
 * turns the focus and the entry tokens into the signals that steer the rest: whether the screen
 * waits, whether its composer is enabled, and whether the arrival overlay may finish. The screen
 * reports back through a callback of that same arrival.
 */
import { useState } from "react";
import { SpatialConversationArrival } from "@/conversation/preview/SpatialConversationArrival";
import { ConversationScreen } from "@/conversation/screen/ConversationScreen";
import { useRouteArrival } from "@/conversation/screen/useRouteArrival";
import { ConversationViewer } from "@/conversation/screen/viewer/ConversationViewer";
import { type ConversationParams, leaveConversation } from "@/conversation/shared/conversationHref";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { stressLabEnabled, timelineBenchmarkEnabled } from "@/diagnostics/flags";
import { GuideHost } from "@/onboarding/guide/GuideHost";
import { useIsFocused, useRouteParams, useRouter } from "@/shell/navigation/navigation";
import type { RouteModule } from "@/shell/navigation/routeModules";
import { RecoveryBoundary } from "@/shell/recovery/RecoveryBoundary";

/**
 * Either token switches off the opening animation but keeps the default one for closing. An empty
 * token counts as none.
 */
export const screenOptions: RouteModule["screenOptions"] = ({ spatialEntry, nativePreviewToken }) =>
  spatialEntry || nativePreviewToken
    ? { animation: "none", closeAnimation: "default" }
    : { animation: "default" };

/**
 * Decided once, when the module loads, so the wrapper can't come or go between renders and remount
 * the conversation.
 */
const instruments =
  __DEVELOPMENT_BUILD__ && (stressLabEnabled || timelineBenchmarkEnabled)
    ? lazyComponent(async () => (await import("@/labs/ConversationInstruments")).ConversationInstruments)
    : null;

function Conversation() {
  const router = useRouter();
  const focused = useIsFocused();
  const {
    id: conversationId = "",
    focusMessage,
    draft,
    provenanceOf,
    provenanceSource,
    spatialEntry,
    nativePreviewToken,
  } = useRouteParams<ConversationParams>();
  const arrival = useRouteArrival({ conversationId, focused, spatialEntry, nativePreviewToken });
  // A count rather than a flag: two requests take it from 0 to 1 to 2, so the screen sees a
  // changed value each time.
  const [renameRequest, setRenameRequest] = useState(0);

  // While the arrival waits, inert keeps clicks and focus out of the conversation. The overlay
  // stands outside that div, so its way back still works. The key on the viewer discards the state
  // below it when the route changes to another conversation.
  return (
    <>
      <div className="fill" inert={arrival.waiting}>
        <ConversationViewer key={conversationId}>
          <ConversationScreen
            conversationId={conversationId}
            targetMessageId={focusMessage}
            targetDraft={draft}
            initialProvenance={
              provenanceOf
                ? { destinationMessageId: provenanceOf, emphasizedSourceId: provenanceSource }
                : undefined
            }
            renameRequest={renameRequest}
            composerEnabled={arrival.composerEnabled}
            waiting={arrival.waiting}
            onPresentationReady={arrival.onPresentationReady}
          />
          <GuideHost
            conversationId={conversationId}
            onRename={() => setRenameRequest((count) => count + 1)}
          />
        </ConversationViewer>
      </div>
      {focused && spatialEntry && (
        <SpatialConversationArrival
          token={spatialEntry}
          conversationId={conversationId}
          ready={arrival.ready}
          onBack={() => leaveConversation(router)}
        />
      )}
    </>
  );
}

export default function ConversationRoute() {
  return (
    <RecoveryBoundary>
      {instruments ? (
        <LazyView of={instruments}>
          <Conversation />
        </LazyView>
      ) : (
        <Conversation />
      )}
    </RecoveryBoundary>
  );
}
