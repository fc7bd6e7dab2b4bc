import type { ComponentType } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { ThemeProvider } from "@/design/theme/ThemeProvider";
import { recordFromWorker } from "@/diagnostics/diagnostics";
import { runAfterInteractions } from "@/platform/idle";
import { frameElement } from "@/platform/window";
import { dataWorker } from "@/platform/worker/dataWorker";
import { loadLanguageInForce, loadOtherLanguages } from "@/strings/language";
import { openNotebook } from "../openNotebook";
import type { Frame } from "./frame";
import { NoticePage } from "./NoticePage";

/** Draws the app, or a notice in its place, into the page's frame. */
export function createFrame(App: ComponentType): Frame {
  const root = createRoot(frameElement() as HTMLElement);
  return {
    prepare: loadLanguageInForce,
    showApp() {
      dataWorker().onNotice("record", recordFromWorker);
      // The worker opens the file while the first draw is made. The provider asks for the same one, and tells a failure.
      openNotebook().catch(() => {});
      flushSync(() => root.render(<App />));
      runAfterInteractions(() => void loadOtherLanguages());
    },
    showNotice(notice) {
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
