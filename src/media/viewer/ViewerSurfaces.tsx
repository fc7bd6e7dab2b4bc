/*
 * Draws what the session currently holds: the viewer for an open request, and the floating
 * window's player while `pipHoldsPlayer` says so. Both can be there at once, and both read
 * messages through the same `loadMessage`.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useStore } from "@/lib/useStore";
import { mediaStageEnabled } from "../editing/stageSwitch";
import type { LoadViewerMessage } from "./host";
import { MediaViewer } from "./MediaViewer";
import { PipPlayer } from "./pip/PipPlayer";
import { pipHoldsPlayer } from "./pip/pipState";
import type { MediaViewerProps } from "./useViewer";
import type { ViewerSession } from "./viewerSession";

/**
 * False outside development builds, so `ChosenViewer` then goes to `MediaViewer` without loading
 * the other one.
 */
const seamlessViewer =
  __DEVELOPMENT_BUILD__ &&
  lazyComponent(() => import("./seamless/SeamlessViewer").then((code) => code.SeamlessViewer));

function ChosenViewer(props: MediaViewerProps) {
  // Asked at each draw. A preview of unsent attachments stays with `MediaViewer` even when the
  // switch is on.
  const seamless = seamlessViewer && mediaStageEnabled() && !props.request.compose;
  return seamless ? <LazyView of={seamlessViewer} {...props} /> : <MediaViewer {...props} />;
}

interface ViewerSurfacesProps {
  session: ViewerSession;
  loadMessage: LoadViewerMessage;
}

/** The viewer and the hidden player load together, so that no download stands between a tap and the floating window. */
export function ViewerSurfaces({ session, loadMessage }: ViewerSurfacesProps) {
  const request = useStore(session.request);
  const pip = useStore(session.pip);
  // A request with a new key mounts a fresh viewer, with none of the last one's state. The `pip-`
  // prefix keeps the two siblings' keys apart.
  return (
    <>
      {request && (
        <ChosenViewer
          key={request.key}
          request={request}
          loadMessage={loadMessage}
          onClose={session.close}
          onPip={session.controls.handOverPip}
        />
      )}
      {pipHoldsPlayer(pip) && (
        <PipPlayer
          key={`pip-${pip.item.key}`}
          item={pip.item}
          loadMessage={loadMessage}
          dispatch={session.dispatch}
        />
      )}
    </>
  );
}
