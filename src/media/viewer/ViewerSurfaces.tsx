import { useStore } from "@/lib/useStore";
import type { LoadViewerMessage } from "./host";
import { MediaViewer } from "./MediaViewer";
import { PipPlayer } from "./pip/PipPlayer";
import { pipHoldsPlayer } from "./pip/pipState";
import type { ViewerSession } from "./viewerSession";

interface ViewerSurfacesProps {
  session: ViewerSession;
  loadMessage: LoadViewerMessage;
}

/** The viewer and the hidden player load together, so that no download stands between a tap and the floating window. */
export function ViewerSurfaces({ session, loadMessage }: ViewerSurfacesProps) {
  const request = useStore(session.request);
  const pip = useStore(session.pip);
  return (
    <>
      {request && (
        <MediaViewer
          key={request.key}
          request={request}
          loadMessage={loadMessage}
          onClose={session.close}
          onPip={session.controls.handOverPip}
        />
      )}
      {pipHoldsPlayer(pip) && (
        <PipPlayer key={`pip-${pip.item.key}`} item={pip.item} dispatch={session.dispatch} />
      )}
    </>
  );
}
