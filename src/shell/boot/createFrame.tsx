import type { ComponentType } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { ThemeProvider } from "@/design/theme/ThemeProvider";
import { recordFromWorker } from "@/diagnostics/diagnostics";
import { runAfterInteractions } from "@/platform/idle";
import { frameElement } from "@/platform/window";
import { dataWorker } from "@/platform/worker/dataWorker";
import { loadLanguageInForce, loadOtherLanguages } from "@/strings/language";
import { useWebStrings } from "@/strings/useAppLanguage";
import type { WebStringTable } from "@/strings/web";
import { openNotebook } from "../openNotebook";
import { RecoverySurface } from "../recovery/RecoverySurface";
import type { Frame, Notice } from "./frame";

type Key = keyof WebStringTable;

const WORDS: Record<Notice["kind"], { title: Key; body: Key; button?: Key }> = {
  insecure: { title: "insecureTitle", body: "insecureBody" },
  unsupported: { title: "unsupportedTitle", body: "unsupportedBody" },
  openElsewhere: { title: "openElsewhereTitle", body: "openElsewhereBody", button: "useHere" },
  otherTabSilent: { title: "openElsewhereTitle", body: "otherTabSilentBody" },
  storeUnavailable: { title: "storeUnavailableTitle", body: "storeUnavailableBody", button: "startAgain" },
  storeFull: { title: "storeFullTitle", body: "storeFullBody", button: "startAgain" },
  storeStuck: { title: "storeStuckTitle", body: "storeStuckBody" },
  storeStopped: { title: "storeStoppedTitle", body: "storeStoppedBody", button: "startAgain" },
};

function NoticePage({ notice }: { notice: Notice }) {
  const texts = useWebStrings();
  const { title, body, button } = WORDS[notice.kind];
  return (
    <RecoverySurface
      title={texts[title]}
      body={texts[body]}
      retryLabel={button && texts[button]}
      onRetry={"act" in notice ? notice.act : undefined}
    />
  );
}

/** Draws the app, or a notice in its place, into the page's frame. */
export function createFrame(App: ComponentType, leaveHistory: () => void): Frame {
  const root = createRoot(frameElement() as HTMLElement);
  return {
    prepare: loadLanguageInForce,
    showApp() {
      dataWorker().onNotice("record", recordFromWorker);
      // The worker opens the file while the first draw is made. The provider asks for the same one, and shows a failure.
      openNotebook().catch(() => {});
      flushSync(() => root.render(<App />));
      runAfterInteractions(() => void loadOtherLanguages());
    },
    showNotice(notice) {
      // The app's layers close with it. If the history followed, it would end a slow reload from the notice's button.
      leaveHistory();
      flushSync(() =>
        root.render(
          <ThemeProvider>
            <NoticePage notice={notice} />
          </ThemeProvider>,
        ),
      );
    },
  };
}
