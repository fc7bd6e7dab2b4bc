import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { useKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { size } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { focusedElement } from "@/platform/input/focus";
import { fingerLeads } from "@/platform/input/whoLeads";
import { observeSize } from "@/platform/measure";
import { addBackHandler } from "@/platform/routing/back";
import { fontScale, frameSize, safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { FormatPage, LinesPage, MainPage } from "./SelectionPages";
import styles from "./SelectionTools.module.css";
import type { TextToolsStore } from "./textToolsStore";
import { toolbarMaxHeight } from "./toolbarLimit";
import { focusTextTools, moveBetweenTools, textToolsArea } from "./toolsFocus";
import { useTextTools } from "./useTextTools";

/**
 * For the menu that the browser itself shows over text that a finger selects: 64 px with its margins on Android, less
 * elsewhere. The toolbar is 22 px above the text anyway.
 */
const BROWSER_MENU_ROOM = 48;

function useMaxHeight(store: TextToolsStore): number {
  return toolbarMaxHeight(useTheme(), {
    windowHeight: useStore(frameSize).height,
    keyboardHeight: useKeyboardHeight(),
    insets: useStore(safeAreaInsets),
    fontScale: useStore(fontScale),
    composerHeight: useTextTools(store, (state) => state.composerHeight),
  });
}

interface SelectionToolsProps {
  store: TextToolsStore;
  /** The toolbar stands right above the field. */
  aboveField: boolean;
}

/** The floating toolbar for selected text: formatting, divider lines and the clipboard, on three pages. */
export function SelectionTools({ store, aboveField }: SelectionToolsProps) {
  const { strings } = useAppLanguage();
  const maxHeight = useMaxHeight(store);
  // Not followed, so that the tools stay where they came up.
  const [broughtByFinger] = useState(fingerLeads);
  const hasRoom = maxHeight >= 2 * size.touchMin + BROWSER_MENU_ROOM;
  const lift = aboveField && broughtByFinger && hasRoom ? BROWSER_MENU_ROOM : 0;
  const formatsOpen = useTextTools(store, (state) => state.formatsExpanded);
  const [linesOpen, setLinesOpen] = useState(false);
  const page = formatsOpen ? "format" : linesOpen ? "lines" : "main";
  const toolbar = useRef<HTMLDivElement>(null);

  // A button that leaves with its page would take the focus along, so the toolbar holds it for the next page.
  function turn(to: "format" | "lines", open: boolean) {
    if (toolbar.current?.contains(focusedElement())) toolbar.current.focus({ preventScroll: true });
    if (to === "format") store.publish({ formatsExpanded: open });
    else setLinesOpen(open);
  }
  useLayoutEffect(() => {
    if (toolbar.current && toolbar.current === focusedElement())
      focusTextTools(toolbar.current.ownerDocument);
  }, [page]);

  const goBack = useLatestCallback(() => {
    if (page !== "main") {
      turn(page, false);
      return true;
    }
    // The toolbar of an expanded composer can't be dismissed, and must not swallow Back for good.
    const before = store.getSnapshot();
    store.dismissSelection();
    return store.getSnapshot() !== before;
  });
  useEffect(() => addBackHandler(goBack), [goBack]);

  useLayoutEffect(() => {
    if (!toolbar.current) return;
    return observeSize(toolbar.current, ({ height }) => store.publish({ toolbarHeight: height }));
  }, [store]);

  return (
    <div
      {...textToolsArea}
      ref={toolbar}
      role="toolbar"
      onKeyDown={moveBetweenTools}
      aria-label={strings.formatting}
      tabIndex={-1}
      className={styles.toolbar}
      style={{ marginBottom: lift }}
      data-testid="selection-tools"
    >
      <MorphGlassPill testID={`selection-pill-${page}`}>
        <div className={styles.pages} style={{ maxHeight: maxHeight - lift }}>
          <div key={page} className={styles.page} data-testid={`selection-page-${page}`}>
            {page === "main" && <MainPage store={store} onOpen={(to) => turn(to, true)} />}
            {page === "format" && <FormatPage store={store} onBack={goBack} />}
            {page === "lines" && <LinesPage store={store} onBack={goBack} />}
          </div>
        </div>
      </MorphGlassPill>
    </div>
  );
}
