import { type ReactNode, useContext, useEffect, useLayoutEffect, useRef, useState } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { keepTextFocus } from "@/design/layers/keepTextFocus";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { announce } from "@/platform/announce";
import { systemTimers } from "@/platform/timers";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { FocusCountReportContext } from "./contexts";
import { FocusHeader } from "./FocusHeader";
import { FocusList } from "./FocusList";
import rows from "./focusRows.module.css";
import { moveBetweenMessages } from "./messageKeys";
import styles from "./ThoughtFocusShell.module.css";

/** A load that ends sooner shows no spinner at all. */
export const FOCUS_SPINNER_DELAY_MS = 400;
const UNMEASURED_HEADER = 60;

export interface ThoughtFocusShellProps {
  testID: string;
  title: string;
  variant: "reply" | "continue";
  /** Shown in the header once the lead has scrolled under it. */
  preview?: ReactNode;
  countLabel?: string;
  /** Spoken once, when the focus is first ready. */
  announcement: string;
  /** The text "Back" when leaving leads to another focus, which adds a back button; else "Done". */
  backLabel: string;
  backAccessibilityLabel: string;
  onBack: () => void;
  onClose?: () => void;
  status: "loading" | "error" | "ready";
  onRetry?: () => void;
  loadingLabel: string;
  /** Grows when content is added that the list should follow. */
  followKey: number;
  /** A highlighted row will come, so the list doesn't start at its end. */
  anchoringHighlight?: boolean;
  children: ReactNode | ((state: { previewShown: boolean }) => ReactNode);
}

function Loading({ label }: { label: string }) {
  const [overdue, setOverdue] = useState(false);
  useEffect(() => systemTimers.after(FOCUS_SPINNER_DELAY_MS, () => setOverdue(true)), []);
  return (
    <div className={styles.notice}>
      {overdue && <ActivityIndicator label={label} color="var(--color-accent)" />}
    </div>
  );
}

function Failure({ onRetry }: { onRetry?: () => void }) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.notice}>
      <Text role="alert" variant="callout" color="textSecondary" align="center" selectable>
        <span className="backed">{strings.couldNotLoad}</span>
      </Text>
      {onRetry && (
        <Pressable className={rows.textButton} onPress={() => onRetry()}>
          <Text color="accent">
            <span className="backed">{strings.retry}</span>
          </Text>
        </Pressable>
      )}
    </div>
  );
}

/** Reports the count to the screen, and announces the focus to screen readers. */
function useReadyReports({ status, countLabel, title, announcement }: ThoughtFocusShellProps): void {
  const ready = status === "ready";
  const reportCount = useContext(FocusCountReportContext);
  const label = ready ? countLabel || title : null;
  // Before the first paint, because the count takes room that the list's first scroll must know of.
  useLayoutEffect(() => {
    reportCount?.(label);
    return () => reportCount?.(null);
  }, [reportCount, label]);

  const announced = useRef(false);
  useEffect(() => {
    if (!ready || !announcement || announced.current) return;
    announced.current = true;
    announce(announcement);
  }, [ready, announcement]);
}

/** The frame of both focus views: the floating header over the list, or over its loading and failure. */
export function ThoughtFocusShell(shell: ThoughtFocusShellProps) {
  const { testID, title, preview, backAccessibilityLabel, onBack, status, children } = shell;
  const { strings } = useAppLanguage();
  const [headerHeight, setHeaderHeight] = useState(
    () => safeAreaInsets.getSnapshot().top + UNMEASURED_HEADER,
  );
  const [leadPassed, setLeadPassed] = useState(false);
  const [collapsed, setCollapsed] = useState(false);
  useReadyReports(shell);

  const previewShown = leadPassed && status === "ready";
  const hasParent = shell.backLabel === strings.back;
  return (
    <section
      className={styles.shell}
      aria-label={title}
      tabIndex={-1}
      data-focus-view={shell.variant}
      data-testid={testID}
      onMouseDown={keepTextFocus}
      onKeyDown={moveBetweenMessages}
    >
      <FocusHeader
        title={title}
        countLabel={shell.countLabel}
        preview={previewShown && preview}
        collapsed={collapsed}
        onToggleCollapsed={previewShown && preview ? () => setCollapsed(!collapsed) : undefined}
        backLabel={hasParent ? backAccessibilityLabel : undefined}
        closeLabel={hasParent ? strings.done : backAccessibilityLabel}
        onBack={onBack}
        onClose={shell.onClose ?? onBack}
        // The preview's own height must never move the list.
        onLayout={previewShown ? undefined : setHeaderHeight}
      />
      {status === "loading" && <Loading label={shell.loadingLabel} />}
      {status === "error" && <Failure onRetry={shell.onRetry} />}
      {status === "ready" && (
        <FocusList
          testID={`${testID}-list`}
          headerHeight={headerHeight}
          followKey={shell.followKey}
          anchoringHighlight={shell.anchoringHighlight ?? false}
          onPreviewShown={setLeadPassed}
        >
          {typeof children === "function" ? children({ previewShown }) : children}
        </FocusList>
      )}
    </section>
  );
}
