/*
 * Runs the guide for one conversation while drawing nothing but a skip button over it; the guide's
 * lines go into the conversation through the database. A layout effect starts `runGuide` and hands
 * it the callbacks it needs, and each step comes back through `onStep`. The `running` ref lets the
 * button reach the run that the effect started.
 */
import { useLayoutEffect, useRef, useState, useSyncExternalStore } from "react";
import { onMeasuredGeometry, readMeasuredGeometry } from "@/conversation/screen/measuredGeometry";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { spacing } from "@/design/theme/tokens";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { systemTimers } from "@/platform/timers";
import { safeAreaInsets } from "@/platform/window";
import { useDatabase } from "@/shell/DatabaseProvider";
import { readGuide } from "@/shell/firstLaunch/preferences";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { GuideLine } from "./guideSteps";
import styles from "./OnboardingGuide.module.css";
import { runGuide } from "./runGuide";

/**
 * The least distance below the safe area. With a safe top of 47 the overlay never stands above
 * 111, even while the header has no measured height and counts as 0.
 */
const BELOW_SAFE_AREA = 64;

interface OnboardingGuideProps {
  conversationId: string;
  /** The guide asks for a title. */
  onRename(): void;
}

/** Runs the guide while it is mounted over its conversation, and offers to skip it. */
export function OnboardingGuide({ conversationId, onRename }: OnboardingGuideProps) {
  const db = useDatabase();
  const router = useRouter();
  const { strings } = useAppLanguage();
  const safeTop = useStore(safeAreaInsets, (insets) => insets.top);
  // A pin or a favourite, which the guide asks for, adds a strip to the header.
  const headerBottom = useSyncExternalStore(
    onMeasuredGeometry,
    () => readMeasuredGeometry(conversationId, safeTop)?.header ?? 0,
  );
  // Read from storage for the first render only; afterwards the run reports each change. Without a
  // stored guide it is "done" and no button appears.
  const [step, onStep] = useState(() => readGuide()?.step ?? "done");
  const running = useRef<ReturnType<typeof runGuide>>(null);

  // This and `askForTitle` are dependencies of the effect below, so they must keep their identity
  // across renders: a new one would stop the run and start another.
  const textOf = useLatestCallback((line: GuideLine) => strings[line]);
  const askForTitle = useLatestCallback(onRename);
  useLayoutEffect(() => {
    const screen = { textOf, onStep, onRename: askForTitle, leaveTo: router.replace };
    running.current = runGuide(db, conversationId, screen, systemTimers);
    return running.current.stop;
  }, [db, conversationId, textOf, askForTitle, router]);

  // Only the button goes. The component stays mounted, so the effect isn't cleaned up, and the
  // last line and the delayed leaving still happen.
  if (step === "done") return null;
  return (
    <aside
      className={styles.overlay}
      style={{ top: Math.max(safeTop + BELOW_SAFE_AREA, headerBottom + spacing.sm) }}
      data-testid="onboarding-guide"
    >
      {/* Banners stand below every header. */}
      <header>
        <NativeGlassButton
          symbol="forward"
          title={strings.onbSkip}
          label={strings.onbSkip}
          testID="onboarding-skip"
          onPress={() => void running.current?.skip()}
        />
      </header>
    </aside>
  );
}
